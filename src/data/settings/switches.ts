// Settings are numbers, but are sometimes sent as texts.

/** For switches that are off by default. */
export const isOn = (value: unknown): boolean => Number(value) === 1;

/** For switches with several values that mean "on". `absent` is used if the switch isn't set. */
export const isNotZero = (value: unknown, absent: 0 | 1 = 0): boolean => Number(value ?? absent) !== 0;
