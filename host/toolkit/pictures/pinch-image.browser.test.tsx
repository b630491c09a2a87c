/*
 * Drives the pinch image with a real wheel, drags and clicks, and compares where the picture then
 * lies relative to its area. The steps build on each other: each drag starts from the offset that
 * the one before it left.
 */
import { draw } from "@testing/draw";
import { createRef } from "react";
import { expect, test, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { PinchImage } from "../index";

test("enlarges the picture around the pointer, moves it within its edges, and resets it", async () => {
  const handle = createRef<{ resetToInitialState(): void }>();
  const onClick = vi.fn();
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" width="300" height="200"/>`;
  const screen = draw(
    <PinchImage
      ref={handle}
      src={`data:image/svg+xml,${encodeURIComponent(drawing)}`}
      maxScale={4}
      onClick={onClick}
      style={{ width: 300, height: 200 }}
    />,
  );
  const picture = screen.querySelector("img")!;
  // The limits for moving come from the picture's natural size, which is known only once it has
  // loaded.
  await picture.decode();
  const area = screen.firstElementChild!;
  // Left, top and width as drawn, transform included. Adding 0 turns a rounded -0 into 0, which
  // `toEqual` tells apart.
  const place = () => {
    const { left, top, width } = picture.getBoundingClientRect();
    const origin = area.getBoundingClientRect();
    // the pointer is on whole pixels, and that rounding grows with the scale
    return [left - origin.left, top - origin.top, width].map((length) => Math.round(length / 10) * 10 + 0);
  };
  expect(place()).toEqual([0, 0, 300]);

  await userEvent.wheel(area, { delta: { y: -2000 } });
  // The wheel asks for a factor of exp(2000 / 400), about 148, which `maxScale` cuts to 4. Grown
  // around the middle, 300 × 200 becomes 1200 × 800, so left is (300 - 1200) / 2 = -450 and top
  // (200 - 800) / 2 = -300.
  await expect.poll(place).toEqual([-450, -300, 1200]);
  await userEvent.dragAndDrop(area, area, { sourcePosition: { x: 10, y: 10 }, targetPosition: { x: 110, y: 60 } });
  expect(place()).toEqual([-350, -250, 1200]);
  expect(onClick).not.toHaveBeenCalled();
  for (let count = 0; count < 3; count++)
    await userEvent.dragAndDrop(area, area, { sourcePosition: { x: 10, y: 10 }, targetPosition: { x: 290, y: 190 } });
  // The offset stops at 450 and 300, where the picture's corner meets the area's corner, however
  // far the mouse goes.
  expect(place()).toEqual([0, 0, 1200]);
  await userEvent.click(area);
  expect(onClick).toHaveBeenCalledOnce();

  handle.current!.resetToInitialState();
  expect(place()).toEqual([0, 0, 300]);
});
