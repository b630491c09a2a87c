/*
 * Opens a menu over a navigator with one page and closes it in both possible ways. The promise
 * from `open` settles only once the menu closes, so each test step acts first and awaits it
 * afterwards.
 */
import { View } from "@host";
import { draw } from "@testing/draw";
import { tap } from "@testing/user";
import { expect, test } from "vitest";
import { page } from "vitest/browser";
import { KIVNavigator } from "../navigator/kiv-navigator";
import { KivPopMenu, MenuItem } from "./pop-menu";

test("a menu answers with the chosen value, or with undefined after a tap outside", async () => {
  const screen = draw(<KIVNavigator initialRoute={{ page: <View /> }} />);
  const open = () =>
    KivPopMenu.show(
      [new MenuItem({ value: 0, text: "临时盘点" }), new MenuItem({ value: 1, text: "全量盘点" })],
      { x: 8, y: 40 },
      { x: 30 },
    );
  const chosen = open();
  await tap("临时盘点");
  expect(await chosen).toBe(0);

  const left = open();
  await expect.element(page.getByText("全量盘点")).toBeVisible();
  await page.elementLocator(screen).click({ position: { x: 50, y: 600 } });
  expect(await left).toBeUndefined();
  // Both menus have removed their own route, which leaves the initial page.
  expect(KIVNavigator.getAllRoutes()).toHaveLength(1);
});
