import { draw, labelled, pause } from "@testing/draw";
import { expect, test, vi } from "vitest";
import type { Style } from "../face";
import { View } from "../view";
import { HostAnimation } from "./animation";

const panel = (style: Style) => draw(<View accessibilityLabel="panel" style={style} />);

test("an animation changes its element without rendering, and continues from there to a new target", async () => {
  const height = new HostAnimation({ startValue: 0, toValue: 100, duration: 200 });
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
  await pause(120);
  const halfway = Number.parseFloat(style.height);
  expect(halfway).toBeGreaterThan(20);
  expect(halfway).toBeLessThan(100);
  expect(style.transform).toBe(`translateY(${style.height}) scale(1)`);
  expect(style.backgroundColor).toMatch(/rgba\(0, 0, 0, 0\.50*\d*\)/);

  height.update({ toValue: 0, duration: 100 }, ended);
  await pause(30);
  await vi.waitFor(() => expect(Number.parseFloat(style.height)).toBeLessThan(halfway));
  await pause(120);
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
  await pause(60);
  panel({ width, height: 6 });
  expect(style.width).toBe("50px");
  width.update({ toValue: 80, duration: 20 });
  await pause(60);
  await vi.waitFor(() => expect(style.width).toBe("80px"));
  panel({ width: 50, height: 6 });
  expect(style.width).toBe("50px");
});
