/*
 * Lets the user build a period from two days inside the filter panel, and checks on confirming
 * that both are set. A tap on the start or end tab chooses the item and opens the day wheels below
 * it; turning them writes the period and a matching title into the panel's copy of the item.
 * `turning` ties the open wheels to one item and one end, and a tap on a preset clears it. Groups
 * without a custom period are drawn by the base class.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { DateWheels } from "@/base-ui/pickers/date-wheels";
import { PickerTab } from "@/base-ui/pickers/picker-tab";
import { moveRangeEnd, RangePickerCurrentType } from "@/base-ui/pickers/range-picker";
import { Toast } from "@/base-ui/toast/toast";
import { Range } from "@/base-ui/utils/collections";
import { KivText } from "@/base-ui/views/kiv-text";
import { TimeUtils } from "@/common-base-module/time-utils";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { FilterView, type FilterViewProps } from "./filter-view";
import { CommonFilterId, type FilterGroup, type FilterItem } from "./filters";

/** Whether the user sets the item's period in the panel itself. A time group has one such item. */
const isCustomRange = ({ id }: FilterItem) =>
  Number(id) === CommonFilterId.asyncFilter || Number(id) === CommonFilterId.otherTimeFilter;

const customRange = "customRange";

/**
 * The filter panel for filters with time groups. Besides the preset periods, the user can set the first and last day
 * himself.
 */
export class FilterPanelViewV2<P extends FilterViewProps = FilterViewProps> extends FilterView<P> {
  /** the end of the period that the wheels change; undefined while the wheels are hidden */
  private turning: { item: FilterItem; end: RangePickerCurrentType } | undefined;

  /**
   * A period takes several taps, so the first one mustn't close the panel. This also makes the
   * confirm button appear.
   */
  protected override get _shouldCheckMore(): boolean {
    return true;
  }

  /**
   * The wheels supply the days of a custom period, so the base class mustn't ask for them before
   * it chooses the item.
   */
  protected override needsValue(item: FilterItem): boolean {
    return !isCustomRange(item) && super.needsValue(item);
  }

  override async _handleCheckItem(
    item: FilterItem,
    group: FilterGroup,
    disable = false,
    updateWheelStatus = true,
  ): Promise<void> {
    // The tags pass no fourth argument, so a tap on a preset hides the wheels.
    if (updateWheelStatus) this.turning = undefined;
    await super._handleCheckItem(item, group, disable);
  }

  override _handleSubmitFilter(): void {
    const isIncomplete = ({ timeRange }: FilterItem) => !timeRange?.start || !timeRange.end;
    // Covers the chosen items of all groups, even of those that aren't shown. With a first day but
    // no last day, the warning appears and the panel stays open.
    if (this.filters.getCurrentItems().some((item) => isCustomRange(item) && isIncomplete(item)))
      void Toast.show("请选择完整时间段", { warning: true });
    else super._handleSubmitFilter();
  }

  /**
   * Shows the wheels for one end of the period. The day they show counts as chosen, so that the user needn't turn them
   * for today.
   */
  private async turn(item: FilterItem, group: FilterGroup, end: RangePickerCurrentType): Promise<void> {
    await this._handleCheckItem(item, group, this.filters.isDisabled(item));
    // The item is still unchosen if it is disabled, or if it isn't exclusive and this tap has just
    // cleared it.
    if (!item.select) return;
    // Must come before the next step, because `_updateSelectTimeRange` reads the item and the end
    // from here.
    this.turning = { item, end };
    if (!item.timeRange?.[end]) this._updateSelectTimeRange(TimeUtils.getTodayStart());
    // Scrolls after the redraw, because the view with this name exists just while the wheels are
    // shown.
    this.forceUpdate(() => this.scroll.current?.scrollChildToVisible(customRange));
  }

  private _updateSelectTimeRange(day: Date): void {
    // A day that arrives after the wheels were closed is ignored, or it would write a period into
    // an item that is no longer chosen.
    if (!this.turning?.item.select) return;
    const { item, end } = this.turning;
    const timeRange = moveRangeEnd(item.timeRange ?? new Range(), end, day);
    // A day that isn't set yet leaves its side blank, as in "2025-03-05 - ".
    const title = [timeRange.start, timeRange.end].map((date) => TimeUtils.formatDate(date) ?? "").join(" - ");
    // The value goes through a copy so that `takeValue` can compare both titles and remember the
    // first one, which `dropValue` needs to restore the item.
    item.takeValue(Object.assign(item.copy(), { title, timeRange }));
    this.forceUpdate();
  }

  protected override _renderNormalPanelView(group: FilterGroup): ReactNode {
    return group.filters.some(isCustomRange)
      ? this._renderNormalTimePanelView(group)
      : super._renderNormalPanelView(group);
  }

  private _renderNormalTimePanelView(group: FilterGroup): ReactNode {
    // `false` comes first, so the ordinary items land in `presets` and the custom periods in
    // `ranges`.
    const [presets, ranges] = [false, true].map((custom) =>
      group.filters.filter((item) => isCustomRange(item) === custom),
    );
    // The group's name heads the presets if there are some; otherwise it moves to the custom
    // period, which then needs no heading of its own.
    const title = presets!.length > 0 ? undefined : group.name;
    return (
      <View accessibilityLabel={group.name ?? String(group.id)} style={{ gap: Sizes.dp16 }}>
        {presets!.length > 0 && <View>{this._renderFilterGroupPanel(group.name, presets, group)}</View>}
        {ranges!.map((item) => (
          <View key={item.id} style={{ gap: Sizes.dp8 }}>
            <KivText style={TextStyles.subTitleStyle2}>{title || "自定义时间"}</KivText>
            {this._renderAsyncTimeFilterPane(item, group)}
          </View>
        ))}
      </View>
    );
  }

  private _renderAsyncTimeFilterPane(item: FilterItem, group: FilterGroup): ReactNode {
    // Undefined for an item whose wheels are closed. Then both tabs are active if the item is
    // chosen, while open wheels mark just the tab they belong to.
    const end = this.turning?.item === item ? this.turning.end : undefined;
    const tab = (ownEnd: RangePickerCurrentType, hint: string) => (
      <PickerTab
        active={end ? end === ownEnd : !!item.select}
        text={TimeUtils.formatDate(item.timeRange?.[ownEnd])}
        hint={hint}
        onClick={() => void this.turn(item, group, ownEnd)}
      />
    );
    // The key makes React build new wheels when the user switches between the two ends, so that
    // they start from the day of the new end.
    return (
      <View scrollName={end && customRange} style={{ gap: Sizes.dp8 }}>
        <View style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp8 }}>
          {tab(RangePickerCurrentType.start, "开始时间")}
          <KivText style={TextStyles.t16NT2}>至</KivText>
          {tab(RangePickerCurrentType.end, "结束时间")}
        </View>
        {end && (
          <DateWheels
            key={end}
            initialDate={item.timeRange?.[end]}
            maxDate={item.maxDate}
            onChange={(day) => this._updateSelectTimeRange(day)}
          />
        )}
      </View>
    );
  }
}

export { FilterPanelViewV2 as KivMultipleTimeFilterPicker, FilterPanelViewV2 as StatFilterPanelView };
