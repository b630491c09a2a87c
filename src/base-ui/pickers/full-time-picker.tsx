/*
 * Adds an hour and a minute to the inherited day wheels and shows either the day or the time, with
 * tabs to switch if both may be changed. Every wheel ends in _adjustSelectList, which corrects the
 * day, then the hour, then the minute, and draws the sheet again. The title bar's callback closes
 * the sheet with the combined date.
 */
import type { ReactNode } from "react";
import { TimeUtils } from "@/common-base-module/time-utils";
import { KIVNavigator } from "../navigator/kiv-navigator";
import { StringUtils } from "../utils/string-utils";
import { pxToDp } from "../utils/ui-utils";
import { clamp, type DateBounds, nearestDate } from "./date-wheels";
import { PickerTab, PickerTabBar } from "./picker-tab";
import { TimePicker, type TimePickerProps } from "./time-picker";
import { AgeWheelHelper, NumberWheel, PickerSheet, WheelRow, wholeNumbers } from "./wheel-sheet";

interface FullTimeOptions extends DateBounds {
  /** true: only the day can be changed; false: only the time; undefined: both */
  showYYYY?: boolean | undefined;
}

export interface FullTimePickerProps extends TimePickerProps, FullTimeOptions {
  height?: number | undefined;
}

/** A sheet with wheels to choose a day and a time. The bounds are exact to the minute. */
export class FullTimePicker extends TimePicker<FullTimePickerProps> {
  protected _hour: number;
  protected _minute: number;
  protected readonly _minHour = this.props.minDate?.getHours();
  protected readonly _minMinute = this.props.minDate?.getMinutes();
  protected readonly _maxHour = this.props.maxDate?.getHours();
  protected readonly _maxMinute = this.props.maxDate?.getMinutes();
  protected hoursList: number[] = [];
  protected minuteList: number[] = [];
  /**
   * Which wheels are on show now. The prop of the same name also decides whether there are tabs:
   * only undefined brings them, starting with the day.
   */
  protected showYYYY = this.props.showYYYY ?? true;

  /** Answers with the chosen day and time, or with undefined. */
  static override show(initialDate = new Date(), options: FullTimeOptions = {}): Promise<Date | undefined> {
    return KIVNavigator.showBottomSheet<Date>(<FullTimePicker {...options} initialDate={initialDate} />);
  }

  constructor(props: FullTimePickerProps) {
    super(props);
    // Limits the date again because the hour and minute must come from the same permitted date as
    // the inherited day.
    const date = nearestDate(props.initialDate ?? new Date(), props);
    [this._hour, this._minute] = [date.getHours(), date.getMinutes()];
    // The hour and minute lists can be filled only now that the fields above have their values.
    // False, as nothing is on screen to be drawn again.
    this._adjustSelectList(false);
  }

  protected override _adjustSelectList(update = true): void {
    // The day has to be settled first, as it decides whether the hours are limited. False stops
    // the inherited method from drawing and reporting before the time is corrected.
    super._adjustSelectList(false);
    const onFirstDay = this._year === this._minY && this._month === this._minM && this._day === this._minD;
    const onLastDay = this._year === this._maxY && this._month === this._maxM && this._day === this._maxD;
    // The bounds' hours count only on the first or last permitted day; days in between offer 0 to
    // 23.
    const firstHour = onFirstDay ? this._minHour! : 0;
    const lastHour = onLastDay ? this._maxHour! : 23;
    this._hour = clamp(this._hour, firstHour, lastHour);
    this.hoursList = wholeNumbers(firstHour, lastHour);

    // Uses the hour as just corrected. With a minDate at 10:30, 09:15 on that day becomes 10:30,
    // but 09:45 becomes 10:45, because hour and minute are limited separately.
    const firstMinute = onFirstDay && this._hour === this._minHour ? this._minMinute! : 0;
    const lastMinute = onLastDay && this._hour === this._maxHour ? this._maxMinute! : 59;
    this._minute = clamp(this._minute, firstMinute, lastMinute);
    this.minuteList = wholeNumbers(firstMinute, lastMinute);
    if (update) this.requestRender();
  }

  protected readonly _onChangeHour = (index: number): void => {
    this._hour = this.hoursList[index]!;
    this._adjustSelectList();
  };

  protected readonly _onChangeMinute = (index: number): void => {
    this._minute = this.minuteList[index]!;
    this._adjustSelectList();
  };

  private get chosen(): Date {
    // The month goes back to counting from 0. Seconds and milliseconds are zero.
    return new Date(this._year, this._month - 1, this._day, this._hour, this._minute);
  }

  /**
   * The date is put together when the callback runs, so it includes the last wheel movement.
   */
  override renderToolBar(): ReactNode {
    return AgeWheelHelper.creatTitleBar(() => KIVNavigator.pop(this.chosen));
  }

  override render(): ReactNode {
    return (
      <PickerSheet height={this.props.height ?? pxToDp(358)}>
        {this.renderToolBar()}
        {this.props.showYYYY === undefined && this._renderChangeTypeBar()}
        {this.showYYYY ? this._renderYYYYMMDDView() : this._renderHHMMView()}
      </PickerSheet>
    );
  }

  /**
   * The tabs show the chosen day and time themselves, and they stay current because each wheel
   * change draws the sheet again.
   */
  private _renderChangeTypeBar(): ReactNode {
    const tab = (showYYYY: boolean, pattern: string) => (
      <PickerTab
        text={TimeUtils.formatDate(this.chosen, pattern)}
        active={this.showYYYY === showYYYY}
        onClick={() => {
          // Switching tabs changes only the view; the chosen values remain.
          this.showYYYY = showYYYY;
          this.requestRender();
        }}
      />
    );
    return (
      <PickerTabBar>
        {tab(true, "yyyy-MM-dd")}
        {tab(false, "HH:mm")}
      </PickerTabBar>
    );
  }

  private _renderYYYYMMDDView(): ReactNode {
    return this.renderWheels();
  }

  private _renderHHMMView(): ReactNode {
    return (
      <WheelRow>
        <NumberWheel
          values={this.hoursList}
          chosen={this._hour}
          text={StringUtils.numberWithFillZero}
          onChange={this._onChangeHour}
        />
        <NumberWheel
          values={this.minuteList}
          chosen={this._minute}
          text={StringUtils.numberWithFillZero}
          onChange={this._onChangeMinute}
        />
      </WheelRow>
    );
  }
}
