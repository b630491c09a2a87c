/*
 * Puts the inherited date wheels into a bottom sheet with a title bar. The wheels keep year, month
 * and day in fields of this instance, and confirming turns these into the `Date` that the promise
 * from `show` answers with.
 */
import type { ReactNode } from "react";
import { KIVNavigator } from "../navigator/kiv-navigator";
import { type DateBounds, DateWheels } from "./date-wheels";
import { AgeWheelHelper, PickerSheet } from "./wheel-sheet";

export interface TimePickerProps extends DateBounds {
  initialDate?: Date | undefined;
}

/** A sheet with wheels to choose a day. */
export class TimePicker<P extends TimePickerProps = TimePickerProps> extends DateWheels<P> {
  /** Answers with the chosen day at midnight, or with undefined. */
  static show(initialDate = new Date(), bounds: DateBounds = {}): Promise<Date | undefined> {
    return KIVNavigator.showBottomSheet<Date>(<TimePicker {...bounds} initialDate={initialDate} />);
  }

  renderToolBar(): ReactNode {
    // `_month` counts from 1 but `Date` from 0, hence the subtraction.
    return AgeWheelHelper.creatTitleBar(() => KIVNavigator.pop(new Date(this._year, this._month - 1, this._day)));
  }

  override render(): ReactNode {
    return (
      <PickerSheet>
        {this.renderToolBar()}
        {this.renderWheels()}
      </PickerSheet>
    );
  }
}
