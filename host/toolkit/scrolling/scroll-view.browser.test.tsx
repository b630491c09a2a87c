/*
 * Runs the scrolling components in a real browser and compares what they report with where their
 * rows are. Rows are 100 px high and the window is 844 px high, so most expected offsets follow
 * from a row's index. Smooth scrolls and resting take time, which is why many checks are retried
 * with `vi.waitFor`.
 */
import { draw, finger, labelled, pause } from "@testing/draw";
import { createRef } from "react";
import { expect, test, vi } from "vitest";
import type { ListHandle, ScrollEvents, ScrollHandle } from "../face";
import { View } from "../view";
import { ReverseList } from "./reverse-list";
import { ScrollView } from "./scroll-view";
import { ViewPager } from "./view-pager";

const heard: string[] = [];

const events = (): ScrollEvents => ({
  onScrollBeginDrag: () => heard.push("drag"),
  onScrollEndDrag: () => heard.push("let go"),
  onMomentumScrollBegin: () => heard.push("fling"),
  onMomentumScrollEnd: ({ contentOffset }) => heard.push(`rest ${contentOffset.y}`),
});

const rows = (count: number) =>
  Array.from({ length: count }, (_, index) => (
    <View key={index} scrollName={`row ${index}`} accessibilityLabel={`row ${index}`} style={{ height: 100 }} />
  ));

test("scrolling by a script, by a mouse wheel and by a drag raise different events", async () => {
  // The array is shared by the module, so earlier entries must go before the order is compared.
  heard.length = 0;
  const handle = createRef<ScrollHandle>();
  const offsets: number[] = [];
  draw(
    <ScrollView
      ref={handle}
      accessibilityLabel="page"
      {...events()}
      scrollEventThrottle={1000}
      onScroll={({ contentOffset }) => offsets.push(contentOffset.y)}
    >
      {rows(50)}
    </ScrollView>,
  );
  handle.current!.scrollTo(0, 300, true);
  // a busy page delays the smooth scroll
  for (const until = performance.now() + 200; performance.now() < until; );
  await vi.waitFor(() => expect(offsets.at(-1)).toBe(300));
  // The 200 ms of blocking outlast the scroller's rest time of 120 ms. The scroll must still count
  // as the script's, because its destination hasn't been reached, so no fling is heard.
  expect(heard).toEqual([]);
  // The throttle of 1000 ms drops the offsets in between, but the last one is still reported when
  // the content rests.
  expect(offsets.length).toBeLessThan(4);

  // The event itself moves nothing. It ends the script's claim on the scrolling, so the change of
  // `scrollTop` that follows counts as a fling.
  labelled("page").dispatchEvent(new WheelEvent("wheel"));
  labelled("page").scrollTop = 1000;
  await pause(300);
  await vi.waitFor(() => expect(heard).toEqual(["fling", "rest 1000"]));
  heard.length = 0;

  await finger([200, 600], [200, 400]);
  await pause(100);
  // Only the first two entries are compared, since a glide after the release may add a fling.
  await vi.waitFor(() => expect(heard.slice(0, 2)).toEqual(["drag", "let go"]));
  expect(labelled("page").scrollTop).toBeGreaterThan(1100);
});

test("a child is brought into view with the least scrolling", async () => {
  const handle = createRef<ScrollHandle>();
  draw(
    <ScrollView ref={handle} accessibilityLabel="page">
      {rows(50)}
    </ScrollView>,
  );
  const page = labelled("page");
  // Row 3 lies from 300 to 400 and is already in view, so nothing moves.
  handle.current!.scrollChildToVisible("row 3", "row 0", "row 49", false);
  expect(page.scrollTop).toBe(0);
  handle.current!.scrollChildToVisible("row 20", "row 0", "row 49", false);
  // Row 20 ends at 2100, so the view stops as soon as its lower edge shows: 2100 - 844 = 1256.
  expect(page.scrollTop).toBe(2100 - 844);
  handle.current!.scrollChildToVisible("row 10", "row 0", "row 49", false);
  // Row 10 starts at 1000, above the present offset of 1256, so this time its upper edge decides.
  expect(page.scrollTop).toBe(1000);
  handle.current!.scrollChildToVisible("no such row", "row 0", "row 49", false);
  expect(page.scrollTop).toBe(1000);
});

test("scroll views of one group scroll together, and a new one starts at their offset", async () => {
  const column = (name: string) => (
    <ScrollView key={name} accessibilityLabel={name} scrollOffsetSyncGroup="board" style={{ width: 100 }}>
      {rows(30)}
    </ScrollView>
  );
  const board = (...names: string[]) =>
    draw(<View style={{ flex: 1, flexDirection: "row" }}>{names.map(column)}</View>);
  board("axis", "doctor 1");
  labelled("doctor 1").scrollTop = 500;
  await pause(60);
  board("axis", "doctor 1", "doctor 2");
  // No waiting here: a new member takes the offset of the group's first member as it joins, in a
  // layout effect.
  expect([labelled("axis").scrollTop, labelled("doctor 2").scrollTop]).toEqual([500, 500]);
  // The group itself had moved this view to 500. An offset other than the one it was given makes
  // the view lead the others.
  labelled("axis").scrollTop = 200;
  await pause(60);
  await vi.waitFor(() => expect([labelled("doctor 1").scrollTop, labelled("doctor 2").scrollTop]).toEqual([200, 200]));
});

test("pages can be turned by finger, mouse and call, and the first one isn't reported", async () => {
  const handle = createRef<{ setPage(index: number): void }>();
  const selected: number[] = [];
  const pager = (scrollEnabled: boolean) => (
    <ViewPager
      ref={handle as never}
      initialPage={1}
      scrollEnabled={scrollEnabled}
      onPageSelected={({ position }) => selected.push(position)}
    >
      {rows(4)}
    </ViewPager>
  );
  draw(pager(true));
  const shows = (page: number) =>
    vi.waitFor(() => expect(labelled(`row ${page}`).getBoundingClientRect().left).toBe(0));
  await shows(1);
  // The pager moves to its initial page without selecting it, so the client hears nothing.
  expect(selected).toEqual([]);

  await finger([300, 50], [60, 50]);
  await shows(2);
  await finger([60, 50], [260, 50], "mouse");
  await shows(1);
  // The smooth scroll from page 1 to 3 passes page 2, which must not be reported: the call selects
  // 3 at once and clears the mark of a swipe.
  handle.current!.setPage(3);
  await shows(3);
  draw(pager(false));
  await finger([60, 50], [300, 50], "mouse");
  await shows(3);
  expect(selected).toEqual([2, 1, 3]);
});

test("a reverse list starts at its newest row and reports how far it is pulled beyond the oldest", async () => {
  const pulls: number[] = [];
  let overflow = 0;
  const list = (count: number) => (
    <ReverseList
      accessibilityLabel="chat"
      numberOfRows={count}
      renderRow={(index) => rows(count)[index]}
      getRowKey={(index) => count - index}
      onOverscroll={(distance) => pulls.push(distance)}
      onScrollEndDrag={({ contentOffset, contentSize, layoutMeasurement }) => {
        // Offsets count upwards from the newest row. Twelve rows allow 1200 - 844 = 356, where
        // this sum is 0, so a positive value is the pull beyond the oldest row.
        overflow = contentOffset.y + layoutMeasurement.height - contentSize.height;
      }}
    />
  );
  draw(list(12));
  expect(labelled("row 0").getBoundingClientRect().bottom).toBe(844);
  await finger([200, 100], [200, 600]);
  await pause(300);
  await vi.waitFor(() => expect(labelled("row 11").getBoundingClientRect().top).toBe(0));
  expect(Math.max(...pulls)).toBeGreaterThan(10);
  expect(overflow).toBeGreaterThan(10);
  // Letting go reports a distance of 0, so the client can undo whatever it showed for the pull.
  expect(pulls.at(-1)).toBe(0);
});

test("a reverse list builds old rows when the user scrolls to them, and asks for more only at the last one", async () => {
  const onEndReached = vi.fn();
  const handle = createRef<ListHandle>();
  const allRows = rows(200);
  draw(
    <ReverseList
      ref={handle}
      accessibilityLabel="chat"
      numberOfRows={200}
      renderRow={(index) => allRows[index]}
      onEndReached={onEndReached}
    />,
  );
  const count = () => document.querySelectorAll("[aria-label^='row']").length;
  expect(count()).toBeLessThan(60);
  const list = labelled("chat").querySelector(".host-scroll")!;
  // Offsets are negative in a reverse list, and the browser clamps this one to the oldest row
  // built so far. Each arrival there builds 40 more, so it takes several tries to get from 40 rows
  // to 200.
  await vi.waitFor(() => {
    list.scrollTop = -list.scrollHeight;
    expect(labelled("row 199").getBoundingClientRect().top).toBe(0);
  });
  // Until all 200 rows are built, nearing the end only enlarges the batch, and the client isn't
  // asked.
  await vi.waitFor(() => expect(onEndReached).toHaveBeenCalledOnce());
  handle.current!.scrollTo(0, 0, false);
  // Back at offset 0 the list drops to its first batch of 40 rows.
  await vi.waitFor(() => expect(count()).toBeLessThan(60));
  // Row 150 is no longer built, so the call must first build 190 rows before it can measure the
  // row's position.
  handle.current!.scrollToIndex(0, 150, false);
  await vi.waitFor(() => expect(labelled("row 150").getBoundingClientRect().top).toBe(0));
});
