/*
 * Finds children by their scroll name, turns their screen edges into content offsets, and hands
 * the resulting target to the `Scroller`, so that the movement counts as a script's.
 */
import { frameScale } from "../measure";
import type { Scroller } from "./scroller";

/** Scrolls just far enough to show the child. The marker views limit how far the content may be scrolled. */
export function scrollChildToVisible(
  scroller: Scroller,
  name: string,
  firstName?: string,
  lastName?: string,
  animated = true,
): void {
  const { element } = scroller;
  const find = (child: string | undefined) =>
    child && element.querySelector(`[data-scroll-name=${CSS.escape(child)}]`)?.getBoundingClientRect();
  const child = find(name);
  if (!child) return;

  const horizontal = element.scrollWidth > element.clientWidth;
  const [start, end, size] = horizontal
    ? (["left", "right", "clientWidth"] as const)
    : (["top", "bottom", "clientHeight"] as const);
  const view = element.getBoundingClientRect();
  const scale = frameScale();
  const offset = horizontal ? element.scrollLeft : element.scrollTop;
  // Screen distances are divided by the frame's scale because scroll offsets are unscaled.
  const inContent = (edge: number) => (edge - view[start]) / scale + offset;

  const [top, bottom] = [inContent(child[start]), inContent(child[end])];
  // With a view of 844 at offset 0, a child from 2000 to 2100 gives 1256. A child taller than the
  // view shows its start.
  let target = Math.min(Math.max(offset, bottom - element[size]), top);
  const [first, last] = [find(firstName), find(lastName)];
  if (last) target = Math.min(target, inContent(last[end]) - element[size]);
  // Applied after the last marker, so the first one wins if both can't be met.
  if (first) target = Math.max(target, inContent(first[start]));
  if (Math.abs(target - offset) < 1) return;
  scroller.scrollTo(horizontal ? target : 0, horizontal ? 0 : target, animated);
}
