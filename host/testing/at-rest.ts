declare global {
  /** what scrolls at present, with the time of its last step */
  var scrolling: Map<EventTarget, number> | undefined;
}

// All three use nothing from outside, since they are also sent to pages.

/** What a tap or a reply has changed is drawn then. */
export const drawn = () => new Promise((done) => requestAnimationFrame(() => requestAnimationFrame(done)));

/** Notes what scrolls, for `isAtRest`. */
export function watchScrolling(): void {
  const scrolling = new Map<EventTarget, number>();
  globalThis.scrolling = scrolling;
  addEventListener("scroll", ({ target }) => target && scrolling.set(target, performance.now()), true);
  addEventListener("scrollend", ({ target }) => target && scrolling.delete(target), true);
}

/** Whether no page, panel or list is on its way any more; a turning spinner doesn't count. */
export function isAtRest(): boolean {
  // an element that goes while it scrolls never tells of the end
  for (const last of globalThis.scrolling?.values() ?? []) if (performance.now() - last < 1000) return false;
  if (document.querySelector(".host-layer-shield")) return false;
  return document
    .getAnimations()
    .every(({ playState, effect }) => playState !== "running" || effect?.getComputedTiming().endTime === Infinity);
}
