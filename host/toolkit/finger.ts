export interface FingerListener {
  down?(x: number, y: number, event: Event): void;
  move?(x: number, y: number): void;
  up?(): void;
}

/**
 * Follows a finger, or the mouse with its main button pressed, from a press inside the element to the release anywhere.
 * Uses touch events, because pointer events end when the browser starts to scroll.
 */
export function followFinger(element: HTMLElement, listener: FingerListener): () => void {
  let current: AbortController | undefined;

  const release = () => {
    if (!current) return;
    current.abort();
    current = undefined;
    listener.up?.();
  };
  const press = (x: number, y: number, event: Event) => {
    release();
    current = new AbortController();
    listener.down?.(x, y, event);
    return { passive: true, signal: current.signal };
  };

  const touch = (event: TouchEvent) => {
    if (event.touches.length > 1) return;
    const { clientX, clientY } = event.touches[0]!;
    const options = press(clientX, clientY, event);
    // a list may remove the touched row meanwhile, and then only the row itself still gets the finger's events
    const row = event.target as HTMLElement;
    row.addEventListener(
      "touchmove",
      ({ touches }) => listener.move?.(touches[0]!.clientX, touches[0]!.clientY),
      options,
    );
    row.addEventListener("touchend", release, options);
    row.addEventListener("touchcancel", release, options);
  };
  const mouse = (event: PointerEvent) => {
    if (event.pointerType !== "mouse" || event.button) return;
    const options = press(event.clientX, event.clientY, event);
    window.addEventListener(
      "pointermove",
      (move) => {
        // the button may have been released outside the page
        if (move.buttons & 1) listener.move?.(move.clientX, move.clientY);
        else release();
      },
      options,
    );
    window.addEventListener("pointerup", release, options);
    window.addEventListener("pointercancel", release, options);
  };

  element.addEventListener("touchstart", touch, { passive: true });
  element.addEventListener("pointerdown", mouse);
  return () => {
    current?.abort();
    element.removeEventListener("touchstart", touch);
    element.removeEventListener("pointerdown", mouse);
  };
}
