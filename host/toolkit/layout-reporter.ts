import { flushSync } from "react-dom";
import type { HostLayoutEvent, HostRect } from "./face";
import { frameScale } from "./measure";

type Listener = (event: HostLayoutEvent) => void;

const listeners = new Map<HTMLElement, Listener>();
const reported = new WeakMap<HTMLElement, HostRect>();
let measuring = false;

/**
 * Reports an element's rectangle in its parent after each layout that changed it. A size observer would miss the
 * elements that were only pushed aside, so all of them are measured again in the frame after any change of their route.
 */
export function reportLayout(element: HTMLElement, listener: Listener): () => void {
  if (!listeners.size) watch(true);
  listeners.set(element, listener);
  schedule();
  return () => {
    listeners.delete(element);
    if (!listeners.size) watch(false);
  };
}

const changes = new MutationObserver((records) => {
  if (!measuring && records.some(({ target }) => mayMoveReported(target))) schedule();
});

/** Nothing in a route's layer moves anything outside it, and the home page lies below every list and form. */
function mayMoveReported(changed: Node): boolean {
  const layer = (changed instanceof Element ? changed : changed.parentElement)?.closest(".host-layer");
  if (!layer) return true;
  for (const element of listeners.keys()) if (layer.contains(element)) return true;
  return false;
}

const loaded = ({ target }: Event) => mayMoveReported(target as Node) && schedule();

function watch(on: boolean): void {
  if (!on) changes.disconnect();
  else changes.observe(document.body, { subtree: true, childList: true, attributes: true, characterData: true });
  const listen = on ? "addEventListener" : "removeEventListener";
  window[listen]("resize", schedule);
  // pictures take their place when they have come, and so do fonts
  document[listen]("load", loaded, true);
  document.fonts[listen]("loadingdone", schedule);
}

function schedule(): void {
  if (measuring) return;
  measuring = true;
  requestAnimationFrame(report);
}

function report(): void {
  measuring = false;
  const scale = frameScale();
  const due: [Listener, HostRect][] = [];
  for (const [element, listener] of listeners) {
    const layout = layoutOf(element, scale);
    if (!layout || isSame(layout, reported.get(element))) continue;
    reported.set(element, layout);
    due.push([listener, layout]);
  }
  // what the listeners change is drawn in this same frame
  if (due.length)
    flushSync(() => {
      for (const [listener, layout] of due) {
        try {
          listener({ layout });
        } catch (error) {
          reportError(error);
        }
      }
    });
}

/** Nothing while the element is hidden: it has no layout then. */
function layoutOf(element: HTMLElement, scale: number): HostRect | undefined {
  const parent = (element.offsetParent ?? element.parentElement) as HTMLElement | null;
  if (!parent || !element.getClientRects().length) return undefined;
  const [inner, outer] = [element.getBoundingClientRect(), parent.getBoundingClientRect()];
  return {
    x: exact((inner.left - outer.left) / scale, element.offsetLeft + parent.clientLeft),
    y: exact((inner.top - outer.top) / scale, element.offsetTop + parent.clientTop),
    width: exact(inner.width / scale, element.offsetWidth),
    height: exact(inner.height / scale, element.offsetHeight),
  };
}

/** The drawn value has fractions, yet follows transforms (a sheet sliding in); the laid-out one is whole, yet steady. */
const exact = (drawn: number, laidOut: number) => (Math.abs(drawn - laidOut) <= 1 ? drawn : laidOut);

/** Differences below a tenth are rounding, not layout. */
function isSame(one: HostRect, other: HostRect | undefined): boolean {
  return !!other && (["x", "y", "width", "height"] as const).every((side) => Math.abs(one[side] - other[side]) < 0.1);
}
