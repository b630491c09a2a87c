/*
 * Checks that moving the start of a visit moves its end along, by driving the dialog's own methods
 * without rendering it.
 */
import { expect, test } from "vitest";
import { Range } from "@/base-ui/utils/collections";
import { RegistrationTimeRangeDialog } from "./registration-time-range-dialog";

/**
 * Without a zone the string is read as local time, which toTimeString gives back below.
 */
const at = (time: string) => new Date(`2026-05-03T${time}:00`);

class Turned extends RegistrationTimeRangeDialog {
  /** Turns one wheel after the other. */
  after(...turns: { start?: string; end?: string }[]) {
    for (const { start, end } of turns) {
      // Takes the row itself, since the dialog finds rows with indexOf, which compares dates by
      // identity.
      const row = this.dataList[this.findTimeIndex(at((start ?? end)!))];
      this.date = start ? new Range(row, this.date.end) : new Range(this.date.start, row);
      // With false the length is measured anew: an end at 09:30 leaves 30 minutes, so a later
      // start at 10:00 gives 10:30.
      this.checkRangeTime(!!start);
    }
    return [this.date.start, this.date.end].map((time) => time!.toTimeString().slice(0, 5));
  }
}

test.each([
  ["later", [{ start: "10:00" }], ["10:00", "11:30"]],
  ["earlier", [{ start: "08:00" }], ["08:00", "09:30"]],
  ["late in the evening and back", [{ start: "23:30" }, { start: "14:00" }], ["14:00", "15:30"]],
  ["after another length was chosen", [{ end: "09:30" }, { start: "10:00" }], ["10:00", "10:30"]],
])("a visit of 90 minutes keeps its length when it begins %s", (_, turns, expected) => {
  const dialog = new Turned({ date: new Range(at("09:00"), at("10:30")), special: true });
  expect(dialog.after(...turns)).toEqual(expected);
});
