/*
 * Holds which theme is active, stores the choice in the preferences and carries a switch through
 * to the shared colours and text styles. Observers are told last, when both are already up to
 * date.
 */
import { Subject } from "rxjs";
import { sharedPreferences } from "@/base-business/preferences";
import { setColors } from "./colors";
import { ChineseMedicineColor, NormalColor } from "./palette";
import { refreshTextStyle } from "./text-styles";

export enum ThemeType {
  normal = 0,
  chineseMedicine = 1,
}

/** indexed by `ThemeType` */
export const ThemeNames = ["标准", "中医"];

const themeIndexKey = "theme_index";

const colorSets = { [ThemeType.normal]: NormalColor, [ThemeType.chineseMedicine]: ChineseMedicineColor };

export class ThemeManager {
  static currentTheme = ThemeType.normal;
  static readonly themeObserver = new Subject<ThemeType>();

  /**
   * Call it before any page's module is loaded: values that a module computes from colours when it loads never change.
   */
  static init(): void {
    const stored = sharedPreferences.getInt(themeIndexKey);
    // A stored 0 is a real theme, so only undefined counts as nothing stored.
    if (stored !== undefined) ThemeManager.setTheme(stored, false);
  }

  static setTheme(type: ThemeType, notifyThemeChanged = true): void {
    // The second check refuses numbers without a colour set, such as a stored 2.
    if (type === ThemeManager.currentTheme || !(type in colorSets)) return;
    sharedPreferences.setInt(themeIndexKey, type);
    setColors(colorSets[type]);
    ThemeManager.currentTheme = type;
    // Must follow `setColors`, because the styles copy their colours from `Colors` when they are
    // built.
    refreshTextStyle();
    if (notifyThemeChanged) ThemeManager.themeObserver.next(type);
  }

  static getCurrentTheme(): ThemeType {
    return ThemeManager.currentTheme;
  }

  static getCurrentThemeName(): string {
    return ThemeNames[ThemeManager.currentTheme]!;
  }
}
