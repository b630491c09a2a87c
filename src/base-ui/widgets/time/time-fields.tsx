import type { Style, StyleProp } from "@host";
import type { ReactNode } from "react";
import { TimeUtils } from "@/common-base-module/time-utils";
import { Colors } from "@/theme/colors";
import { flattenStyles, KIVStyles } from "@/theme/kiv-styles";
import { TextStyles } from "@/theme/text-styles";
import { BaseComponent } from "../../base-component";
import { KivTag } from "../../panel/kiv-tag";
import { SingleTimePickerDialog, type TimeOfDay } from "../../pickers/single-time-picker-dialog";
import { TimeRangePickerDialog } from "../../pickers/time-range-picker-dialog";
import { Range } from "../../utils/collections";

export interface KivTimeRangeViewProps {
  date?: Range<Date> | undefined;
  enable?: boolean | undefined;
  /** shown while there are no times */
  emptyContent?: string | undefined;
  style?: StyleProp;
  showErrorBorder?: boolean | undefined;
  /** The view shows the new range only after its owner has passed it. */
  onChange?: ((date: Range<Date>) => void) | undefined;
}

/** Shows a time range as a tag; a tap changes it. */
export class KivTimeRangeView extends BaseComponent<KivTimeRangeViewProps, { selected: boolean }> {
  override state = { selected: false };

  protected readonly handleTimeClick = async (): Promise<void> => {
    this.setState({ selected: true });
    const chosen = await TimeRangePickerDialog.show({ date: timesOf(this.props.date), special: true });
    this.setState({ selected: false });
    if (chosen) this.props.onChange?.(chosen);
  };

  createKivTagStyle(): Style {
    const { style, showErrorBorder } = this.props;
    const marks = showErrorBorder
      ? KIVStyles.errorBorder
      : this.state.selected && { borderColor: Colors.mainColor, backgroundColor: Colors.mainColor_08 };
    return { ...flattenStyles(style), ...marks };
  }

  override render(): ReactNode {
    const { enable, emptyContent } = this.props;
    const date = timesOf(this.props.date);
    const clock = (time: Date | undefined, missing: string) => TimeUtils.formatDate(time, "HH:mm") ?? missing;
    return (
      <KivTag
        text={!date && emptyContent ? emptyContent : `${clock(date?.start, "开始")}-${clock(date?.end, "结束")}`}
        textStyle={date?.start && enable ? TextStyles.t14NT1 : TextStyles.t14NT4}
        textNumberOfLines={1}
        style={this.createKivTagStyle()}
        onClick={enable ? this.handleTimeClick : undefined}
      />
    );
  }
}

/** The times of a range. A value that is only a day becomes the present time on that day. */
function timesOf(date: Range<Date> | undefined): Range<Date> | undefined {
  const { start, end } = date ?? {};
  if (!start || start.getTime() !== end?.getTime()) return date;
  if (start.getTime() !== TimeUtils.getStartOfDate(start).getTime()) return date;
  const now = new Date();
  const time = new Date(start);
  time.setHours(now.getHours(), now.getMinutes());
  return new Range(time, time);
}

export interface SingleTimeDialogProps extends Partial<TimeOfDay> {
  enable?: boolean | undefined;
  /** The field shows the new time only after its owner has passed it. */
  onChange?: ((hour: string, minutes: string) => void) | undefined;
}

/** Shows a time of day; a tap changes it. */
export function SingleTimeDialog({ hourTime, minutesTime, enable, onChange }: SingleTimeDialogProps): ReactNode {
  const choose = async () => {
    const chosen = await SingleTimePickerDialog.show({ hourTime, minutesTime });
    if (chosen) onChange?.(chosen.hourTime, chosen.minutesTime);
  };
  const known = hourTime && minutesTime;
  return (
    <KivTag
      text={known ? `${hourTime}:${minutesTime}` : "选择时间"}
      textStyle={known && enable ? TextStyles.t14NT1 : TextStyles.t14NT4}
      onClick={enable ? choose : undefined}
    />
  );
}
