import { emitHostEvent } from "../../modules/events";
import { host } from "../../modules/host";

/** A text input, as the keyboard sees it while it holds the focus. */
export interface KeyboardUser {
  customKeyboard: boolean;
  onWillShow(event: { keyboardHeight: number }): void;
  /** after the client had time to make room for the keyboard */
  onShown(): void;
}

/**
 * Where a real keyboard types there is no soft one. Pages shall behave as on a phone all the same: when the client draws
 * no panel for the input, a strip stands for the keyboard.
 */
export const STRIP_HEIGHT = 40;
const hasSoftKeyboard = matchMedia("(hover: none) and (pointer: coarse)").matches;

/** Long enough for the focus to arrive at the next input and for that input's keyboard to be drawn. */
const SETTLE = 50;
/** A press moves the focus before it becomes a click. The page must not move under the finger meanwhile. */
const SETTLE_PRESSED = 500;
/** What the browser's own bars may cover of the page. */
const BARS = 100;

export interface KeyboardState {
  visible: boolean;
  keyboardHeight: number;
  /** the strip is part of it */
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

  /** The focus is at this input, or its kind of keyboard has changed. */
  use(next: KeyboardUser): void {
    user = next;
    settle();
  },

  /** The input has lost the focus. A later input's claim stays. */
  release(last: KeyboardUser): void {
    if (user === last) user = undefined;
    settle();
  },

  /** Measures the custom keyboard and the panel that are drawn in this element. */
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
    // this platform tells an input the height in pixels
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
  // what has waited for the finger waits no longer
  if (!down && timer !== undefined) settle();
}
