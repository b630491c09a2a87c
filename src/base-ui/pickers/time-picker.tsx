import { View } from "@host";
import type { ReactNode } from "react";
import { TimeUtils } from "@/common-base-module/time-utils";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { BaseComponent } from "../base-component";
import { Wheel } from "../host-views/wheel";
import { KIVNavigator } from "../navigator/kiv-navigator";
import { BottomSheetHelper } from "../sheet/sheet-bars";
import { pxToDp } from "../utils/ui-utils";
import { SafeAreaBottomView } from "../views/safe-area-view";

export interface DateBounds {
  minDate?: Date | undefined;
  maxDate?: Date | undefined;
}

export interface TimePickerProps extends DateBounds {
  initialDate?: Date | undefined;
}

/** How many years the wheel reaches back and ahead where nothing bounds it: old people, and goods that keep long. */
const yearsBack = 120;
const yearsAhead = 30;

const numbers = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, index) => from + index);
const clamp = (value: number, low: number, high: number) => Math.max(Math.min(value, high), low);

/** A sheet in which a day is turned to. */
export class TimePicker<P extends TimePickerProps = TimePickerProps> extends BaseComponent<P> {
  protected _year: number;
  protected _month: number;
  protected _day: number;
  protected readonly _minY = this.props.minDate?.getFullYear();
  protected readonly _minM = monthOf(this.props.minDate);
  protected readonly _minD = this.props.minDate?.getDate();
  protected readonly _maxY = this.props.maxDate?.getFullYear();
  protected readonly _maxM = monthOf(this.props.maxDate);
  protected readonly _maxD = this.props.maxDate?.getDate();
  protected readonly yearsList: number[];
  protected monthsList: number[] = [];
  protected daysList: number[] = [];

  /** Answers with the chosen day at midnight, or with nothing. */
  static show(initialDate = new Date(), bounds: DateBounds = {}): Promise<Date | undefined> {
    return KIVNavigator.showBottomSheet<Date>(<TimePicker {...bounds} initialDate={initialDate} />);
  }

  constructor(props: P) {
    super(props);
    const date = props.initialDate ?? new Date();
    const thisYear = new Date().getFullYear();
    const first = this._minY ?? Math.min(thisYear - yearsBack, this._maxY ?? date.getFullYear());
    const last = this._maxY ?? Math.max(thisYear + yearsAhead, this._minY ?? date.getFullYear());
    this.yearsList = numbers(first, last);
    this._year = clamp(date.getFullYear(), first, last);
    this._month = date.getMonth() + 1;
    this._day = date.getDate();
    this._adjustSelectList(false);
  }

  /** Offers only what exists and is allowed, and takes the choice back into it. */
  protected _adjustSelectList(update = true): void {
    const [inFirstYear, inLastYear] = [this._year === this._minY, this._year === this._maxY];
    const firstMonth = inFirstYear ? this._minM! : 1;
    const lastMonth = inLastYear ? this._maxM! : 12;
    this._month = clamp(this._month, firstMonth, lastMonth);
    this.monthsList = numbers(firstMonth, lastMonth);

    const firstDay = inFirstYear && this._month <= this._minM! ? this._minD! : 1;
    const lastDay =
      inLastYear && this._month >= this._maxM! ? this._maxD! : TimeUtils.getMaxDaysOfMonth(this._year, this._month);
    this._day = clamp(this._day, firstDay, lastDay);
    this.daysList = numbers(firstDay, lastDay);
    if (update) this.requestRender();
  }

  protected readonly _onChangeYear = (index: number): void => {
    this._year = this.yearsList[index]!;
    this._adjustSelectList();
  };

  protected readonly _onChangeMouth = (index: number): void => {
    this._month = this.monthsList[index]!;
    this._adjustSelectList();
  };

  protected readonly _onChangeDay = (index: number): void => {
    this._day = this.daysList[index]!;
    this._adjustSelectList();
  };

  renderToolBar(): ReactNode {
    return BottomSheetHelper.createDefaultHandleBar({
      onClick: () => KIVNavigator.pop(new Date(this._year, this._month - 1, this._day)),
    });
  }

  override render(): ReactNode {
    return (
      <View style={{ ...KIVStyles.panelTopStyle, alignSelf: "center", width: "100%", maxWidth: pxToDp(420) }}>
        {this.renderToolBar()}
        <View style={{ flexDirection: "row", paddingHorizontal: Sizes.dp16 }}>
          {this.renderWheel(this.yearsList, this._year, "年", this._onChangeYear)}
          {this.renderWheel(this.monthsList, this._month, "月", this._onChangeMouth)}
          {this.renderWheel(this.daysList, this._day, "日", this._onChangeDay)}
        </View>
        <SafeAreaBottomView />
      </View>
    );
  }

  private renderWheel(values: number[], chosen: number, unit: string, onChange: (index: number) => void): ReactNode {
    return (
      <Wheel
        style={{ flex: 1 }}
        items={values.map((value) => `${value}${unit}`)}
        initialIndex={values.indexOf(chosen)}
        onSelectChanged={onChange}
      />
    );
  }
}

const monthOf = (date: Date | undefined) => date && date.getMonth() + 1;
