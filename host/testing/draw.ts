import type { ReactNode } from "react";
import { flushSync } from "react-dom";
import { createRoot, type Root } from "react-dom/client";
import { afterEach } from "vitest";

let root: Root | undefined;
let screen: HTMLElement | undefined;

/** Draws the element on a screen of 390 × 844; a second call renders it again. The screen goes when the test ends. */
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

export const pause = (time: number) => new Promise((resolve) => setTimeout(resolve, time));
