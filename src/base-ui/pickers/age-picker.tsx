/*
 * Lets the user set years, months and days on three independent wheels. Each wheel writes its
 * number to a field, and the title bar's callback builds an Age from the three fields and closes
 * the sheet with it.
 */
import type { ReactNode } from "react";
import { BaseComponent } from "../base-component";
import { KIVNavigator } from "../navigator/kiv-navigator";
import { Age } from "../utils/age";
import { AgeWheelHelper, NumberWheel, PickerSheet, WheelRow, wholeNumbers } from "./wheel-sheet";

const years = wholeNumbers(0, 150);
/**
 * Stops at 11, because twelve months are another year on the first wheel.
 */
const months = wholeNumbers(0, 11);
const days = wholeNumbers(0, 30);

/** A sheet with wheels to choose an age. */
export class AgePicker extends BaseComponent<{ age?: Age | undefined }> {
  /**
   * Only a missing year becomes 40; a baby's 0 is kept. Confirming an untouched sheet that was
   * opened without an age therefore answers 40 years, 0 months and 0 days.
   */
  private _year = this.props.age?.year ?? 40;
  private _month = this.props.age?.month ?? 0;
  private _day = this.props.age?.day ?? 0;

  /** Answers with years, months and days, or with undefined. */
  static show(age?: Age): Promise<Age | undefined> {
    return KIVNavigator.showBottomSheet<Age>(<AgePicker age={age} />);
  }

  override render(): ReactNode {
    return (
      <PickerSheet>
        {AgeWheelHelper.creatTitleBar(() => KIVNavigator.pop(new Age(this._year, this._month, this._day)))}
        <WheelRow>
          <NumberWheel
            values={years}
            chosen={this._year}
            text={(year) => `${year}岁`}
            onChange={(index) => {
              // No render is requested, since no wheel's range depends on another's.
              this._year = years[index]!;
            }}
          />
          <NumberWheel
            values={months}
            chosen={this._month}
            text={(month) => `${month}个月`}
            onChange={(index) => {
              this._month = months[index]!;
            }}
          />
          <NumberWheel
            values={days}
            chosen={this._day}
            text={(day) => `${day}天`}
            onChange={(index) => {
              this._day = days[index]!;
            }}
          />
        </WheelRow>
      </PickerSheet>
    );
  }
}
