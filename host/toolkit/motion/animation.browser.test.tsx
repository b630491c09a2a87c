/*
 * Runs real animations on a drawn view and reads the element's inline style, which the animation
 * writes without a render. The tests cover the two places where such writes could go wrong: a new
 * target in the middle of a run, and a React render between or after the frames.
 */
import { draw, labelled } from "@testing/draw";
import { expect, test, vi } from "vitest";
import type { Style } from "../face";
import { View } from "../view";
import { HostAnimation } from "./animation";

const panel = (style: Style) => draw(<View accessibilityLabel="panel" style={style} />);

test("an animation changes its element without rendering, and continues from there to a new target", async () => {
  const height = new HostAnimation({ startValue: 0, toValue: 100, duration: 2000 });
  const shade = new HostAnimation({
    startValue: "transparent",
    toValue: 0x80000000,
    duration: 100,
    valueType: "color",
  });
  const ended = vi.fn();
  panel({ height, backgroundColor: shade, transform: [{ translateY: height }, { scale: 1 }] });
  const { style } = labelled("panel");
  expect(style.height).toBe("0px");

  height.start(ended);
  shade.start();
  // The alpha 0x80 is 128 of 255, about 0.502, and browsers may print it with more or fewer
  // digits. This colour is done after 100 ms, when the height has covered only about a twentieth
  // of its 2000 ms.
  await vi.waitFor(() => expect(style.backgroundColor).toMatch(/rgba\(0, 0, 0, 0\.50*\d*\)/));
  const underWay = Number.parseFloat(style.height);
  expect(underWay).toBeGreaterThan(0);
  expect(underWay).toBeLessThan(100);
  // One animation drives both properties, so they must show the same value in the same frame.
  expect(style.transform).toBe(`translateY(${style.height}) scale(1)`);

  // Without a start value it continues from the height shown now. The timer of the first run is
  // cancelled, so its end is never announced and `ended` is called once in all.
  height.update({ toValue: 0, duration: 100 }, ended);
  await vi.waitFor(() => expect(Number.parseFloat(style.height)).toBeLessThan(underWay));
  await vi.waitFor(() => expect(style.height).toBe("0px"));
  expect(ended).toHaveBeenCalledOnce();
  height.destroy();
  height.destroy();
});

test("a render in between doesn't reset the value, and a plain value that follows is kept", async () => {
  const width = new HostAnimation({ startValue: 10, toValue: 50, duration: 20 });
  panel({ width, height: 5 });
  const { style } = labelled("panel");
  width.start();
  await vi.waitFor(() => expect(style.width).toBe("50px"));
  panel({ width, height: 6 });
  expect(style.width).toBe("50px");
  width.update({ toValue: 80, duration: 20 });
  await vi.waitFor(() => expect(style.width).toBe("80px"));
  // React rendered 50px last and sees no difference here, although the element shows 80px. The
  // width is right only because the cleanup of the animation writes the rendered value back first.
  panel({ width: 50, height: 6 });
  expect(style.width).toBe("50px");
});
