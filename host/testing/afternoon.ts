// Tests run on one Saturday at three in the afternoon, whatever the calendar says: the example clinics have a working day
// behind them then, the same doctors are on duty, and "today" doesn't end in the middle of a test.
import { shiftClock } from "./shift-clock";

/** Milliseconds by which the tests are ahead of the calendar. */
export const clock = { lead: Date.parse("2026-12-26T15:00:00+08:00") - Date.now() };

shiftClock(clock);
