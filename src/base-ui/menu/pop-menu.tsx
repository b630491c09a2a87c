import { host, type Style, type StyleProp, View } from "@host";
import { Component, Fragment, type ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { RichArrowView } from "../buttons/arrow-view";
import { KivButton } from "../buttons/kiv-button";
import { KIVNavigator } from "../navigator/kiv-navigator";
import { TransitionType, UniqueKey } from "../navigator/route";
import { pxToDp, UiUtils } from "../utils/ui-utils";
import { DividerLine } from "../views/dividers";
import { KivText } from "../views/kiv-text";
import { KivScrollView } from "../views/scroll-view";

interface MenuItemOptions<T> {
  /** what the menu answers when this entry is chosen */
  value: T;
  text?: string | undefined;
  textStyle?: StyleProp;
  icon?: ReactNode;
}

export class MenuItem<T = any> implements MenuItemOptions<T> {
  readonly value: T;
  readonly text: string | undefined;
  readonly textStyle: StyleProp;
  readonly icon: ReactNode;

  constructor({ value, text, textStyle, icon }: MenuItemOptions<T>) {
    this.value = value;
    this.text = text;
    this.textStyle = textStyle;
    this.icon = icon;
  }
}

export interface MenuPoint {
  /** distance from the right edge of the window to the menu */
  x: number;
  /** distance from the lower edge of the status bar */
  y: number;
}

export interface MenuArrow {
  /** distance from the right edge of the window to the arrow's middle */
  x: number;
  /** ignored: the arrow always touches its menu */
  y?: number | undefined;
  /** Whether the menu opens above the button. */
  isBottom?: boolean | undefined;
}

export interface PopMenuOptions {
  /** whether the lines between the entries reach from edge to edge */
  fullGrid?: boolean | undefined;
}

interface PopMenuProps<T> extends PopMenuOptions {
  menus: MenuItem<T>[];
  /** distances of the menu from the left and lower edges of its parent view */
  point: { l_x: number; l_b: number };
  showArrow?: boolean | undefined;
  /** gets undefined when the menu was closed without a choice */
  onChange: (value: T | undefined) => void;
}

const arrowSize = Sizes.dp16;
/** the least distance between the arrow's middle and the corner of the menu */
const arrowMargin = Sizes.dp16;
const edge = Sizes.dp8;
const rowPadding = Sizes.dp14;
/** The height that callers allow for each entry of a menu above its button, and for the button itself. */
const roomOfEntry = Sizes.dp56;

/** A menu of actions next to the button that opened it. */
export class KivPopMenu<T = any> extends Component<PopMenuProps<T>> {
  /** Answers with the chosen entry's value, or with undefined. */
  static show<T>(
    menus: MenuItem<T>[],
    point: MenuPoint,
    arrow: MenuArrow,
    options: PopMenuOptions = {},
  ): Promise<T | undefined> {
    const innerKey = UniqueKey();
    // an arrow at the corner looks broken off, so move the menu, but not beyond the window's edge
    const right = Math.max(Math.min(point.x, arrow.x - arrowMargin), edge);
    const place: Style = arrow.isBottom
      ? { right, bottom: host.window.height - point.y - (menus.length + 1) * roomOfEntry, top: edge }
      : { right, top: UiUtils.safeStatusHeight() + point.y, bottom: edge };
    return KIVNavigator.navigateToPage<T>(
      <MenuLayer
        {...options}
        menus={menus}
        place={place}
        arrow={{ alignSelf: "flex-end", marginRight: Math.max(arrow.x - right, arrowMargin) - arrowSize / 2 }}
        above={arrow.isBottom}
        onChange={(value) => KIVNavigator.removeRoute(innerKey, value)}
      />,
      { transitionType: TransitionType.none, backgroundColor: 0, _innerKey: innerKey },
    );
  }

  override render(): ReactNode {
    const { point, showArrow = true, ...rest } = this.props;
    return (
      <MenuLayer
        {...rest}
        above
        place={{ left: point.l_x, bottom: point.l_b, top: edge }}
        arrow={showArrow ? { alignSelf: "flex-start", marginLeft: arrowMargin - arrowSize / 2 } : undefined}
      />
    );
  }
}

export { KivPopMenu as PopMenu };

interface MenuLayerProps<T> extends PopMenuOptions {
  menus: MenuItem<T>[];
  /** where the menu may be drawn */
  place: Style;
  arrow: Style | undefined;
  above: boolean | undefined;
  onChange: (value: T | undefined) => void;
}

/** Fills its parent, because a tap outside the menu must close it. */
function MenuLayer<T>({ menus, place, arrow, above, fullGrid, onChange }: MenuLayerProps<T>): ReactNode {
  const pointer = arrow && (
    <View style={arrow}>
      <RichArrowView size={arrowSize} rotate={above ? 180 : 0} borderColor={Colors.white} />
    </View>
  );
  return (
    <View style={KIVStyles.absoluteFill} onClick={() => onChange(undefined)}>
      <View
        style={{
          position: "absolute",
          justifyContent: above ? "flex-end" : "flex-start",
          pointerEvents: "box-none",
          ...place,
        }}
      >
        {!above && pointer}
        <View
          style={{
            flexShrink: 1,
            minWidth: pxToDp(152),
            borderRadius: Sizes.dp6,
            backgroundColor: Colors.white,
            shadowColor: "#0F1A20",
            shadowOpacity: 0.18,
            shadowOffset: { x: 0, y: 6 },
            shadowRadius: 24,
          }}
        >
          <KivScrollView style={{ borderRadius: Sizes.dp6 }}>
            {menus.map((item, index) => (
              <Fragment key={index}>
                {index > 0 && <DividerLine style={{ marginLeft: fullGrid ? 0 : rowPadding }} />}
                <MenuRow item={item} onClick={() => onChange(item.value)} />
              </Fragment>
            ))}
          </KivScrollView>
        </View>
        {above && pointer}
      </View>
    </View>
  );
}

const MenuRow = ({ item, onClick }: { item: MenuItem; onClick: () => void }): ReactNode => (
  <KivButton
    airTestKey={item.text}
    pressColor={Colors.buttonPressed}
    onClick={onClick}
    style={{
      ...KIVStyles.rowAlignCenter,
      justifyContent: "flex-start",
      gap: Sizes.dp10,
      minHeight: Sizes.dp48,
      padding: 0,
      paddingHorizontal: rowPadding,
      borderRadius: 0,
    }}
  >
    {item.icon}
    {item.text !== undefined && <KivText style={[TextStyles.t16NT1, item.textStyle]}>{item.text}</KivText>}
  </KivButton>
);
