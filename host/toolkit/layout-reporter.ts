import { flushSync } from "react-dom";
import type { HostLayoutEvent, HostRect } from "./face";
import { frameScale } from "./measure";

type Listener = (event: HostLayoutEvent) => void;

const listeners = new Map<HTMLElement, Listener>();
const reported = new WeakMap<HTMLElement, HostRect>();
let measuring = false;

/**
 * Reports an element's rectangle in its parent after each layout that has changed it. A size observer would miss
 * elements that only move. So after any change in their route, all elements are measured in the next frame.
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

/**
 * Whether a changed node can move one of the reported elements. A change inside a route's layer can't move anything
 * outside it, which matters because the home page lies below every list and form.
 */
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
  // pictures and fonts change the layout when they have loaded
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
  // render the listeners' changes at once, in this same frame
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

/** Undefined while the element is hidden, since it has no layout then. */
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

/**
 * Combines two values: the drawn one has fractions but includes transforms (a sheet sliding in), the laid-out one is
 * rounded but ignores them.
 */
const exact = (drawn: number, laidOut: number) => (Math.abs(drawn - laidOut) <= 1 ? drawn : laidOut);

/** Ignores differences below 0.1, which come from rounding. */
function isSame(one: HostRect, other: HostRect | undefined): boolean {
  return !!other && (["x", "y", "width", "height"] as const).every((side) => Math.abs(one[side] - other[side]) < 0.1);
}
