import { type HostNode, View } from "@host";
import { type ReactNode, useRef, useState } from "react";
import { KivTag } from "@/base-ui/panel/kiv-tag";
import { KivText } from "@/base-ui/views/kiv-text";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

/** A label with its components beside it. */
export const Sample = ({ label, children }: { label: string; children: ReactNode }): ReactNode => (
  <View style={{ ...KIVStyles.rowAlignCenter, minHeight: Sizes.dp44, paddingVertical: Sizes.dp6, gap: Sizes.dp12 }}>
    <KivText style={[TextStyles.t14NT2, { width: Sizes.dp64 }]}>{label}</KivText>
    <View style={{ ...KIVStyles.rowAlignCenter, flex: 1, flexWrap: "wrap", gap: Sizes.dp12 }}>{children}</View>
  </View>
);

/** Shows samples with the full width, on the background of a page. */
export const PageGround = ({ children }: { children: ReactNode }): ReactNode => (
  <View style={{ marginHorizontal: -Sizes.dp16, paddingVertical: Sizes.dp8, backgroundColor: Colors.window_bg }}>
    {children}
  </View>
);

/** Stores the value for a component that needs its owner to do so. */
export function Kept<T>({
  value: initial,
  children,
}: {
  value: T;
  children: (value: T, keep: (value: T) => void) => ReactNode;
}) {
  const [value, keep] = useState(initial);
  return children(value, keep);
}

/** A button that opens a sample outside the page. `open` gets the button, for popups beside it. */
export function Opener({ text, open }: { text: string; open: (button: HostNode | null) => unknown }): ReactNode {
  const button = useRef<HostNode>(null);
  return (
    <View ref={button}>
      <KivTag text={text} onClick={() => open(button.current)} />
    </View>
  );
}
