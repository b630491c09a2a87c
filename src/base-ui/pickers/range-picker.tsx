import type { ReactNode } from "react";
import { TimeUtils } from "@/common-base-module/time-utils";
import { TextStyles } from "@/theme/text-styles";
import { BaseComponent } from "../base-component";
import { KIVNavigator } from "../navigator/kiv-navigator";
import { Toast } from "../toast/toast";
import { Range } from "../utils/collections";
import { KivText } from "../views/kiv-text";
import { type DateBounds, DateWheels, nearestDate } from "./date-wheels";
import { PickerTab, PickerTabBar, type PickerTabProps } from "./picker-tab";
import { AgeWheelHelper, PickerSheet } from "./wheel-sheet";

export enum RangePickerCurrentType {
  start = "start",
  end = "end",
}

export interface RangePickerProps {
  initialRangeDate?: Range<Date> | undefined;
  /** the range in which days can be chosen */
  maxRangeDateProp?: Range<Date> | undefined;
}

interface RangePickerState {
  timeRange: Range<Date>;
  currentType: RangePickerCurrentType;
}

/** Changes one end of a range. If it passes the other end, that one moves to the same day. */
export function moveRangeEnd({ start, end }: Range<Date>, type: RangePickerCurrentType, date: Date): Range<Date> {
  const [first, last] = type === RangePickerCurrentType.start ? [date, end] : [start, date];
  const reversed = first && last && TimeUtils.getStartOfDate(first) > TimeUtils.getStartOfDate(last);
  return reversed ? new Range(date, date) : new Range(first, last);
}

/** A sheet with wheels to choose the first and last day of a period. */
export class RangePicker extends BaseComponent<RangePickerProps, RangePickerState> {
  override state: RangePickerState = {
    // copied, so that the caller's range stays unchanged if the user cancels
    timeRange: new Range(this.props.initialRangeDate?.start, this.props.initialRangeDate?.end),
    currentType: RangePickerCurrentType.start,
  };

  /** Answers with a complete range, or with undefined. */
  static show(initialRangeDate?: Range<Date>, maxRangeDateProp?: Range<Date>): Promise<Range<Date> | undefined> {
    return KIVNavigator.showBottomSheet<Range<Date>>(
      <RangePicker initialRangeDate={initialRangeDate} maxRangeDateProp={maxRangeDateProp} />,
    );
  }

  get isStartTime(): boolean {
    return this.state.currentType === RangePickerCurrentType.start;
  }

  private get bounds(): DateBounds {
    const { maxRangeDateProp } = this.props;
    return { minDate: maxRangeDateProp?.start, maxDate: maxRangeDateProp?.end };
  }

  /**
   * The day that the wheels show first: the end's own day, or else the day nearest to today that doesn't move the other
   * end.
   */
  private firstDay({ start, end }: Range<Date>, type: RangePickerCurrentType): Date {
    const isStart = type === RangePickerCurrentType.start;
    const day = (isStart ? start : end) ?? nearestDate(new Date(), isStart ? { maxDate: end } : { minDate: start });
    return TimeUtils.getStartOfDate(nearestDate(day, this.bounds));
  }

  /** Takes the day that the wheels show as chosen, so that the user needn't turn them for it. */
  private edit(currentType: RangePickerCurrentType): void {
    this.setState(({ timeRange }) => ({
      currentType,
      timeRange: timeRange[currentType]
        ? timeRange
        : moveRangeEnd(timeRange, currentType, this.firstDay(timeRange, currentType)),
    }));
  }

  private readonly confirm = async (): Promise<void> => {
    const { start, end } = this.state.timeRange;
    if (start && end) return void KIVNavigator.pop(this.state.timeRange);
    const [missing, text] = start
      ? [RangePickerCurrentType.end, "请选择结束时间"]
      : [RangePickerCurrentType.start, "请选择开始时间"];
    await Toast.show(text, { warning: true });
    // the other end may have been chosen in the meantime
    if (!this.state.timeRange[missing]) this.edit(missing);
  };

  renderToolBar(): ReactNode {
    return AgeWheelHelper.creatTitleBar(this.confirm);
  }

  private _creatSameInput(options: PickerTabProps): ReactNode {
    return <PickerTab {...options} />;
  }

  override render(): ReactNode {
    const { timeRange, currentType } = this.state;
    return (
      <PickerSheet>
        {this.renderToolBar()}
        <PickerTabBar>
          {this._creatSameInput({
            active: this.isStartTime,
            text: TimeUtils.formatDate(timeRange.start),
            hint: "开始时间",
            onClick: () => this.edit(RangePickerCurrentType.start),
          })}
          <KivText style={TextStyles.t16NT2}>至</KivText>
          {this._creatSameInput({
            active: !this.isStartTime,
            text: TimeUtils.formatDate(timeRange.end),
            hint: "结束时间",
            onClick: () => this.edit(RangePickerCurrentType.end),
          })}
        </PickerTabBar>
        <DateWheels
          key={currentType}
          {...this.bounds}
          initialDate={this.firstDay(timeRange, currentType)}
          onChange={(date) =>
            this.setState(({ timeRange }) => ({ timeRange: moveRangeEnd(timeRange, currentType, date) }))
          }
        />
      </PickerSheet>
    );
  }
}
