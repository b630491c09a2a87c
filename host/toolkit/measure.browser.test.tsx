/*
 * Draws the frame enlarged and shifted, and checks that both measuring functions and onLayout
 * still answer in the unscaled units of the styles.
 */
import { draw, pause } from "@testing/draw";
import { createRef } from "react";
import { expect, test } from "vitest";
import type { HostNode, HostRect } from "./face";
import { measureInAncestor, measureInWindow } from "./measure";
import { View } from "./view";

test("positions and sizes refer to the phone's window, however large its frame is drawn", async () => {
  const [outer, inner] = [createRef<HostNode>(), createRef<HostNode>()];
  const layouts: HostRect[] = [];
  const screen = draw(
    <View ref={outer} style={{ marginTop: 20, paddingLeft: 10.5 }}>
      <View ref={inner} style={{ width: 33.3, height: 12 }} onLayout={({ layout }) => layouts.push(layout)} />
    </View>,
  );
  screen.id = "frame";
  // The inner view is now drawn 49.95 wide, and dividing by the scale of 1.5 gives 33.3 again.
  screen.style.zoom = "1.5";
  screen.style.left = "40px";
  await pause(60);
  // Dividing by the scale leaves small fractions, so the numbers are compared with one decimal.
  const near = (rect: HostRect) =>
    Object.fromEntries(Object.entries(rect).map(([key, value]) => [key, +value.toFixed(1)]));
  expect(near(measureInWindow(inner.current)!)).toEqual({ x: 10.5, y: 20, width: 33.3, height: 12 });
  // The margin of 20 lies outside the outer view, so only its padding of 10.5 remains as a
  // distance.
  expect(near(measureInAncestor(inner.current, outer.current)!)).toEqual({ x: 10.5, y: 0, width: 33.3, height: 12 });
  expect(near(layouts.at(-1)!)).toEqual({ x: 10.5, y: 0, width: 33.3, height: 12 });
  expect(measureInWindow(null)).toBeUndefined();
});
