/*
 * Checks the list in a real browser: that few rows are mounted, that a focused row survives
 * scrolling, and when the end is reported. The rows differ in height, so the list can't work out
 * positions from a fixed size.
 */
import { draw, labelled, pause } from "@testing/draw";
import { createRef } from "react";
import { expect, test, vi } from "vitest";
import { userEvent } from "vitest/browser";
import type { ListHandle } from "../face";
import { View } from "../view";
import { ListView } from "./list-view";

/**
 * Heights repeat as 50, 60 and 70 pixels. Row 1 holds the input for the focus test.
 */
const row = (index: number) => (
  <View style={{ height: 50 + (index % 3) * 10, marginTop: 2 }} accessibilityLabel={`row ${index}`}>
    {index === 1 && <input />}
  </View>
);
const shown = () => labelled("list").querySelectorAll("*").length;

test("5,000 rows need only few elements, and each can be scrolled to", async () => {
  const handle = createRef<ListHandle>();
  draw(<ListView ref={handle} accessibilityLabel="list" header="head" numberOfRows={5000} renderRow={row} />);
  await vi.waitFor(() => labelled("row 0"));
  expect(shown()).toBeLessThan(100);

  handle.current!.scrollToIndex(0, 4000, false);
  // The row's own top margin leaves it 2 pixels below the edge. With the header as the first item,
  // row 4000 is item 4001, so a missed shift would show here.
  await vi.waitFor(() => expect(labelled("row 4000").getBoundingClientRect().top).toBeCloseTo(2, 0));
  expect(shown()).toBeLessThan(100);
});

test("a row with a focused input isn't removed when scrolled away", async () => {
  const handle = createRef<ListHandle>();
  draw(<ListView ref={handle} accessibilityLabel="list" numberOfRows={500} renderRow={row} />);
  await vi.waitFor(() => labelled("row 1"));
  await userEvent.click(labelled("row 1").firstElementChild!);
  handle.current!.scrollToIndex(0, 300, false);
  await vi.waitFor(() => labelled("row 300"));
  // The keys go to whatever has the focus; had row 1 been removed, its input would have lost them.
  await userEvent.keyboard("12");
  expect(labelled("row 1").querySelector("input")!.value).toBe("12");
});

test("the end is reported each time it is reached, and again while it stays in view after rows were added", async () => {
  const asked: number[] = [];
  // The pause outlasts the 50 ms by which the list delays its check after a change in rows.
  const show = async (rows: number) => {
    draw(
      <ListView accessibilityLabel="list" numberOfRows={rows} renderRow={row} onEndReached={() => asked.push(rows)} />,
    );
    await pause(150);
  };
  await show(4);
  await show(4);
  expect(asked).toEqual([4]);
  await show(8);
  expect(asked).toEqual([4, 8]);
  // when a load fails, the row that says "loading" is removed: that must not start another load
  await show(7);
  // 7 is only one less than the 8 rows last reported, so that count stands and 7 isn't above it.
  expect(asked).toEqual([4, 8]);
  // the list was reloaded, and its first page doesn't fill the view either
  await show(5);
  // 5 is below 8 - 1, so the remembered count returns to 0 and the end is reported anew.
  expect(asked).toEqual([4, 8, 5]);
  await show(40);
  // Forty rows put the end more than half a view away, which also makes the next arrival count as
  // new.
  expect(asked).toEqual([4, 8, 5]);
  // More than the list can scroll, so the browser stops at the end.
  labelled("list").scrollTop = 5000;
  await pause(150);
  await vi.waitFor(() => expect(asked).toEqual([4, 8, 5, 40]));
});
