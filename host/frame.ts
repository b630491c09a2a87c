import type { HostRect } from "./toolkit/face";

/** The element that plays the phone's window: a frame on a desktop, the whole page on a phone and in tests. */
export const frameElement = (): HTMLElement => document.getElementById("frame") ?? document.documentElement;

/** The position of the phone's window in the page. */
export function frameRect(): HostRect {
  const frame = document.getElementById("frame");
  if (!frame) return { x: 0, y: 0, width: window.innerWidth, height: window.innerHeight };
  const { left, top } = frame.getBoundingClientRect();
  return { x: left + frame.clientLeft, y: top + frame.clientTop, width: frame.clientWidth, height: frame.clientHeight };
}
