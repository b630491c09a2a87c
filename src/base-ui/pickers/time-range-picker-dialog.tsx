import { View } from "@host";
import { createRef, type ReactNode } from "react";
import { TimeUtils } from "@/common-base-module/time-utils";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { BaseComponent } from "../base-component";
import { KivWheel } from "../motion/kiv-wheel";
import { KIVNavigator } from "../navigator/kiv-navigator";
import { Range } from "../utils/collections";
import { KivText } from "../views/kiv-text";
import { DrawnWheelRow, wheelText } from "./single-time-picker-dialog";
import { AgeWheelHelper, PickerSheet } from "./wheel-sheet";

export interface TimeRangePickerParams {
  /** the first choice; by default it begins at the current time */
  date?: Range<Date> | undefined;
  /**
   * Whether the end begins at `date.end`. By default it begins at the next later time, for callers that know only the
   * start.
   */
  special?: boolean | undefined;
  /** times that show `exclusionSubText` on the wheel of the end */
  exclusionList?: Date[] | undefined;
  exclusionSubText?: string | undefined;
}

/** Minutes between two neighbouring times on the wheel. */
const step = 15;
const minutesOfDay = 24 * 60;

/** A sheet with wheels to choose a start and an end on one day. The end is always later than the start. */
export class TimeRangePickerDialog extends BaseComponent<TimeRangePickerParams> {
  protected readonly _startWheel = createRef<KivWheel>();
  protected readonly _endWheel = createRef<KivWheel>();
  protected readonly _initDayTime = this.props.date?.start ?? this.props.date?.end ?? new Date();
  /** the times on the wheels, in order */
  protected readonly dataList = this.init();
  protected date: Range<Date>;

  /** Answers with the chosen range, or with undefined. */
  static async show(params: TimeRangePickerParams = {}): Promise<Range<Date> | undefined> {
    return KIVNavigator.showBottomSheet<Range<Date>>(<TimeRangePickerDialog {...params} />);
  }

  constructor(props: TimeRangePickerParams) {
    super(props);
    const { date = new Range(this._initDayTime, this._initDayTime), special } = props;
    const start = Math.min(this.findTimeIndex(date.start), this.dataList.length - 2);
    const end = Math.max(this.findTimeIndex(date.end, !special), start + 1);
    this.date = new Range(this.dataList[start], this.dataList[end]);
  }

  protected init(): Date[] {
    const day = TimeUtils.getStartOfDate(this._initDayTime);
    return Array.from({ length: minutesOfDay / step }, (_, index) => {
      const time = new Date(day);
      time.setMinutes(index * step);
      return time;
    });
  }

  /** The index of the last time that isn't later than `time`; with `before`, of the first one that is later. */
  findTimeIndex(time = new Date(0), before = false): number {
    const firstLater = this.dataList.findIndex((candidate) => candidate > time);
    if (firstLater < 0) return this.dataList.length - 1;
    return before ? firstLater : Math.max(firstLater - 1, 0);
  }

  /** When the end that was just turned has passed the other one, moves that too. */
  checkRangeTime(isStart = true): void {
    const { start, end } = this.date;
    if (start! < end!) return;
    const wanted = isStart ? this.findTimeIndex(start) : this.findTimeIndex(end) - 1;
    // the last time can't be a start, nor the first one an end
    const first = Math.max(0, Math.min(wanted, this.dataList.length - 2));
    this.date = new Range(this.dataList[first], this.dataList[first + 1]);
    this._startWheel.current?.scrollToItemWithIndex(first);
    this._endWheel.current?.scrollToItemWithIndex(first + 1);
  }

  private choose(date: Range<Date>, isStart: boolean): void {
    this.date = date;
    this.checkRangeTime(isStart);
    this.requestRender();
  }

  private readonly confirm = (): void => {
    this._startWheel.current?.settle();
    this._endWheel.current?.settle();
    KIVNavigator.pop(this.date);
  };

  renderHeaderView(): ReactNode {
    return (
      <View style={{ flexDirection: "row", paddingHorizontal: Sizes.dp16, paddingTop: Sizes.dp12 }}>
        {["开始时间", "结束时间"].map((title) => (
          <KivText key={title} style={[TextStyles.t14NT2, { flex: 1, textAlign: "center" }]}>
            {title}
          </KivText>
        ))}
      </View>
    );
  }

  renderStartRowView(data: Date): ReactNode {
    return wheelText(clock(data), data === this.date.start);
  }

  renderEndRowView(data: Date): ReactNode {
    const { exclusionList = [], exclusionSubText } = this.props;
    const marked = exclusionSubText && exclusionList.some((time) => clock(time) === clock(data));
    return (
      <View style={{ alignSelf: "stretch", alignItems: "center", justifyContent: "center" }}>
        {wheelText(clock(data), data === this.date.end)}
        {marked && (
          <KivText style={[TextStyles.t12NT3, { position: "absolute", right: Sizes.dp16 }]}>{exclusionSubText}</KivText>
        )}
      </View>
    );
  }

  override render(): ReactNode {
    const { dataList } = this;
    return (
      <PickerSheet>
        {AgeWheelHelper.creatTitleBar(this.confirm)}
        {this.renderHeaderView()}
        <DrawnWheelRow>
          <KivWheel
            ref={this._startWheel}
            dataList={dataList.map((time) => this.renderStartRowView(time))}
            initialIndex={dataList.indexOf(this.date.start!)}
            onSelectChanged={(index) => this.choose(new Range(dataList[index], this.date.end), true)}
          />
          <KivWheel
            ref={this._endWheel}
            dataList={dataList.map((time) => this.renderEndRowView(time))}
            initialIndex={dataList.indexOf(this.date.end!)}
            onSelectChanged={(index) => this.choose(new Range(this.date.start, dataList[index]), false)}
          />
        </DrawnWheelRow>
      </PickerSheet>
    );
  }
}

const clock = (time: Date) => TimeUtils.formatDate(time, "HH:mm");
