/*
 * Checks pull-to-refresh in a real browser, with simulated drags on a list that refreshes itself
 * and on one inside `RefreshWrapper`. The screen position of row 0 tells how far the content is
 * pushed down.
 */
import { draw, finger, labelled, pause } from "@testing/draw";
import { createRef } from "react";
import { expect, test, vi } from "vitest";
import type { RefreshHandle } from "../face";
import { View } from "../view";
import { ListView } from "./list-view";
import { RefreshWrapper } from "./refresh-wrapper";

const row = (index: number) => <View style={{ height: 100 }} accessibilityLabel={`row ${index}`} />;
const top = () => labelled("row 0").getBoundingClientRect().top;

test.each(["touch", "mouse"] as const)(
  "a list pulled down by %s shows the spinner until its rows are new",
  async (kind) => {
    const refresh = vi.fn();
    const list = (refreshing: boolean) =>
      draw(<ListView numberOfRows={30} renderRow={row} onRefresh={refresh} refreshing={refreshing} />);
    list(false);
    await pause(50);
    // A pull of 50 px is too short to ask for a refresh, and the list returns to 0. The later one
    // of 300 px is enough.
    await finger([200, 100], [200, 150], kind);
    await pause(250);
    expect(refresh).not.toHaveBeenCalled();
    expect(top()).toBe(0);

    await finger([200, 100], [200, 400], kind);
    expect(refresh).toHaveBeenCalledOnce();
    list(true);
    await pause(250);
    // While refreshing, the rows stay 50 px down to leave room for the spinner.
    await vi.waitFor(() => expect(top()).toBe(50));
    list(false);
    await pause(250);
    await vi.waitFor(() => expect(top()).toBe(0));
  },
);

test("the wrapper can be pulled only when its child is at the upper end", async () => {
  const handle = createRef<RefreshHandle>();
  const refresh = vi.fn();
  draw(
    <RefreshWrapper ref={handle} onRefresh={refresh}>
      <ListView accessibilityLabel="list" numberOfRows={30} renderRow={row} />
    </RefreshWrapper>,
  );
  await pause(50);
  // Away from its upper end, the same downward drag must scroll the list instead of pulling the
  // wrapper.
  labelled("list").scrollTop = 1000;
  await pause(50);
  await finger([200, 100], [200, 400]);
  await pause(100);
  expect(refresh).not.toHaveBeenCalled();

  labelled("list").scrollTo(0, 0);
  await pause(300);
  await finger([200, 100], [200, 400]);
  expect(refresh).toHaveBeenCalledOnce();
  handle.current!.refreshComplete();
  // Completing again when nothing is refreshing must leave the list at rest.
  handle.current!.refreshComplete();
  await pause(250);
  await vi.waitFor(() => expect(top()).toBe(0));
});
