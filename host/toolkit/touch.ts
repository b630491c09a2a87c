import type { HostTouchEvent, TouchProps } from "./face";
import { windowPoint } from "./measure";

const LONG_PRESS = 500;
/** how far a finger may move and still count as resting */
const SLOP = 10;

const listeners = new Map<Element, TouchProps>();

/** The press in progress; a second finger is ignored. */
let press:
  | { pointer: number; x: number; y: number; targets: Element[]; timer: ReturnType<typeof setTimeout> }
  | undefined;
let clickFollows = true;
/**
 * The input that was pressed. It may move away when it gets the focus, and what is then under the finger wasn't tapped.
 */
let pressedField: Element | null = null;

/** Prevents the click after this press, because it became something else. */
export function consumePress(): void {
  clickFollows = false;
}

/** Cancels the touches in progress, because the finger now scrolls. */
export function cancelTouches(): void {
  consumePress();
  finish("onTouchCancel", { clientX: press?.x ?? 0, clientY: press?.y ?? 0 });
}

export function touchEvent(event: { clientX: number; clientY: number }): HostTouchEvent {
  const { x, y } = windowPoint(event.clientX, event.clientY);
  return { page_x: x, page_y: y, consume: consumePress };
}

/** Touch events are reported to every view from the innermost outwards; taps and long presses only to the innermost. */
export function listenToTouches(element: HTMLElement, props: TouchProps): () => void {
  listeners.set(element, props);
  return () => listeners.delete(element);
}

function down(event: PointerEvent): void {
  if (!event.isPrimary || event.button) return;
  // an earlier press may have ended outside the page, without an event
  finish("onTouchCancel", event);
  clickFollows = true;
  pressedField = event.target instanceof Element ? event.target.closest("input:read-write, textarea:read-write") : null;
  const targets: Element[] = [];
  for (let element = event.target as Element | null; element; element = element.parentElement)
    if (listeners.has(element)) targets.push(element);
  if (!targets.length) return;
  press = {
    pointer: event.pointerId,
    x: event.clientX,
    y: event.clientY,
    targets,
    timer: setTimeout(longPress, LONG_PRESS),
  };
  send("onTouchDown", event);
}

function longPress(): void {
  const target = press?.targets.find((element) => listeners.get(element)?.onLongClick);
  if (!press || !target) return;
  consumePress();
  listeners.get(target)!.onLongClick!(touchEvent({ clientX: press.x, clientY: press.y }));
}

function send(name: keyof TouchProps, point: { clientX: number; clientY: number }): void {
  const event = touchEvent(point);
  for (const element of press?.targets ?? []) listeners.get(element)?.[name]?.(event);
}

function finish(name: "onTouchEnd" | "onTouchCancel", point: { clientX: number; clientY: number }): void {
  if (!press) return;
  clearTimeout(press.timer);
  send(name, point);
  press = undefined;
}

const isPressed = (event: PointerEvent) => event.pointerId === press?.pointer;

addEventListener("pointerdown", down, true);
addEventListener(
  "pointermove",
  (event) => {
    if (!isPressed(event)) return;
    if (Math.hypot(event.clientX - press!.x, event.clientY - press!.y) > SLOP) clearTimeout(press!.timer);
    send("onTouchMove", event);
  },
  true,
);
addEventListener("pointerup", (event) => isPressed(event) && finish("onTouchEnd", event), true);
addEventListener("pointercancel", (event) => isPressed(event) && finish("onTouchCancel", event), true);
addEventListener(
  "click",
  (event) => {
    // a click without a press comes from a script and is let through
    const hasMissed = !!pressedField && event.target !== pressedField;
    if ((clickFollows && !hasMissed) || !event.detail) return;
    event.stopPropagation();
    event.preventDefault();
  },
  true,
);
// on phones the browser would open its own menu over the one that a long press opens
addEventListener("contextmenu", (event) => {
  if (press?.targets.some((element) => listeners.get(element)?.onLongClick)) event.preventDefault();
});
