// Tests run at three in the afternoon, whatever the hour: the example clinics have a working day behind them then, and
// "today" doesn't end in the middle of a test.
import { shiftClock } from "./shift-clock";

export const clockOffset = new Date().setHours(15, 0, 0, 0) - Date.now();

shiftClock(clockOffset);
