import type { ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { type TextStyle, TextStyles } from "@/theme/text-styles";
import { KivText } from "../views/kiv-text";
import { KivView } from "../views/kiv-view";
import { KivButton } from "./kiv-button";
import { TouchArea } from "./touch-area";

/** The page's main action, at the right end of its app bar. Without `onClick` it is disabled. */
export function AppBarButton({
  text,
  textStyle = TextStyles.t14NW,
  width = Sizes.dp52,
  height = Sizes.dp30,
  onClick,
}: {
  text: string;
  textStyle?: TextStyle;
  width?: number;
  height?: number;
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

/** Replaces the back arrow on pages that a user leaves without a result. */
export const CancelText = (): ReactNode => (
  // in line with the texts of the page
  <KivText style={[TextStyles.t16NT1, { marginLeft: Sizes.dp20 }]}>取消</KivText>
);

/** A text at the right end of the app bar that leads to another page. */
export const AppBarLink = ({ text, onClick }: { text: string; onClick: () => void }): ReactNode => (
  <KivView
    style={{ ...KIVStyles.centerChild, height: Sizes.dp44, paddingHorizontal: Sizes.listHorizontalMargin }}
    onClick={onClick}
  >
    <KivText style={TextStyles.t16NM}>{text}</KivText>
  </KivView>
);
