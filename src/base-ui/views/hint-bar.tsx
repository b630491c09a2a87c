import type { ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { KivText } from "./kiv-text";
import { KivView } from "./kiv-view";

interface HintBarProps {
  /** empty: no bar is shown */
  text: string;
  isError?: boolean;
  onClick?: () => void;
}

/** A notice on a sheet, such as who else is working on it or what has failed. */
export function HintBar({ text, isError, onClick }: HintBarProps): ReactNode {
  if (!text) return null;
  return (
    <KivView
      style={{
        minHeight: onClick ? Sizes.dp44 : undefined,
        justifyContent: "center",
        paddingHorizontal: Sizes.dp20,
        paddingVertical: Sizes.dp8,
        backgroundColor: isError ? Colors.white : Colors.Y4,
      }}
      onClick={onClick}
    >
      <KivText style={isError ? [TextStyles.t14NR2, { textAlign: "center" }] : TextStyles.t14NY1}>{text}</KivText>
    </KivView>
  );
}
