/*
 * Runs the layout helpers against a simulated device whose platform, screen, window and pixel
 * ratio each test can overwrite. The setup before each test restores an iOS phone in portrait.
 * Most helpers read the device at the moment of the call, so changing it is enough; the design
 * scale is computed on loading, so tests of it need a fresh copy of the module.
 */
import { device, host } from "@testing/toolkit";
import { beforeEach, expect, test, vi } from "vitest";
import { AppInfo } from "@/base-business/app-info";
import { UiUtils } from "./ui-utils";

const portrait = { width: 390, height: 844, statusBarHeight: 0, scale: 3 };

beforeEach(() => {
  Object.assign(device, { platform: "ios", screen: portrait, window: portrait, pixelRatio: 3 });
  AppInfo.init("2.4.0.0000", "17", "/plugin");
});

/** Loads the module anew, because it fixes the scale of the screen when it loads. */
async function startOn(width: number, height: number) {
  // The order matters: after the reset the toolkit is imported again, because the device imported
  // at the top belongs to the earlier modules, and its screen must be set before ui-utils loads
  // and computes the scale.
  vi.resetModules();
  const { device } = await import("@testing/toolkit");
  device.screen = { ...portrait, width, height };
  return { device, ...(await import("./ui-utils")) };
}

// A width of 360 gives a scale of 0.96, so 375 becomes 360 and 0.5 becomes 0.48, rounded to 0.5.
// The width 392.73 is first cut to 392, and 800 is capped at 525, a scale of 1.4.
test.each([
  [320, 700, { 0.5: 0.4, 1: 0.8533 }],
  [360, 800, { 0.5: 0.5, 1: 0.96, 16: 15.36, 375: 360 }],
  [392.73, 800, { 1: 1.0453, 16: 16.7253 }],
  [414, 896, { 0.5: 0.6, 44: 48.576 }],
  [800, 360, { 16: 15.36 }],
  [800, 1280, { 0.5: 0.7, 10: 14, 375: 525 }],
])("a screen of %d × %d scales the design by its shorter side", async (width, height, sizes) => {
  const { pxToDp } = await startOn(width, height);
  for (const [px, dp] of Object.entries(sizes)) expect(pxToDp(Number(px))).toBe(dp);
});

test("sizes stay the same when the screen changes later", async () => {
  const { device, pxToDp, UiUtils } = await startOn(360, 800);
  device.screen = { ...portrait, width: 800, height: 1280 };
  expect(pxToDp(16)).toBe(15.36);
  expect(UiUtils.getScreenWidth()).toBe(800);
});

// The first row sits exactly on both limits; each other row misses one condition: the height, the
// pixel ratio or the platform.
test.each([
  ["ios", 812, 2, 32],
  ["ios", 811, 3, 0],
  ["ios", 900, 1, 0],
  ["android", 900, 3, 0],
] as const)("%s, window height %d, pixel ratio %d: %d units stay free below", (platform, height, pixelRatio, strip) => {
  Object.assign(device, { platform, window: { width: 390, height }, pixelRatio });
  expect(UiUtils.safeAreaBottomHeight()).toBe(strip);
});

// The bar is the screen height minus the window height, but at least 40 on Android: 800 − 752
// gives 48, while 800 − 800 is raised to 40.
test.each([
  ["android", 760, 40],
  ["android", 752, 48],
  ["android", 800, 40],
  ["ios", 700, 0],
] as const)("%s, window height %d of 800: a navigation bar of %d", (platform, height, bar) => {
  Object.assign(device, { platform, screen: { ...portrait, height: 800 }, window: { width: 390, height } });
  expect(UiUtils.androidSafeAreaBottomHeight()).toBe(bar);
});

test("a full-screen plugin adds the status bar's height to positions", async () => {
  const view = { hostNode: { __hostNode: true } } as const;
  const measured = { x: 8, y: 100, width: 20, height: 30, statusBarHeight: 24 };
  vi.spyOn(host, "measureInWindow").mockResolvedValue(measured);
  expect(await UiUtils.measureInWindow(view)).toMatchObject({ x: 8, y: 100 });
  AppInfo.androidFullScreen = true;
  expect(await UiUtils.measureInWindow(view)).toMatchObject({ x: 8, y: 124 });
});

// The first case rejects with a bare string, hence toBe instead of toThrow. In the last, a view
// without a hostNode field counts as drawn itself, so the check gets as far as the ancestor.
test("a view that isn't drawn can't be measured", async () => {
  await expect(UiUtils.measureInWindow(null)).rejects.toBe("measureInWindow node不能为空");
  await expect(UiUtils.measureInAncestor({ hostNode: null }, null)).rejects.toThrow("nodeId for ref");
  await expect(UiUtils.measureInAncestor({ __hostNode: true }, null)).rejects.toThrow("nodeId for ancestor");
});
