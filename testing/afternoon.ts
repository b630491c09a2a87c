// Tests always run on the same Saturday at 15:00. At this time the example clinics have most of a working day behind
// them, the same doctors work, and the day doesn't end during a test.
import { shiftClock } from "./shift-clock";

/** The difference between the tests' time and the real time in milliseconds. */
export const clock = { lead: Date.parse("2026-12-26T15:00:00+08:00") - Date.now() };

shiftClock(clock);
