/*
 * Scrolls and pulls a real list in the browser to check when it draws more rows, asks for a page
 * or shows its state. Calls of `show` within a test update the same list, which keeps its state
 * between them, so their order matters.
 */
import { View } from "@host";
import { draw, finger, labelled, pause } from "@testing/draw";
import { createRef } from "react";
import { expect, test, vi } from "vitest";
import { KivListView, type KivListViewProps } from "./kiv-list-view";

const rows = (count: number) => Array.from({ length: count }, (_, index) => `row ${index}`);
const list = createRef<KivListView<string>>();
const show = (count: number, props: Partial<KivListViewProps<string>> = {}) =>
  draw(
    <KivListView
      ref={list}
      dataSource={rows(count)}
      renderRow={(row) => <View style={{ height: 60 }} accessibilityLabel={row} />}
      {...props}
    />,
  );
/**
 * Reaches the end of the rows drawn so far, not of all rows. The pause leaves time for the list to
 * react and draw more.
 */
const scrollToEnd = async () => {
  const element = document.querySelector(".host-list")!;
  element.scrollTop = element.scrollHeight;
  await pause(150);
};

test("of 5,000 rows any can be scrolled to, and only the last ones load the next page", async () => {
  const onEndReached = vi.fn();
  show(5000, { onEndReached });
  await scrollToEnd();
  await scrollToEnd();
  // The list starts with 3 * 20 = 60 rows and adds 60 each time the end comes near, so thousands
  // are still undrawn.
  expect(onEndReached).not.toHaveBeenCalled();

  list.current!.scrollToIndex(0, 3000, false);
  await vi.waitFor(() => expect(labelled("row 3000").getBoundingClientRect().top).toBeCloseTo(0, 0));
  await pause(150);
  expect(onEndReached).not.toHaveBeenCalled();
  // Allows 4999 + 10 = 5009 rows, more than there are, so the next time the end is reached a page
  // is requested.
  list.current!.scrollToIndex(0, 4999, false);
  await vi.waitFor(() => labelled("row 4999"));
  await scrollToEnd();
  expect(onEndReached).toHaveBeenCalledOnce();
});

test("while a page is loading, reaching the end asks for no other one", async () => {
  const onEndReached = vi.fn();
  show(20, { onEndReached, loading: true });
  await scrollToEnd();
  expect(onEndReached).not.toHaveBeenCalled();
  show(40, { onEndReached });
  await scrollToEnd();
  expect(onEndReached).toHaveBeenCalledOnce();
});

test("a list that is pulled down reloads and shows so until it has loaded", async () => {
  const onRefresh = vi.fn();
  const top = () => labelled("row 0").getBoundingClientRect().top;
  show(20, { onRefresh });
  await vi.waitFor(() => labelled("row 5"));
  await finger([200, 100], [200, 400]);
  await vi.waitFor(() => expect(onRefresh).toHaveBeenCalledOnce());
  show(20, { onRefresh, loading: true });
  await pause(250);
  await vi.waitFor(() => expect(top()).toBe(50));
  // New props without `loading` are what ends the refresh and lets the rows return to the top.
  show(20, { onRefresh, loading: false });
  await pause(250);
  await vi.waitFor(() => expect(top()).toBe(0));
});

test("the last row tells whether more rows are coming", async () => {
  const says = async (count: number, props: Partial<KivListViewProps<string>>) => {
    const screen = show(count, props);
    await pause(50);
    return screen.textContent;
  };
  const both = { loading: true, finished: true };
  // During the first load the footer stays silent about loading, so in the next call only
  // `finished` shows.
  expect(await says(3, { loading: true })).toBe("");
  expect(await says(3, both)).toBe("没有更多数据了");
  expect(await says(3, {})).toBe("");
  // The same props as two calls before, but a drawing without `loading` came between, so loading
  // now takes precedence.
  expect(await says(3, both)).toBe("加载中...");
  expect(await says(0, both)).toBe("");
});
