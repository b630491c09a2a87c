/*
 * Follows a `KivMotion` through entrance and exit by reading the inline styles that the animations
 * write.
 */
import { draw } from "@testing/draw";
import { createRef } from "react";
import { expect, test } from "vitest";
import { KivMotion } from "./kiv-motion";

test("moves in, and destroy() resolves when the exit has ended", async () => {
  const motion = createRef<KivMotion>();
  const screen = draw(
    <KivMotion
      ref={motion}
      animation={{
        opacity: { startValue: 0, toValue: 1, duration: 60 },
        scale: { startValue: 0.5, toValue: 1, duration: 60 },
      }}
    />,
  );
  const view = screen.firstElementChild as HTMLElement;
  const look = () => [view.style.opacity, view.style.transform];
  // The start values must be there from the first render, or the view would flash in its final
  // state.
  expect(look()).toEqual(["0", "scale(0.5)"]);
  await expect.poll(look).toEqual(["1", "scale(1)"]);
  // Two calls share one exit, and both promises have to resolve.
  await Promise.all([motion.current!.destroy(), motion.current!.destroy()]);
  await expect.poll(look).toEqual(["0", "scale(0.5)"]);
});
