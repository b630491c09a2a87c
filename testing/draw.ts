import type { ReactNode } from "react";
import { flushSync } from "react-dom";
import { createRoot, type Root } from "react-dom/client";
import { afterEach } from "vitest";
import { drawn } from "./at-rest";

let root: Root | undefined;
let screen: HTMLElement | undefined;

/** Draws an element on a screen of 390 × 844 pixels. Calling it again updates the element. Removed after each test. */
export function draw(element: ReactNode): HTMLElement {
  if (!screen || !root) {
    screen = document.body.appendChild(document.createElement("div"));
    screen.className = "host-view";
    screen.style.cssText = "position:absolute;left:0;top:0;width:390px;height:844px;background:#fff;overflow:hidden";
    root = createRoot(screen);
  }
  const target = root;
  flushSync(() => target.render(element));
  return screen;
}

afterEach(() => {
  const last = root;
  if (last) flushSync(() => last.unmount());
  screen?.remove();
  root = screen = undefined;
});

/** The element that carries the label. */
export function labelled(label: string): HTMLElement {
  const element = screen?.querySelector<HTMLElement>(`[data-label=${CSS.escape(label)}]`);
  if (!element) throw new Error(`nothing on the screen is labelled ${label}`);
  return element;
}

const timer = (time: number) => new Promise((resolve) => setTimeout(resolve, time));

/** Gives the page this much time. A busy page gets as many frames for its work as another draws in that time. */
export async function pause(time: number): Promise<void> {
  const over = timer(time);
  for (let frames = time / 16; frames > 0; frames -= 2) await drawn();
  await over;
}

type Point = [x: number, y: number];

/** Moves a finger, or the mouse with its button held, over the screen in about 150 ms. */
export async function finger(from: Point, to: Point, kind: "touch" | "mouse" = "touch"): Promise<void> {
  const { cdp } = await import("vitest/browser");
  // the test page is in a frame, which the browser can move and reduce in size
  const frame = window.frameElement?.getBoundingClientRect() ?? new DOMRect(0, 0, innerWidth);
  const scale = frame.width / innerWidth;
  const send = (phase: "Start" | "Move" | "End", [x, y]: Point) => {
    const at = { x: frame.x + x * scale, y: frame.y + y * scale };
    const device = cdp() as unknown as { send(method: string, params: object): Promise<unknown> };
    if (kind === "touch")
      return device.send("Input.dispatchTouchEvent", {
        type: `touch${phase}`,
        touchPoints: phase === "End" ? [] : [at],
      });
    const type = { Start: "mousePressed", Move: "mouseMoved", End: "mouseReleased" }[phase];
    return device.send("Input.dispatchMouseEvent", { ...at, type, button: "left", buttons: 1, clickCount: 1 });
  };
  await send("Start", from);
  for (let step = 1; step <= 10; step++) {
    await timer(15);
    await send("Move", [from[0] + ((to[0] - from[0]) * step) / 10, from[1] + ((to[1] - from[1]) * step) / 10]);
  }
  await send("End", to);
}
