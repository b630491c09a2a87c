/*
 * Draws the board again with other props and checks when it scrolls to the new `focus`. Each step
 * is compared with the first position, so the exact offset above the day doesn't matter.
 */
import { View } from "@host";
import { draw, labelled } from "@testing/draw";
import { expect, test } from "vitest";
import { DayBoard } from "./day-board";

test("the board follows a new booking and other doctors, but not the clock", () => {
  /** Draws the board and returns its scroll position. */
  const show = (doctor: string, focus: { top: number; column?: number }) => {
    draw(
      <DayBoard
        scrollOffsetSyncName="board"
        height={3000}
        axis={null}
        focus={focus}
        columns={[{ key: doctor, title: doctor }]}
        renderColumn={() => <View accessibilityLabel="day" />}
      />,
    );
    // Scrolling down moves the day above the window's top, so the negated value grows with it.
    return -labelled("day").getBoundingClientRect().top;
  };
  const first = show("沈知行", { top: 400 });
  expect(first).toBeGreaterThan(0);
  // With the same columns and no `column` in the focus, a new `top` alone must not move the board.
  // Naming a column does, by 900 - 400 = 500.
  expect(show("沈知行", { top: 500 })).toBe(first);
  expect(show("沈知行", { top: 900, column: 0 })).toBeCloseTo(first + 500, 0);
  expect(show("顾青", { top: 500 })).toBeCloseTo(first + 100, 0);
});
