import type { ReactNode } from "react";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivView } from "@/base-ui/views/kiv-view";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";

/** A button that explains a fee. */
export const InfoButton = ({ label, text }: { label: string; text: string }): ReactNode => (
  <KivView
    airTestKey={label}
    style={{ padding: Sizes.dp12, margin: -Sizes.dp12 }}
    onClick={() => void showConfirmDialog("", text)}
  >
    <IconFontView name="info" size={Sizes.dp20} color={Colors.mainColor} />
  </KivView>
);
