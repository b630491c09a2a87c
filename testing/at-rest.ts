declare global {
  /** elements that are scrolling, with the time of their last scroll event */
  var scrolling: Map<EventTarget, number> | undefined;
}

// The three functions below are also sent to the browser, so they can't use anything else from this module.

/** Waits until the effects of a tap or an answer are drawn. A busy machine draws frames before it gets to them. */
export const drawn = () =>
  new Promise((done) => requestAnimationFrame(() => requestAnimationFrame(() => requestIdleCallback(done))));

/** Notes what scrolls, for `isAtRest`. */
export function watchScrolling(): void {
  const scrolling = new Map<EventTarget, number>();
  globalThis.scrolling = scrolling;
  addEventListener("scroll", ({ target }) => target && scrolling.set(target, performance.now()), true);
  addEventListener("scrollend", ({ target }) => target && scrolling.delete(target), true);
}

/** Whether no page, panel or list is moving. Loading spinners don't count. */
export function isAtRest(): boolean {
  // an element that is removed while scrolling never reports the end, so it is ignored after a second
  for (const last of globalThis.scrolling?.values() ?? []) if (performance.now() - last < 1000) return false;
  if (document.querySelector(".host-layer-shield")) return false;
  return document
    .getAnimations()
    .every(({ playState, effect }) => playState !== "running" || effect?.getComputedTiming().endTime === Infinity);
}
