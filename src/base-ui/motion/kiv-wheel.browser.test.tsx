/*
 * Tests the wheel by its scroll offset and by what it reports. Rows are 42 high and the frame is
 * 210, so the wheel pads its content by (210 - 42) / 2 = 84, and row n is in the middle at an
 * offset of n * 42.
 */
import { View } from "@host";
import { draw, finger } from "@testing/draw";
import { createRef } from "react";
import { beforeEach, expect, test, vi } from "vitest";
import { KivWheel } from "./kiv-wheel";

const wheel = createRef<KivWheel>();
const onSelectChanged = vi.fn();
let screen: HTMLElement;

beforeEach(() => {
  onSelectChanged.mockClear();
});

function show(initialIndex: number) {
  const rows = Array.from({ length: 24 }, (_, hour) => `${hour}时`);
  screen = draw(
    <View style={{ height: 210 }}>
      <KivWheel ref={wheel} dataList={rows} initialIndex={initialIndex} onSelectChanged={onSelectChanged} />
    </View>,
  );
}
const offset = () => screen.querySelector(".host-scroll")!.scrollTop;

test("begins at the given row, or at the last one if there are fewer", async () => {
  show(30);
  // Of 24 rows the last has index 23, so the requested 30 is cut to 23.
  await expect.poll(offset).toBe(23 * 42);
  wheel.current!.scrollToItemWithIndex(5);
  await expect.poll(offset).toBe(5 * 42);
  expect(onSelectChanged).not.toHaveBeenCalled();
});

test("stops at a whole row, and reports which", async () => {
  show(2);
  await expect.poll(offset).toBe(2 * 42);
  // The finger moves up by 105, two and a half rows, so the wheel has to find a whole row by
  // itself.
  await finger([100, 150], [100, 45]);
  await vi.waitFor(() => {
    const [index] = onSelectChanged.mock.lastCall!;
    expect(index).toBeGreaterThan(2);
    expect(offset()).toBe(index * 42);
  });
});

test("when the user confirms while the wheel still turns, the row in the middle is chosen", async () => {
  show(2);
  await expect.poll(offset).toBe(2 * 42);
  await finger([100, 150], [100, 45]);
  const middle = Math.round(offset() / 42);
  wheel.current!.settle();
  // Checked without waiting: `settle()` reports synchronously, and exactly once.
  expect(onSelectChanged.mock.calls).toEqual([[middle]]);
  expect(middle).toBeGreaterThan(2);
});
