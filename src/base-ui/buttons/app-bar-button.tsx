import type { ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { type TextStyle, TextStyles } from "@/theme/text-styles";
import { IconFontView } from "../views/icon-font";
import { KivText } from "../views/kiv-text";
import { KivView } from "../views/kiv-view";
import { KivButton } from "./kiv-button";
import { TouchArea } from "./touch-area";

/** The page's main action, at the right end of its app bar. Without `onClick` it waits until there is something to do. */
export function AppBarButton({
  text,
  onClick,
  textStyle = onClick ? TextStyles.t14NW : TextStyles.t14NT2,
  width = Sizes.dp52,
  height = Sizes.dp30,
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
        backgroundColor: onClick ? Colors.mainColor : Colors.P5,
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

interface AppBarLinkProps {
  text: string;
  icon?: ReactNode;
  airTestKey?: string;
  onClick: () => void;
}

/** A text at the right end of the app bar that leads to another page. */
export const AppBarLink = ({ text, icon, airTestKey, onClick }: AppBarLinkProps): ReactNode => (
  <KivView
    airTestKey={airTestKey}
    style={{
      ...KIVStyles.rowAlignCenter,
      gap: Sizes.dp4,
      height: Sizes.dp44,
      paddingLeft: Sizes.dp8,
      paddingRight: Sizes.listHorizontalMargin,
    }}
    onClick={onClick}
  >
    {icon}
    <KivText style={TextStyles.t16NM} numberOfLines={1}>
      {text}
    </KivText>
  </KivView>
);

/** Begins a new sheet from a list of sheets. */
export const AppBarAddLink = (props: Omit<AppBarLinkProps, "icon">): ReactNode => (
  <AppBarLink {...props} icon={<IconFontView name="add" size={Sizes.dp16} color={Colors.mainColor} />} />
);
