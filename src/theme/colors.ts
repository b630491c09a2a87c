import { type ColorSet, NormalColor } from "./palette";

/** The colours of the current theme. A theme switch overwrites them in place, so read them while rendering. */
export const Colors: ColorSet = { ...NormalColor };

export function setColors(set: Readonly<ColorSet>): void {
  Object.assign(Colors, set);
}
