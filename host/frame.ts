import { options } from "./modules/options";
import type { HostRect } from "./toolkit/face";

const FRAME_HEIGHTS: Record<number, number> = { 360: 780, 390: 844, 800: 1200 };
/** The desk above and below the frame. */
const DESK = 48;

/** The element that plays the phone's window: a frame on a desktop, the whole page on a phone and in tests. */
export const frameElement = (): HTMLElement => document.getElementById("frame") ?? document.documentElement;

/** Whether the page shows a frame: the same question as in `page.css`. */
const isFramed = () =>
  !!document.getElementById("frame") && matchMedia("(min-width: 600px) and (hover: hover)").matches;

let size: Pick<HostRect, "width" | "height"> | undefined;

/**
 * The size of the phone's window. Computed, not measured, because the client may ask before the page has a layout. Kept
 * until it changes, because reading the browser's size makes it lay out the page, and the client asks with every key.
 */
export function windowSize(): Pick<HostRect, "width" | "height"> {
  if (size) return size;
  window.addEventListener("resize", () => (size = undefined), { capture: true, once: true });
  const { frameWidth } = options;
  size = isFramed()
    ? { width: frameWidth, height: Math.min(FRAME_HEIGHTS[frameWidth]!, window.innerHeight - DESK) }
    : { width: window.innerWidth, height: window.innerHeight };
  return size;
}

/** Gives the frame its size, now and whenever the browser's window changes. */
export function layOutFrame(): void {
  // on the root, since the developer panel is as high as the frame
  const { style } = document.documentElement;
  const layOut = () => {
    const { width, height } = windowSize();
    style.setProperty("--frame-width", `${width}px`);
    style.setProperty("--frame-height", `${height}px`);
  };
  layOut();
  window.addEventListener("resize", layOut);
}

/** The position of the phone's window in the page. */
export function frameRect(): HostRect {
  const frame = document.getElementById("frame");
  if (!frame) return { x: 0, y: 0, width: window.innerWidth, height: window.innerHeight };
  const { left, top } = frame.getBoundingClientRect();
  return { x: left + frame.clientLeft, y: top + frame.clientTop, width: frame.clientWidth, height: frame.clientHeight };
}
