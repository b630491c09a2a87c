/*
 * Lays out buttons in one row of equal cells and moves those that don't fit into a pop-up menu.
 * Each render collects the child elements, keeps them for the menu and decides which cells the
 * grid gets. A tap on the last cell then measures that cell, shows the kept buttons as menu items
 * above it and runs the `onClick` of the chosen one. The menu reads text and state from the props
 * of the button elements, so a button acts the same in both places.
 */
import { type HostNode, host, View } from "@host";
import { Children, createRef, isValidElement, type ReactElement, type ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { BaseComponent } from "../base-component";
import { KivPopMenu, MenuItem } from "../menu/pop-menu";
import { UiUtils } from "../utils/ui-utils";
import { DividerLine } from "../views/dividers";
import { GridView } from "../views/grid-view";
import { TreeDotView } from "../views/icon-font";
import { KeyboardListenerView } from "../views/keyboard-listener-view";
import { KivView } from "../views/kiv-view";
import { type KivToolBarButtonProps, kivDefaultStyle } from "./tool-bar-button";

export { KivToolBarButton, KivToolBarButtonStyle1, KivToolBarButtonStyle2 } from "./tool-bar-button";

export interface KivToolBarProps {
  hideWhenKeyboardShow?: boolean | undefined;
  /** how many buttons fit */
  showCount?: number | undefined;
  /** Whether further buttons go into a menu. */
  showMoreBtn?: boolean | undefined;
  /** thickness of the line above the bar */
  lineHeight?: number | undefined;
  toolbarHeight?: number | undefined;
  /** "right": a few buttons are placed at the right end */
  direction?: "right" | undefined;
  children?: ReactNode;
}

type BarButton = ReactElement<KivToolBarButtonProps>;

/** A bar of equally wide buttons. */
export class KivToolBar extends BaseComponent<KivToolBarProps> {
  /**
   * Set on the plain view around the "more" button, to measure where the menu belongs.
   */
  private readonly _showMoreBtnRef = createRef<HostNode>();
  /**
   * Written by `createBtnGroup` during render and read on a tap, so the menu offers the buttons of
   * the latest render.
   */
  private _allButtons: BarButton[] = [];

  private get showCount(): number {
    return this.props.showCount ?? 5;
  }

  createBtnGroup(): ReactNode[] {
    const { children, showMoreBtn, direction } = this.props;
    const { showCount } = this;
    // `toArray` drops null and booleans, so conditional buttons take no cell; the filter removes
    // bare text. A fragment isn't unpacked and would count as one button.
    const buttons = Children.toArray(children).filter((child): child is BarButton => isValidElement(child));
    this._allButtons = buttons;
    // The "more" button takes a cell itself. With 5 cells, 7 buttons give 4 and "more", with 3 in
    // the menu, while exactly 5 are all shown.
    if (showMoreBtn && buttons.length > showCount)
      return [...buttons.slice(0, showCount - 1), this.createShowMoreBtn()];
    // Without the menu nothing is cut off: buttons beyond `showCount` only make the cells
    // narrower.
    if (direction !== "right") return buttons;
    // Empty cells push the buttons to the right: 2 buttons with 5 cells get 3 in front. The lower
    // limit of 0 covers more buttons than cells.
    const free = Math.max(showCount - buttons.length, 0);
    return [...Array.from({ length: free }, (_, index) => <View key={`free${index}`} />), ...buttons];
  }

  createShowMoreBtn(): ReactNode {
    const { backgroundColor, borderColor } = kivDefaultStyle();
    return (
      <View key="more" ref={this._showMoreBtnRef} collapsable={false}>
        <KivView
          airTestKey="更多"
          style={{
            ...KIVStyles.centerChild,
            height: Sizes.dp44,
            borderWidth: 1,
            borderRadius: 3,
            borderColor,
            backgroundColor,
          }}
          onClick={() => this._showMoreBtn()}
        >
          <TreeDotView color={Colors.mainColor} />
        </KivView>
      </View>
    );
  }

  async _showMoreBtn(): Promise<void> {
    // Must cut at the same index as `createBtnGroup`, or a button would be missing or appear
    // twice.
    const hidden = this._allButtons.slice(this.showCount - 1);
    // Measured on each tap, because the bar may have moved since the last one.
    const { x, y, width, height } = await UiUtils.measureInWindow(this._showMoreBtnRef.current);
    const items = hidden.map(
      (button) =>
        new MenuItem({
          value: button,
          text: button.props.text,
          textStyle: isOff(button) ? TextStyles.t16NT4 : TextStyles.t16NT1,
        }),
    );
    // The menu opens upwards, so its top lies one dp56 row per hidden button above the bar. The
    // arrow is placed from the right edge: in a window 375 wide, a button at x 300 with width 60
    // gives 375 - 300 - 30 = 45.
    const chosen = await KivPopMenu.show(
      items,
      { x: Sizes.dp10, y: y - Sizes.dp56 * hidden.length - height - Sizes.dp12 },
      { x: host.window.width - x - width / 2, isBottom: true },
    );
    // Nothing is chosen when the menu is just closed. A disabled or busy button can be picked, but
    // does nothing.
    if (chosen && !isOff(chosen)) chosen.props.onClick?.();
  }

  override render(): ReactNode {
    const { hideWhenKeyboardShow, showMoreBtn, lineHeight, toolbarHeight = Sizes.toolbarHeight } = this.props;
    // Must come before the grid, whose column count depends on it. With `showMoreBtn` there are
    // `showCount` columns even for fewer buttons; otherwise one for each cell, the empty ones
    // included.
    const buttons = this.createBtnGroup();
    const bar = (
      <View style={{ backgroundColor: Colors.white }}>
        <DividerLine lineHeight={lineHeight} style={lineHeight ? { marginBottom: Sizes.dp12 } : undefined} />
        <View style={{ height: toolbarHeight, paddingHorizontal: Sizes.dp12, justifyContent: "center" }}>
          <GridView
            crossAxisCount={showMoreBtn ? this.showCount : buttons.length}
            itemHeight={Sizes.dp44}
            crossAxisSpacing={Sizes.dp8}
          >
            {buttons}
          </GridView>
        </View>
      </View>
    );
    return hideWhenKeyboardShow ? <KeyboardListenerView>{bar}</KeyboardListenerView> : bar;
  }
}

/** Disabled in the bar means disabled in the menu. */
const isOff = ({ props }: BarButton) => !!(props.disable || props.showIndicator || !props.onClick);
