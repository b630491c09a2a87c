/*
 * Checks that `openedOnce` swallows a repeated call while the first is pending, and lets one
 * through after a route event.
 */
import { expect, test, vi } from "vitest";
import { KIVNavigator } from "./kiv-navigator";
import { openedOnce } from "./opened-once";

test("a page that still loads isn't opened again; one that is open can open another of its kind", async () => {
  let close = (_: string) => {};
  const text = vi.fn((_title: string) => new Promise<string>((resolve) => (close = resolve)));
  const pages = openedOnce({ text });
  const first = pages.text("主诉");
  expect(await pages.text("主诉")).toBeUndefined();
  // The event clears the name from the loading set, though the first promise is still pending.
  KIVNavigator.routesObserver.next();
  void pages.text("主诉");
  expect(text).toHaveBeenCalledTimes(2);
  close("second");
  void first;
});
