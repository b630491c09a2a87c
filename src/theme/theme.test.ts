/*
 * Checks theme switching and the style helpers against the real shared objects, not copies. As
 * colours, text styles, preferences and the platform outlive a single test, the setup puts the
 * theme and platform back before each one.
 */
import { device } from "@testing/toolkit";
import { beforeEach, expect, test } from "vitest";
import { AppInfo } from "@/base-business/app-info";
import { sharedPreferences } from "@/base-business/preferences";
import { Colors } from "./colors";
import { createShadowStyle, flattenStyles, hexa2hex, KIVStyles } from "./kiv-styles";
import { ChineseMedicineColor, NormalColor } from "./palette";
import { Sizes } from "./sizes";
import { TextStyles } from "./text-styles";
import { ThemeManager, ThemeType } from "./theme-manager";

beforeEach(async () => {
  await sharedPreferences.load();
  // Returns at once if the normal theme is already active; after a test that switched, it restores
  // colours and text styles. Passing false keeps observers quiet.
  ThemeManager.setTheme(ThemeType.normal, false);
  device.platform = "ios";
});

test("a theme switch changes the shared colours and text styles in place and is kept for the next start", async () => {
  const notices: ThemeType[] = [];
  ThemeManager.themeObserver.subscribe((type) => notices.push(type));
  // Taken before the switch, to show that a copy keeps the colour it was made with.
  const copied = TextStyles.t16NM.copyWith({ fontSize: 9 });

  ThemeManager.setTheme(ThemeType.chineseMedicine);
  // Repeated on purpose: the theme is already active, so no second notice may arrive.
  ThemeManager.setTheme(ThemeType.chineseMedicine);
  expect(Colors).toEqual(ChineseMedicineColor);
  expect(TextStyles.t16NM.color).toBe(ChineseMedicineColor.mainColor);
  expect(KIVStyles.bottomLine.borderColor).toBe(ChineseMedicineColor.dividerLineColor);
  expect(copied).toMatchObject({ fontSize: 9, fontWeight: "normal", color: NormalColor.mainColor });
  expect(notices).toEqual([ThemeType.chineseMedicine]);

  // as at the next start
  await sharedPreferences.commit();
  await sharedPreferences.load();
  // Colours and current theme are put back by hand, because `setTheme(ThemeType.normal)` would
  // also overwrite the stored choice that `init` has to find. If `currentTheme` stayed as it was,
  // `init` would change nothing.
  Object.assign(Colors, NormalColor);
  ThemeManager.currentTheme = ThemeType.normal;
  ThemeManager.init();
  expect(ThemeManager.getCurrentTheme()).toBe(ThemeType.chineseMedicine);
  expect(Colors.mainColor).toBe(ChineseMedicineColor.mainColor);
  // Still the one notice from the switch, since `init` sets the theme without notifying.
  expect(notices).toHaveLength(1);
});

test("every text style has a size, a weight and a colour", () => {
  for (const [name, style] of Object.entries(TextStyles)) {
    expect(style.fontSize, name).toBeGreaterThan(0);
    expect(style.color, name).toMatch(/^#/);
    // Catches a size that has no entry in the line height table.
    expect(style.lineHeight, name).toBeGreaterThan(style.fontSize);
    expect(["normal", "500", "bold"], name).toContain(style.fontWeight);
  }
});

test("sides go left, top, right, bottom, or in pairs; one value is a whole padding but four margins", () => {
  expect(Sizes.paddingLTRB(8)).toEqual({ padding: 8 });
  expect(Sizes.paddingLTRB(1, 2)).toEqual({ paddingLeft: 1, paddingTop: 2, paddingRight: 1, paddingBottom: 2 });
  // Only exactly two values are paired. With three, the bottom is present but undefined, which
  // `toEqual` treats as absent.
  expect(Sizes.paddingLTRB(1, 2, 3)).toEqual({ paddingLeft: 1, paddingTop: 2, paddingRight: 3 });
  expect(Sizes.marginLTRB(8)).toEqual({ marginLeft: 8, marginTop: 8, marginRight: 8, marginBottom: 8 });
  expect(Sizes.flattenBorderStyles(1, 2, 3, 4)).toEqual({
    borderLeftWidth: 1,
    borderTopWidth: 2,
    borderRightWidth: 3,
    borderBottomWidth: 4,
  });
});

// The nested "b" replaces the outer "a", while `width` survives because no later style sets it.
// False and undefined entries are skipped.
test("later styles win, however deep they lie", () => {
  expect(flattenStyles([{ color: "a", width: 1 }, false, [{ color: "b" }, undefined]])).toEqual({
    color: "b",
    width: 1,
  });
  expect(flattenStyles(undefined)).toBeUndefined();
});

test.each([
  ["#0A6CA0", 0, "#0a6ca0"],
  ["#0A6CA0", 1, "#ffffff"],
  ["#000000", 0.5, "#808080"],
  ["#010203", 0, "#010203"],
  [undefined, 0.5, undefined],
])("%s blended toward white by %d is %s", (hex, alpha, blended) => {
  expect(hexa2hex(hex, alpha)).toBe(blended);
});

test("an old Android host gets a thin border in place of a shadow", () => {
  const shadow = { shadowColor: "#00000033", shadowRadius: 4 };
  device.platform = "android";
  AppInfo.appVersion = "2.3.9";
  expect(createShadowStyle(shadow)).toEqual({ borderWidth: Sizes.dpHalf, borderColor: "#00000033" });
  expect(createShadowStyle(shadow, true)).toEqual({});
  // From this version on the shadow passes through unchanged, even on Android.
  AppInfo.appVersion = "2.4.0";
  expect(createShadowStyle(shadow)).toEqual(shadow);
});
