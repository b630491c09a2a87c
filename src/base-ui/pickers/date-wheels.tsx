/*
 * Keeps a year, a month and a day that together form an existing date within the bounds. A wheel
 * reports an index, its handler looks the number up in the list on show, and the lists and the
 * chosen values are then corrected before the view is drawn again and onChange is called.
 * Subclasses can extend the correction by overriding _adjustSelectList.
 */
import type { ReactNode } from "react";
import { TimeUtils } from "@/common-base-module/time-utils";
import { BaseComponent } from "../base-component";
import { NumberWheel, WheelRow, wholeNumbers } from "./wheel-sheet";

export interface DateBounds {
  minDate?: Date | undefined;
  maxDate?: Date | undefined;
}

export interface DateWheelsProps extends DateBounds {
  /** the date first shown; today by default */
  initialDate?: Date | undefined;
  /** Called with the day at midnight each time a wheel has stopped. */
  onChange?: ((date: Date) => void) | undefined;
}

/**
 * How many years the wheel reaches back and ahead without bounds: enough for old people's birthdays and for goods that
 * keep long.
 */
const yearsBack = 120;
const yearsAhead = 30;

/**
 * If low is greater than high, low wins.
 */
export const clamp = (value: number, low: number, high: number): number => Math.max(Math.min(value, high), low);

/**
 * Compares the time of day as well and returns the bound itself, so a caller can also take a
 * permitted hour and minute from it.
 */
export function nearestDate(date: Date, { minDate, maxDate }: DateBounds): Date {
  if (minDate && date < minDate) return minDate;
  return maxDate && date > maxDate ? maxDate : date;
}

/** Wheels for year, month and day. They offer only days that exist and lie within the bounds. */
export class DateWheels<P extends DateWheelsProps = DateWheelsProps> extends BaseComponent<P> {
  protected _year: number;
  protected _month: number;
  protected _day: number;
  /**
   * The bounds are split up once, at construction, so later changes of the props don't move them.
   */
  protected readonly _minY = this.props.minDate?.getFullYear();
  protected readonly _minM = monthOf(this.props.minDate);
  protected readonly _minD = this.props.minDate?.getDate();
  protected readonly _maxY = this.props.maxDate?.getFullYear();
  protected readonly _maxM = monthOf(this.props.maxDate);
  protected readonly _maxD = this.props.maxDate?.getDate();
  protected readonly yearsList: number[];
  protected monthsList: number[] = [];
  protected daysList: number[] = [];

  constructor(props: P) {
    super(props);
    const date = nearestDate(props.initialDate ?? new Date(), props);
    [this._year, this._month, this._day] = [date.getFullYear(), date.getMonth() + 1, date.getDate()];
    const thisYear = new Date().getFullYear();
    // In 2024, without bounds, the list runs from 1904 to 2054. An initial date in 1890 moves the
    // start to 1890, because the chosen year must be in the list.
    this.yearsList = wholeNumbers(
      this._minY ?? Math.min(thisYear - yearsBack, this._year),
      this._maxY ?? Math.max(thisYear + yearsAhead, this._year),
    );
    // Calls adjustDay rather than _adjustSelectList, which a subclass may override: the subclass's
    // own fields aren't set yet while this constructor runs.
    this.adjustDay();
  }

  /** Limits the wheels to days that exist and are allowed, and corrects the chosen day to one of them. */
  protected _adjustSelectList(update = true): void {
    this.adjustDay();
    if (!update) return;
    this.requestRender();
    this.props.onChange?.(new Date(this._year, this._month - 1, this._day));
  }

  /**
   * Works from the year down, since the months depend on the year and the days on both. With a
   * minDate of 15 March 2024, going from 10 January 2025 to 2024 first raises the month to 3 and
   * then the day to 15.
   */
  private adjustDay(): void {
    const [inFirstYear, inLastYear] = [this._year === this._minY, this._year === this._maxY];
    const firstMonth = inFirstYear ? this._minM! : 1;
    const lastMonth = inLastYear ? this._maxM! : 12;
    this._month = clamp(this._month, firstMonth, lastMonth);
    this.monthsList = wholeNumbers(firstMonth, lastMonth);

    const firstDay = inFirstYear && this._month <= this._minM! ? this._minD! : 1;
    const lastDay =
      inLastYear && this._month >= this._maxM! ? this._maxD! : TimeUtils.getMaxDaysOfMonth(this._year, this._month);
    // Going from 31 January to February 2023 gives 28, the last day of that month.
    this._day = clamp(this._day, firstDay, lastDay);
    this.daysList = wholeNumbers(firstDay, lastDay);
  }

  protected readonly _onChangeYear = (index: number): void => {
    // The index belongs to the list currently shown, so it must be looked up before the lists are
    // rebuilt.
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

  override render(): ReactNode {
    return this.renderWheels();
  }

  protected renderWheels(): ReactNode {
    return (
      <WheelRow>
        <NumberWheel
          values={this.yearsList}
          chosen={this._year}
          text={(year) => `${year}年`}
          onChange={this._onChangeYear}
        />
        <NumberWheel
          values={this.monthsList}
          chosen={this._month}
          text={(month) => `${month}月`}
          onChange={this._onChangeMouth}
        />
        <NumberWheel
          values={this.daysList}
          chosen={this._day}
          text={(day) => `${day}日`}
          onChange={this._onChangeDay}
        />
      </WheelRow>
    );
  }
}

/**
 * getMonth counts from 0 while the wheels count from 1. A missing bound stays undefined.
 */
const monthOf = (date: Date | undefined) => date && date.getMonth() + 1;
