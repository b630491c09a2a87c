import { createContext } from "react";

export interface BackListener {
  /** the listener's place on the page, which tells which listener is innermost */
  element: HTMLElement;
  onWillPop(fromEdgeGesture: boolean): void;
  continuousClick: boolean;
  hasUnsavedWork(): boolean;
}

/** What handles the system's back button while one route is on top. */
export class BackRoute {
  readonly listeners = new Set<BackListener>();
  onBack: (() => void) | undefined;

  /** The most deeply nested listener; of equally deep ones the last on the page. */
  innermost(): BackListener | undefined {
    let found: BackListener | undefined;
    for (const listener of this.listeners) if (!found || isFurtherIn(listener.element, found.element)) found = listener;
    return found;
  }
}

function isFurtherIn(element: Element, other: Element): boolean {
  const difference = depth(element) - depth(other);
  if (difference !== 0) return difference > 0;
  return (other.compareDocumentPosition(element) & Node.DOCUMENT_POSITION_FOLLOWING) !== 0;
}

function depth(element: Element): number {
  let count = 0;
  for (let up = element.parentElement; up; up = up.parentElement) count++;
  return count;
}

/** The listeners of all pages, because a covered page may hold unsaved work too. */
export const mountedListeners = new Set<BackListener>();

/** For views outside all navigator items. */
const ground = new BackRoute();
const routes = [ground];

export const BackRouteContext = createContext(ground);

/** Sends back presses to this route until the returned function is called. */
export function leadBackTo(route: BackRoute): () => void {
  listen();
  routes.push(route);
  return () => {
    routes.splice(routes.lastIndexOf(route), 1);
  };
}

const QUICK_PRESS = 300;
let lastPress = Number.NEGATIVE_INFINITY;

function pressBack(): void {
  const now = performance.now();
  const quick = now - lastPress <= QUICK_PRESS;
  // set for ignored presses too, so that a fast series counts once
  lastPress = now;
  const route = routes[routes.length - 1];
  const listener = route?.innermost();
  if (quick && !listener?.continuousClick) return;
  if (listener) listener.onWillPop(false);
  else route?.onBack?.();
}

let listening = false;

function listen(): void {
  if (listening) return;
  listening = true;
  // An extra history entry: the browser's back button leaves only this one, so the page stays.
  const keepSpareEntry = () => history.pushState({ spare: true }, "");
  if (!history.state?.spare) keepSpareEntry();
  window.addEventListener("popstate", () => {
    keepSpareEntry();
    pressBack();
  });
  window.addEventListener("beforeunload", (event) => {
    if ([...mountedListeners].some((listener) => listener.hasUnsavedWork())) event.preventDefault();
  });
  window.addEventListener("keydown", (event) => {
    // while an input method is composing, Escape is meant for it
    if (event.key === "Escape" && !event.repeat && !event.isComposing && !event.defaultPrevented) pressBack();
  });
}
