/*
 * Draws groups of filter items as tags in a panel that slides down, and closes the page with the
 * resulting selection. Taps change the panel's own copy of the filters, so leaving needs no undo.
 * `_handleCheckItem` is the path of a tap: it asks for a value if the item needs one, applies the
 * choice, redraws, and submits at once if a single choice is enough. Confirming, resetting and
 * leaving all end in `navigatorPopWithAnimation`, which plays the closing animation before it
 * closes the page. Subclasses change the behaviour through the protected methods.
 */
import { HostAnimation, host, View, WillPopListener } from "@host";
import { createRef, type ReactNode } from "react";
import { reportPointApi } from "@/base-business/usage-report";
import { BaseComponent } from "@/base-ui/base-component";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { KivTag } from "@/base-ui/panel/kiv-tag";
import { ToolBar, ToolBarButtonStyle1, ToolBarButtonStyle2 } from "@/base-ui/tool-bar/tool-bar";
import { Const } from "@/base-ui/utils/const";
import { UiUtils } from "@/base-ui/utils/ui-utils";
import { GridView } from "@/base-ui/views/grid-view";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { askForValue, needsValue } from "./ask-for-value";
import type { FilterGroup, FilterItem, Filters } from "./filters";
import { SelectIconView } from "./select-icon-view";

/**
 * `currentFilterGroup` must be the same object as an entry of `filters`, because it is looked up
 * by identity. A copy of the group isn't found, and the panel then shows all groups.
 */
export interface FilterViewProps {
  /** never changed by the panel: the opener applies the answer */
  filters: Filters;
  /** distance from the lower edge of the status bar to the panel */
  height: number;
  /** shows the reset button even if the panel closes with the first tap */
  showClear?: boolean | undefined;
  /**
   * Without a width the panel takes the free space of its parent.
   */
  width?: number | undefined;
  /** if given, only this group of `filters` is shown and reset */
  currentFilterGroup?: FilterGroup | undefined;
}

/**
 * Tags in one row of the grid when the group doesn't set a number.
 */
const defaultRowCount = 3;
const slide = "cubic-bezier(0.2, 0, 0, 1)";

/**
 * The filter panel below a search bar, opened with `showRightSheet`. Answers with a selection, or with undefined if the
 * user leaves it.
 */
export class FilterView<P extends FilterViewProps = FilterViewProps> extends BaseComponent<P> {
  /** a copy, which the panel may change */
  filters = this.props.filters.copy();
  /**
   * True while the user is asked for an item's value. The panel is transparent during that time
   * but stays mounted.
   */
  showTimePicker = false;
  protected readonly _animationDuration = 200;
  /**
   * Negative, so the panel starts above its place: with a height of 56 in a window of 800 it is
   * shifted by -744. Its maximum height is smaller than that, so it is wholly out of sight. Must
   * be declared before `_animation`, which reads it.
   */
  private readonly offScreen = this.props.height - host.window.height;
  private readonly _animation = new HostAnimation({
    startValue: this.offScreen,
    toValue: 0,
    duration: this._animationDuration,
    timingFunction: slide,
  });
  /**
   * Fades the dark backdrop, which stays in place while the panel slides.
   */
  private readonly _bgAnimation = new HostAnimation({ startValue: 0, toValue: 1, duration: this._animationDuration });
  protected readonly scroll = createRef<KivScrollView>();
  /**
   * Set with the first request to close and not cleared again, since the page is on its way out.
   */
  private isClosing = false;

  protected get currentFilterGroup(): FilterGroup | undefined {
    const { filters, currentFilterGroup } = this.props;
    // The copy keeps the order of the groups, so the index in the opener's filters also fits the
    // panel's. This returns the copied group, whose items the panel may change.
    return currentFilterGroup && this.filters.filters[filters.filters.indexOf(currentFilterGroup)];
  }

  protected get groups(): FilterGroup[] {
    return this.currentFilterGroup ? [this.currentFilterGroup] : this.filters.filters;
  }

  /** Whether several items can be chosen. If not, the first choice closes the panel. */
  protected get _shouldCheckMore(): boolean {
    // One group with nothing but exclusive items gives false, so the first tap submits. A second
    // group, or a single item that isn't exclusive, keeps the panel open.
    return this.groups.length > 1 || this.groups.some(({ filters }) => filters.some((item) => !item.exclusive));
  }

  /** the selection as chosen so far */
  protected get _checkFilterTemp(): Filters {
    // Includes the groups that aren't shown, because `fillSelectAttrs` clears whatever a selection
    // lacks.
    return this.filters.getSelection();
  }

  /** Called when an item is tapped. Subclasses may pass further arguments. */
  async _handleCheckItem(item: FilterItem, _group: FilterGroup, disable = false): Promise<void> {
    if (disable) return;
    // Asks before choosing, so that cancelling leaves the previous choice as it was.
    if (this.needsValue(item) && !(await this.askForValue(item))) return;
    this.filters.check(item);
    this.forceUpdate();
    // Comes after `check`, since the answer is built from the items chosen by then.
    if (!this._shouldCheckMore) this._handleSubmitFilter();
  }

  protected needsValue(item: FilterItem): boolean {
    // Calls the imported function, not this method. Subclasses override the method to exempt items
    // that they handle themselves.
    return needsValue(item);
  }

  private async askForValue(item: FilterItem): Promise<boolean> {
    const show = (showTimePicker: boolean) => {
      this.showTimePicker = showTimePicker;
      this.forceUpdate();
    };
    show(true);
    // The panel reappears when the user cancels, and also when asking fails; the failure still
    // reaches the caller.
    return askForValue(item).finally(() => show(false));
  }

  _handleSubmitFilter(): void {
    this.navigatorPopWithAnimation(this._checkFilterTemp);
  }

  protected _handleReset(): void {
    // The panel's copy stays unchanged; the defaults go straight into the answer. With a current
    // group just that group is reset, and the others keep their chosen items.
    this.navigatorPopWithAnimation(this.filters.getDefaultFilter(this.currentFilterGroup));
  }

  override componentDidMount(): void {
    super.componentDidMount();
    this._animation.start();
    this._bgAnimation.start();
  }

  override componentWillUnmount(): void {
    super.componentWillUnmount();
    // Both animations belong to this instance, so it has to release them.
    this._animation.destroy();
    this._bgAnimation.destroy();
  }

  private updateAnimation(onEnd: () => void): void {
    this._animation.update({ toValue: this.offScreen });
    // One callback is enough, because both animations were created with the same duration. Passing
    // it to both would close the page twice.
    this._bgAnimation.update({ toValue: 0 }, onEnd);
  }

  navigatorPopWithAnimation(filters?: Filters): void {
    // Further taps during the closing animation are ignored; otherwise the page would be closed
    // and the usage reported again.
    if (this.isClosing) return;
    this.isClosing = true;
    this.updateAnimation(() => {
      // Reports the chosen items of the answer, after a reset as well. Leaving gives no answer, so
      // nothing is reported.
      for (const { statPoint } of filters?.getCurrentItems() ?? []) if (statPoint) void reportPointApi(statPoint);
      void closePageOf(this, filters, false);
    });
  }

  /**
   * Takes no parameters, so a click event passed by the view can't end up as the answer.
   */
  private readonly leave = () => this.navigatorPopWithAnimation();

  override render(): ReactNode {
    const { width, height } = this.props;
    // The space above the panel, for the status bar and the given height. It also reduces the
    // panel's maximum height, so that a long list scrolls instead of running out of the window.
    const top = UiUtils.safeStatusHeight() + height;
    return (
      <WillPopListener onWillPop={this.leave}>
        <KivView
          airTestKey="关闭筛选"
          style={{
            ...(width === undefined ? { flex: 1 } : { width }),
            paddingTop: top,
            // hidden but not removed, so that a long list of filters keeps its scroll position
            opacity: this.showTimePicker ? 0 : 1,
          }}
          onClick={this.leave}
        >
          <View style={{ flex: 1, overflow: "hidden" }}>
            <View
              style={{
                position: "absolute",
                left: 0,
                right: 0,
                top: 0,
                bottom: 0,
                backgroundColor: 0x33000000,
                opacity: this._bgAnimation,
              }}
            />
            <View
              style={{
                maxHeight: host.window.height - top - Const.bottomSheetTopMargin,
                overflow: "hidden",
                borderBottomLeftRadius: Sizes.dp12,
                borderBottomRightRadius: Sizes.dp12,
                backgroundColor: Colors.white,
                transform: [{ translateY: this._animation }],
              }}
              // a tap that misses a button mustn't close the panel
              onClick={() => {}}
            >
              {this.createDefaultPanelView()}
            </View>
          </View>
        </KivView>
      </WillPopListener>
    );
  }

  createDefaultPanelView(): ReactNode {
    // The buttons are outside the scroll view and stay visible while a long list scrolls.
    return (
      <>
        <KivScrollView
          ref={this.scroll}
          style={{ flexShrink: 1 }}
          contentContainerStyle={{ gap: Sizes.dp16, paddingHorizontal: Sizes.dp16, paddingVertical: Sizes.dp12 }}
        >
          {this.groups.map((group, index) => (
            <View key={group.id ?? index}>{this._renderNormalPanelView(group)}</View>
          ))}
        </KivScrollView>
        {this._renderButtonGroup()}
      </>
    );
  }

  /**
   * Subclasses override this to draw certain groups differently.
   */
  protected _renderNormalPanelView(group: FilterGroup): ReactNode {
    return this._renderFilterGroupPanel(group.name, group.filters, group);
  }

  /**
   * `items` may be just a part of the group's items, but `group` must be the whole group, as it
   * supplies the layout and is handed on with a tap. Without a title the heading is left out, and
   * the sub tips with it. A single item with a `rowCount` switches all of them from the grid to
   * wrapping rows.
   */
  protected _renderFilterGroupPanel(title = "", items: FilterItem[] = [], group: FilterGroup): ReactNode {
    return (
      <>
        {!!title && (
          <View style={{ flexDirection: "row", marginBottom: Sizes.dp8 }}>
            <KivText style={TextStyles.subTitleStyle2}>{title}</KivText>
            <KivText style={TextStyles.t14NT3}>{group.subTips}</KivText>
          </View>
        )}
        {items.some((item) => item.rowCount) ? (
          <View style={{ flexDirection: "row", flexWrap: "wrap", gap: Sizes.dp8 }}>
            {this._renderFilterItemViews(items, group)}
          </View>
        ) : (
          <GridView
            crossAxisCount={group.rowCount ?? defaultRowCount}
            crossAxisSpacing={Sizes.dp8}
            mainAxisSpacing={Sizes.dp8}
          >
            {this._renderFilterItemViews(items, group)}
          </GridView>
        )}
      </>
    );
  }

  protected _renderFilterItemViews(items: FilterItem[], group: FilterGroup): ReactNode[] {
    return items.map((item) => {
      // Worked out with each drawing, because choosing one item can disable another.
      const disable = this.filters.isDisabled(item);
      return (
        <View key={item.id} style={{ flexGrow: 1 }}>
          <KivTag
            text={item.displayTitle}
            textStyle={{ textAlign: "center", ...(disable && { color: Colors.T3 }) }}
            textNumberOfLines={2}
            style={{
              flexGrow: 1,
              minHeight: Sizes.dp36,
              paddingHorizontal: Sizes.dp4,
              ...(disable && { backgroundColor: Colors.white, borderColor: Colors.dividerLineColor }),
            }}
            checked={item.select}
            continuousClick={this._shouldCheckMore}
            onClick={() => void this._handleCheckItem(item, group, disable)}
          />
          {item.select && <SelectIconView />}
        </View>
      );
    });
  }

  protected _renderButtonGroup(): ReactNode {
    // If the first tap submits, there is nothing to confirm: the bar is then left out, or with
    // `showClear` holds just the reset button.
    if (!this._shouldCheckMore && !this.props.showClear) return null;
    return (
      <ToolBar>
        <ToolBarButtonStyle2 text="重置" onClick={() => this._handleReset()} />
        {this._shouldCheckMore && <ToolBarButtonStyle1 text="确定" onClick={() => this._handleSubmitFilter()} />}
      </ToolBar>
    );
  }
}
