import { type ColorSet, NormalColor } from "./palette";

/** The colours in force. One object for the whole run: a theme switch overwrites it, so read it while rendering. */
export const Colors: ColorSet = { ...NormalColor };

export function setColors(set: Readonly<ColorSet>): void {
  Object.assign(Colors, set);
}
