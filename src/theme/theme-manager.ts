import { Subject } from "rxjs";
import { sharedPreferences } from "@/base-business/preferences";
import { setColors } from "./colors";
import { ChineseMedicineColor, NormalColor } from "./palette";
import { refreshTextStyle } from "./text-styles";

export enum ThemeType {
  normal = 0,
  chineseMedicine = 1,
}

/** by `ThemeType` */
export const ThemeNames = ["标准", "中医"];

const themeIndexKey = "theme_index";

const colorSets = { [ThemeType.normal]: NormalColor, [ThemeType.chineseMedicine]: ChineseMedicineColor };

export class ThemeManager {
  static currentTheme = ThemeType.normal;
  static readonly themeObserver = new Subject<ThemeType>();

  /** Before any page's module is loaded: what a module builds out of colours keeps them. */
  static init(): void {
    const stored = sharedPreferences.getInt(themeIndexKey);
    if (stored !== undefined) ThemeManager.setTheme(stored, false);
  }

  static setTheme(type: ThemeType, notifyThemeChanged = true): void {
    if (type === ThemeManager.currentTheme || !(type in colorSets)) return;
    sharedPreferences.setInt(themeIndexKey, type);
    setColors(colorSets[type]);
    ThemeManager.currentTheme = type;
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
