import { type StyleProp, View } from "@host";
import type { ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { flattenStyles, KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { KivButton } from "../buttons/kiv-button";
import { pxToDp } from "../utils/ui-utils";
import { DividerLine } from "../views/dividers";
import { RightArrowView } from "../views/icon-font";
import { KivText } from "../views/kiv-text";

/** What is shown at the end of a row. */
export enum ListSettingItemStyle {
  normal = 0,
  /** an arrow, because a tap opens something */
  expandIcon = 1,
}

export interface ListSettingItemProps {
  title?: string | undefined;
  titleStyle?: StyleProp;
  /** marks a required value with a star */
  starTitle?: boolean | undefined;
  minTitleWidth?: number | undefined;
  content?: string | undefined;
  /** shown while the value is empty */
  contentHint?: string | undefined;
  contentTextStyle?: StyleProp;
  contentHintTextStyle?: StyleProp;
  /** draws something other than a text as the value */
  contentBuilder?: (() => ReactNode) | undefined;
  /** style of the area after the title */
  contentStyle?: StyleProp;
  itemStyle?: ListSettingItemStyle | undefined;
  /** drawn after the value */
  endIcon?: (() => ReactNode) | undefined;
  arrowStyle?: StyleProp;
  rightArrowColor?: string | undefined;
  onClick?: (() => void) | undefined;
  bottomLine?: boolean | StyleProp;
  /** Whether the value is marked as wrong. */
  showErrorBorder?: boolean | undefined;
  style?: StyleProp;
  height?: number | undefined;
  /** the name by which a scroll view can scroll to the row */
  scrollName?: string | undefined;
}

/** One row of a form: a title and its value. */
export function ListSettingItem(props: ListSettingItemProps): ReactNode {
  const { itemStyle, endIcon, bottomLine, showErrorBorder, onClick } = props;
  const row = {
    ...KIVStyles.rowAlignCenter,
    gap: Sizes.dp12,
    minHeight: Sizes.listItemHeight,
    height: props.height,
    padding: 0,
    paddingHorizontal: Sizes.listHorizontalMargin,
    borderRadius: 0,
    backgroundColor: Colors.white,
    ...flattenStyles(props.style),
  };
  const value = renderValue(props);
  return (
    <KivButton
      airTestKey={props.title}
      scrollName={props.scrollName}
      pressColor={Colors.buttonPressed}
      onClick={onClick}
      style={{ ...row, justifyContent: "flex-start" }}
    >
      {renderTitle(props, value !== undefined)}
      {value !== undefined && (
        <View style={{ flex: 1, paddingVertical: Sizes.dp8, ...flattenStyles(props.contentStyle) }}>{value}</View>
      )}
      {endIcon?.()}
      {itemStyle === ListSettingItemStyle.expandIcon && (
        <RightArrowView color={props.rightArrowColor} style={props.arrowStyle} />
      )}
      {bottomLine && !showErrorBorder && (
        <DividerLine
          style={{
            position: "absolute",
            left: row.paddingLeft ?? row.paddingHorizontal,
            right: 0,
            bottom: 0,
            ...(bottomLine !== true && flattenStyles(bottomLine)),
          }}
        />
      )}
      {showErrorBorder && (
        <View
          style={{
            ...KIVStyles.absoluteFill,
            ...KIVStyles.errorBorder,
            borderRadius: Sizes.dp4,
            pointerEvents: "none",
          }}
        />
      )}
    </KivButton>
  );
}

/** Wide enough for titles of four characters, so that the values line up. */
const titleWidth = pxToDp(76);

function renderTitle(
  { title, titleStyle, starTitle, minTitleWidth }: ListSettingItemProps,
  hasValue: boolean,
): ReactNode {
  if (!title) return null;
  return (
    <View
      style={{
        flexDirection: "row",
        paddingVertical: Sizes.dp8,
        minWidth: minTitleWidth ?? titleWidth,
        ...(hasValue ? { maxWidth: "60%" } : { flex: 1 }),
      }}
    >
      <KivText style={[TextStyles.t16NT2, { flexShrink: 1 }, titleStyle]}>{title}</KivText>
      {starTitle && <KivText style={[TextStyles.t16NR2, { marginLeft: Sizes.dp2 }]}>*</KivText>}
    </View>
  );
}

function renderValue(props: ListSettingItemProps): ReactNode {
  const { content, contentHint, contentBuilder } = props;
  if (contentBuilder) return contentBuilder();
  if (content) return <KivText style={[TextStyles.t16NT1, props.contentTextStyle]}>{content}</KivText>;
  if (contentHint) return <KivText style={[TextStyles.t16NT4, props.contentHintTextStyle]}>{contentHint}</KivText>;
  return undefined;
}
