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
  /** the answer when this entry is chosen */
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
  /** from the right edge of the window to that of the menu */
  x: number;
  /** from the lower edge of the status bar */
  y: number;
}

export interface MenuArrow {
  /** from the right edge of the window to the arrow's middle */
  x: number;
  /** the arrow always touches its menu, whatever stands here */
  y?: number | undefined;
  /** The menu stands above what opened it. */
  isBottom?: boolean | undefined;
}

export interface PopMenuOptions {
  /** lines between the entries from edge to edge */
  fullGrid?: boolean | undefined;
}

interface PopMenuProps<T> extends PopMenuOptions {
  menus: MenuItem<T>[];
  /** distances of the menu from the left and the lower edge of the view that it lies in */
  point: { l_x: number; l_b: number };
  showArrow?: boolean | undefined;
  /** nothing: the menu was closed without a choice */
  onChange: (value: T | undefined) => void;
}

const arrowSize = Sizes.dp16;
/** how far an arrow's middle stays from the corner of its menu */
const arrowMargin = Sizes.dp16;
const edge = Sizes.dp8;
const rowPadding = Sizes.dp14;
/** What callers reckon with for each entry of a menu that stands above its button, and once more for the button itself. */
const roomOfEntry = Sizes.dp56;

/** A list of actions beside what opened it. */
export class KivPopMenu<T = any> extends Component<PopMenuProps<T>> {
  /** Answers with the value of the chosen entry, or with nothing. */
  static show<T>(
    menus: MenuItem<T>[],
    point: MenuPoint,
    arrow: MenuArrow,
    options: PopMenuOptions = {},
  ): Promise<T | undefined> {
    const innerKey = UniqueKey();
    // an arrow at the very corner looks broken off: the menu gives way, up to the edge of the window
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
  /** the room that the menu may take */
  place: Style;
  arrow: Style | undefined;
  above: boolean | undefined;
  onChange: (value: T | undefined) => void;
}

/** Fills its parent, since a tap beside the menu closes it. */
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
