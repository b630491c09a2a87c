import { View } from "@host";
import type { ReactNode } from "react";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { TimeRangePickerDialog, type TimeRangePickerParams } from "@/base-ui/pickers/time-range-picker-dialog";
import { Range } from "@/base-ui/utils/collections";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { TimeUtils } from "@/common-base-module/time-utils";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { RegistrationLocalTimeCountRsp } from "../data/schedule-records";

interface Options {
  day: Date;
  /** the time chosen before, as "HH:mm" */
  reserveTime: Range<string> | undefined;
  counts: readonly RegistrationLocalTimeCountRsp[];
  /** how long the visit will take */
  minutes: number;
}

function timeOn(day: Date, clock: string): Date {
  const [hours = 0, minutes = 0] = clock.split(":").map(Number);
  const time = TimeUtils.getStartOfDate(day);
  time.setHours(hours, minutes);
  return time;
}

const quarter = 15 * 60_000;

/**
 * The time that is shown first: the one chosen before, or the next quarter of an hour today, or 09:00 on other days.
 */
function firstRange({ day, reserveTime, minutes }: Omit<Options, "counts">): Range<Date> {
  if (reserveTime?.start && reserveTime.end)
    return new Range(timeOn(day, reserveTime.start), timeOn(day, reserveTime.end));
  const next = new Date(Math.ceil(Date.now() / quarter) * quarter);
  const start = timeOn(day, TimeUtils.isToday(day) ? TimeUtils.formatDate(next, "HH:mm")! : "09:00");
  return new Range(start, new Date(start.getTime() + minutes * 60_000));
}

/** Lets the user choose any time of a doctor's day, and shows how many patients are booked at each. */
export class RegistrationTimeRangeDialog extends TimeRangePickerDialog {
  declare props: TimeRangePickerParams & Pick<Options, "counts">;
  /** in rows of the wheels */
  private length = this.rowOf(this.date.end) - this.rowOf(this.date.start);

  static choose(options: Options): Promise<Range<Date> | undefined> {
    const { counts } = options;
    return KIVNavigator.showBottomSheet<Range<Date>>(
      <RegistrationTimeRangeDialog date={firstRange(options)} special counts={counts} />,
    );
  }

  private rowOf(time: Date | undefined): number {
    return this.dataList.indexOf(time!);
  }

  /** Another start moves the whole visit: it takes as long as before. */
  override checkRangeTime(isStart = true): void {
    const { dataList } = this;
    if (isStart) {
      const end = Math.min(this.rowOf(this.date.start) + this.length, dataList.length - 1);
      this.date = new Range(this.date.start, dataList[end]);
      this._endWheel.current?.scrollToItemWithIndex(end);
    }
    super.checkRangeTime(isStart);
    if (!isStart) this.length = this.rowOf(this.date.end) - this.rowOf(this.date.start);
  }

  override renderStartRowView(data: Date): ReactNode {
    const clock = TimeUtils.formatDate(data, "HH:mm");
    const booked = this.props.counts.find(({ localTime }) => localTime === clock);
    return (
      <View style={{ alignSelf: "stretch", alignItems: "center", justifyContent: "center" }}>
        {super.renderStartRowView(data)}
        {booked && (
          <View
            style={{ ...KIVStyles.rowAlignCenter, position: "absolute", right: 0, top: 0, bottom: 0, gap: Sizes.dp3 }}
          >
            <IconFontView name="patient" size={Sizes.dp12} color={Colors.T3} />
            <KivText style={TextStyles.t12NT3}>{booked.isStopDiagnose ? "停诊" : booked.count}</KivText>
          </View>
        )}
      </View>
    );
  }
}
