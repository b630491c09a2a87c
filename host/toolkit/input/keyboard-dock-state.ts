import { emitHostEvent } from "../../modules/events";
import { host } from "../../modules/host";

/** A text input as the keyboard sees it while the input has the focus. */
export interface KeyboardUser {
  customKeyboard: boolean;
  onWillShow(event: { keyboardHeight: number }): void;
  /** called when the client has had time to make room for the keyboard */
  onShown(): void;
}

/**
 * With a real keyboard no soft keyboard opens. To make pages behave as on a phone, a strip of this height takes its
 * place if the client draws no panel for the input.
 */
export const STRIP_HEIGHT = 40;
const hasSoftKeyboard = matchMedia("(hover: none) and (pointer: coarse)").matches;

/** Milliseconds for the focus to reach the next input and for that one's keyboard to be drawn. */
const SETTLE = 50;
/**
 * The same while a finger or mouse button is down: the press moves the focus before it becomes a click, and until then
 * the page must not move.
 */
const SETTLE_PRESSED = 500;
/** The height that the browser's own bars may take from the page; a larger loss means a keyboard. */
const BARS = 100;

export interface KeyboardState {
  visible: boolean;
  keyboardHeight: number;
  /** whether the strip is part of it */
  strip: boolean;
  /** how much of it the system's own keyboard covers */
  covered: number;
}

const HIDDEN: KeyboardState = { visible: false, keyboardHeight: 0, strip: false, covered: 0 };

let user: KeyboardUser | undefined;
let announcedTo: KeyboardUser | undefined;
let dock: HTMLElement | undefined;
let state = HIDDEN;
let timer: number | undefined;
let pressed = false;
const observers = new Set<() => void>();

export const keyboard = {
  get state(): KeyboardState {
    return state;
  },

  subscribe(observer: () => void): () => void {
    observers.add(observer);
    return () => observers.delete(observer);
  },

  /** Called when this input has got the focus, or now needs another kind of keyboard. */
  use(next: KeyboardUser): void {
    user = next;
    settle();
  },

  /** Called when the input has lost the focus. Does nothing if another input has it already. */
  release(last: KeyboardUser): void {
    if (user === last) user = undefined;
    settle();
  },

  /** Watches the size of the element in which the client draws its custom keyboard and panel. */
  watchDock(element: HTMLElement): () => void {
    dock = element;
    const observer = new ResizeObserver(settle);
    observer.observe(element);
    return () => {
      observer.disconnect();
      if (dock === element) dock = undefined;
      settle();
    };
  },
};

function settle(): void {
  clearTimeout(timer);
  timer = window.setTimeout(publish, pressed ? SETTLE_PRESSED : SETTLE);
}

function publish(): void {
  timer = undefined;
  const next = measure();
  const changed = next.visible !== state.visible || next.keyboardHeight !== state.keyboardHeight;
  const { visible, keyboardHeight } = next;
  state = next;
  for (const observer of [...observers]) observer();
  if (visible && user && (changed || user !== announcedTo)) {
    // Android reports the height in pixels
    const scale = host.platform === "android" ? host.screen.scale : 1;
    user.onWillShow({ keyboardHeight: keyboardHeight * scale });
  }
  announcedTo = user;
  if (!changed) return;
  emitHostEvent("keyboardVisibleChanged", { visible, keyboardHeight });
  if (visible) requestAnimationFrame(() => requestAnimationFrame(() => user?.onShown()));
}

function measure(): KeyboardState {
  if (!user) return HIDDEN;
  const drawn = dock?.offsetHeight ?? 0;
  const strip = !hasSoftKeyboard && !user.customKeyboard && drawn === 0;
  const covered = coveredHeight();
  const keyboardHeight = drawn + covered + (strip ? STRIP_HEIGHT : 0);
  return { visible: keyboardHeight > 0, keyboardHeight, strip, covered };
}

function coveredHeight(): number {
  const view = window.visualViewport;
  if (!view || !hasSoftKeyboard) return 0;
  const height = Math.round(window.innerHeight - view.height * view.scale);
  return height > BARS ? height : 0;
}

window.visualViewport?.addEventListener("resize", settle);
window.addEventListener("pointerdown", () => press(true), true);
window.addEventListener("pointerup", () => press(false), true);
window.addEventListener("pointercancel", () => press(false), true);

function press(down: boolean): void {
  pressed = down;
  // the finger has left: apply what has waited for that
  if (!down && timer !== undefined) settle();
}
