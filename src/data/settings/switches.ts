// Settings are numbers, now and then sent as texts.

/** For switches that are off until somebody turns them on. */
export const isOn = (value: unknown): boolean => Number(value) === 1;

/** For switches with more than one way to be on. `absent` stands in for a switch that nobody has set. */
export const isNotZero = (value: unknown, absent: 0 | 1 = 0): boolean => Number(value ?? absent) !== 0;
