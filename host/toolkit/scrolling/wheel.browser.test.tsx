/*
 * Drives a mounted wheel in a real browser and compares its scroll position with what it reports
 * through onSelect. Rows are 44 pixels high, so row n is in the middle at scrollTop n * 44. One
 * test turns the wheel from the client, by a mouse's wheel and by a click; the other taps
 * elsewhere before it has come to rest.
 */
import { draw, labelled, pause } from "@testing/draw";
import { expect, test, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { View, Wheel } from "../index";

const days = (count: number) => Array.from({ length: count }, (_, index) => `${index + 1}日`);
const column = () => document.querySelector(".host-wheel-column")!;

test("reports where the user stops it, but not where it starts or where the client turns it", async () => {
  const onSelect = vi.fn();
  const show = (count: number, index: number) =>
    draw(<Wheel items={days(count)} initialIndex={index} onSelect={onSelect} />);
  show(31, 30);
  expect(column().scrollTop).toBe(30 * 44);
  show(28, 27);
  // Longer than the 120 ms after which the wheel counts as stopped, so a mistaken report would
  // have arrived by now.
  await pause(200);
  await vi.waitFor(() => expect(column().scrollTop).toBe(27 * 44));
  expect(onSelect).not.toHaveBeenCalled();

  // two notches of a mouse's wheel, the second before it rests, however long the machine takes for that
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  // A delta of 100 exceeds the row height, so each notch is one row: 27 to 26, then on to 25.
  await userEvent.wheel(column(), { delta: { y: -100 }, times: 2 });
  await expect.poll(() => column().scrollTop).toBe(25 * 44);
  vi.runAllTimers();
  vi.useRealTimers();
  expect(onSelect.mock.calls).toEqual([[{ index: 25 }]]);
  await userEvent.click(column().children[26]!);
  await expect.poll(() => onSelect.mock.calls.length).toBe(2);
  expect(onSelect).toHaveBeenLastCalledWith({ index: 26 });
});

test("when the user confirms while the wheel still turns, the row in the middle is chosen", async () => {
  const chosen: number[] = [];
  let index = 0;
  const note = (event: { index: number }) => {
    index = event.index;
  };
  draw(
    <View>
      <Wheel items={days(31)} initialIndex={0} onSelect={note} />
      <View style={{ height: 44 }} accessibilityLabel="确定" onClick={() => chosen.push(index)} />
    </View>,
  );
  column().scrollTo(0, 5 * 44);
  // The scroll event must come first: it starts the timer without which the pointerdown would
  // report nothing.
  await new Promise(requestAnimationFrame);
  labelled("确定").dispatchEvent(new PointerEvent("pointerdown", { bubbles: true }));
  labelled("确定").click();
  expect(chosen).toEqual([5]);
});
