/*
 * Opens the component gallery in a browser, once as a page and once as a panel, and checks that
 * its sections unfold without an error and that the page below the panel can still be clicked.
 */
import { Text } from "@host";
import { draw } from "@testing/draw";
import { flushSync } from "react-dom";
import { afterEach, expect, test, vi } from "vitest";
import { page } from "vitest/browser";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { AppUIPage } from "./app-ui-page";

afterEach(() => vi.restoreAllMocks());

test("every kind of component can be opened", async () => {
  const screen = draw(<KIVNavigator initialRoute={{ page: <AppUIPage /> }} />);
  const titles = [...screen.querySelectorAll("[data-label=arrow-down-big]")].map((mark) => mark.parentElement!);
  // Without this, an empty list would skip the loop and the test would pass.
  expect(titles.length).toBeGreaterThan(10);
  let now = Date.now();
  vi.spyOn(Date, "now").mockImplementation(() => now);
  for (const title of titles) {
    const kind = title.parentElement!;
    // Clicks sent in one go look a second apart to code that reads `Date.now`.
    now += 1000;
    flushSync(() => title.click());
    // An open section has two children, its title and its content.
    expect(kind.childElementCount, kind.textContent).toBe(2);
    expect(screen.textContent).not.toContain("显示出错");
  }
});

test("the gallery can lie over a page that stays in use", async () => {
  draw(<KIVNavigator initialRoute={{ page: <Text>first page</Text> }} />);
  AppUIPage.show();
  await expect.element(page.getByText("按钮", { exact: true })).toBeVisible();
  await page.getByText("first page").click();
  AppUIPage.hide();
  await expect.element(page.getByText("按钮", { exact: true })).not.toBeInTheDocument();
});
