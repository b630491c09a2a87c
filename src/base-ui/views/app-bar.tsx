/*
 * Draws the bar at the top of a page from two layers. The title lies in an absolutely positioned
 * box, inset by the same distance on both sides, so it takes no part in the row's layout. The row
 * itself pushes the back button and left part to one end and the right part to the other. Side
 * content of unequal width therefore can't shift the title, but content wider than the inset would
 * overlap the title's box.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { IconFontView } from "./icon-font";
import { KivText } from "./kiv-text";
import { KivView } from "./kiv-view";

/**
 * Everything is optional: with no props at all the bar is white, with a back button and a bottom
 * line.
 */
export interface AppBarProps {
  title?: string | undefined;
  titleColor?: string | undefined;
  bottomLine?: boolean | undefined;
  /**
   * Takes the place of the title text, so `title`, `titleColor` and the limit to one line no
   * longer apply. Null or undefined falls back to the text.
   */
  customTitle?: ReactNode;
  showBackBtn?: boolean | undefined;
  /**
   * Appears after the back button, not instead of it; set `showBackBtn` to false to replace the
   * button.
   */
  leftPart?: ReactNode;
  rightPart?: ReactNode;
  /**
   * Without it the back button is still shown, but tapping it does nothing.
   */
  onBackClick?: (() => void) | undefined;
  bgColor?: string | undefined;
  /**
   * Colours only the default icon; a `backIcon` has to bring its own colour.
   */
  backBtnColor?: string | undefined;
  backIcon?: ReactNode;
  /**
   * Reacts to a long press on the title's box, also with a custom title, but not on the side
   * parts.
   */
  onLongClick?: (() => void) | undefined;
}

/** The standard back button, with a tap area of 44 × 44. */
export const BackButton = ({
  color,
  icon,
  onClick,
}: {
  color?: string | undefined;
  icon?: ReactNode;
  onClick?: () => void;
}) => (
  <KivView
    airTestKey="返回"
    onClick={onClick}
    style={{ minWidth: Sizes.dp44, height: Sizes.dp44, justifyContent: "center", alignItems: "center" }}
  >
    {icon ?? <IconFontView name="back" size={Sizes.dp24} color={color ?? Colors.black} />}
  </KivView>
);

/** A title with a sheet's state to its right; the title itself stays centred. */
export const TitleWithState = ({ title, children }: { title: string; children: ReactNode }): ReactNode => (
  <View>
    <KivText style={TextStyles.t18MT1}>{title}</KivText>
    <View
      style={{
        ...KIVStyles.rowAlignCenter,
        ...KIVStyles.absoluteFill,
        left: "100%",
        right: -Sizes.dp80,
        paddingLeft: Sizes.dp8,
      }}
    >
      {children}
    </View>
  </View>
);

/** The title is always centred, whatever is on its sides. */
export function AppBar(props: AppBarProps): ReactNode {
  // These defaults also apply when a caller passes undefined explicitly, so hiding the line or the
  // back button takes an explicit false.
  const { title, titleColor = Colors.T1, bottomLine = true, showBackBtn = true, bgColor = Colors.white } = props;
  return (
    <View
      style={{
        height: Sizes.dp44,
        flexDirection: "row",
        alignItems: "center",
        justifyContent: "space-between",
        backgroundColor: bgColor,
        borderBottomWidth: bottomLine ? Sizes.dpHalf : 0,
        borderColor: Colors.dividerLineColor,
      }}
    >
      <View
        style={{
          position: "absolute",
          left: Sizes.dp88,
          right: Sizes.dp88,
          top: 0,
          bottom: 0,
          alignItems: "center",
          justifyContent: "center",
        }}
        onLongClick={props.onLongClick}
      >
        {props.customTitle ?? (
          <KivText style={[TextStyles.t18MT1, { color: titleColor }]} numberOfLines={1}>
            {title}
          </KivText>
        )}
      </View>
      <View style={{ flexDirection: "row", alignItems: "center" }}>
        {showBackBtn && (
          <BackButton color={props.backBtnColor} icon={props.backIcon} onClick={() => props.onBackClick?.()} />
        )}
        {props.leftPart}
      </View>
      <View style={{ flexDirection: "row", alignItems: "center" }}>{props.rightPart}</View>
    </View>
  );
}
