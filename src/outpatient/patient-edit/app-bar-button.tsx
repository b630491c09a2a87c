import type { ReactNode } from "react";
import { KivButton } from "@/base-ui/buttons/kiv-button";
import { TouchArea } from "@/base-ui/buttons/touch-area";
import { KivText } from "@/base-ui/views/kiv-text";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import type { TextStyle } from "@/theme/text-styles";

/** What a page is for, at the right end of its app bar. Without `onClick` it can't be done yet. */
export function AppBarButton({
  text,
  textStyle,
  width,
  height,
  onClick,
}: {
  text: string;
  textStyle: TextStyle;
  width: number;
  height: number;
  onClick: (() => void) | undefined;
}): ReactNode {
  return (
    <KivButton
      pressColor={Colors.mainColorPress}
      onClick={onClick}
      style={{
        width,
        height,
        padding: 0,
        marginHorizontal: Sizes.dp12,
        borderRadius: Sizes.dp4,
        backgroundColor: onClick ? Colors.mainColor : Colors.bdColor,
      }}
    >
      <TouchArea width={width} height={height} />
      <KivText style={textStyle}>{text}</KivText>
    </KivButton>
  );
}
