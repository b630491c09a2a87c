import { frameScale } from "../measure";
import { HostAnimation } from "../motion/animation";
import { cancelTouches } from "../touch";
import { canScroll, distanceFromStart } from "./scroll-edge";

type Axis = "x" | "y";

/** the mouse may move this far within a click */
const SLOP = 8;
/** the distance that content slides on after its release, as milliseconds at the speed of the release */
const GLIDE = 150;

const scrollers = new Map<Element, Axis>();

/**
 * Lets the mouse drag the element's content like a finger, since most people who use the phone's frame on a desktop
 * have no touch screen.
 */
export function dragByMouse(element: HTMLElement, axis: Axis): () => void {
  scrollers.set(element, axis);
  return () => scrollers.delete(element);
}

/** the element that slides to a page or row after its release */
let gliding: { element: HTMLElement; glide: HostAnimation } | undefined;

/** Stops the sliding, because a script scrolls the element elsewhere. */
export function stopGlide(element: HTMLElement): void {
  if (gliding?.element !== element) return;
  gliding.glide.destroy();
  gliding = undefined;
  element.style.scrollSnapType = "";
}

addEventListener("pointerdown", (down: PointerEvent) => {
  const target = down.target as Element;
  if (down.pointerType !== "mouse" || down.button || target.closest("input, textarea, [contenteditable]")) return;
  const ending = new AbortController();
  const { signal } = ending;
  let drag: Drag | undefined;

  const move = (event: PointerEvent) => {
    if (!(event.buttons & 1)) return end();
    const [right, below] = [event.clientX - down.clientX, event.clientY - down.clientY];
    if (!drag) {
      if (Math.hypot(right, below) < SLOP) return;
      const axis = Math.abs(right) > Math.abs(below) ? "x" : "y";
      const element = findScroller(target, axis, axis === "x" ? right : below);
      if (!element) return ending.abort();
      cancelTouches();
      drag = new Drag(element, axis, event);
    }
    drag.move(event);
  };
  const end = () => {
    ending.abort();
    drag?.end();
  };
  addEventListener("pointermove", move, { signal });
  addEventListener("pointerup", end, { signal });
  addEventListener("pointercancel", end, { signal });
});

/** The innermost scrollable element that can still scroll in this direction, as with a finger. */
function findScroller(target: Element, axis: Axis, distance: number): HTMLElement | undefined {
  for (let element: Element | null = target; element; element = element.parentElement) {
    // this view handles the movement itself
    if (element.classList.contains("host-moves")) return undefined;
    if (scrollers.get(element) !== axis || !canScroll(element, axis)) continue;
    const before = distanceFromStart(element, axis);
    const room = axis === "x" ? element.scrollWidth - element.clientWidth : element.scrollHeight - element.clientHeight;
    if (distance > 0 ? before > 0 : before < room - 1) return element as HTMLElement;
  }
  return undefined;
}

class Drag {
  private readonly start: number;
  private readonly from: number;
  private readonly scale = frameScale();
  private readonly snaps: boolean;
  private last: { time: number; offset: number };
  private speed = 0;

  constructor(
    private readonly element: HTMLElement,
    private readonly axis: Axis,
    event: PointerEvent,
  ) {
    const caught = gliding?.element === element;
    if (caught) gliding?.glide.destroy();
    this.snaps = caught || getComputedStyle(element).scrollSnapType !== "none";
    this.start = this.position(event);
    this.from = this.offset;
    this.last = { time: event.timeStamp, offset: this.from };
    // without this, each step would jump to the nearest page
    if (this.snaps) element.style.scrollSnapType = "none";
  }

  move(event: PointerEvent): void {
    this.offset = this.from - (this.position(event) - this.start) / this.scale;
    const passed = event.timeStamp - this.last.time;
    if (passed < 8) return;
    this.speed = (this.offset - this.last.offset) / passed;
    this.last = { time: event.timeStamp, offset: this.offset };
  }

  end(): void {
    if (!this.snaps) return;
    const { element, offset } = this;
    const glided = performance.now() - this.last.time > 100 ? 0 : this.speed * GLIDE;
    const size = this.axis === "x" ? element.clientWidth : element.clientHeight;
    // stop where the browser would stop too, at most one page away
    element.style.scrollSnapType = "";
    this.offset = Math.max(this.from - size, Math.min(this.from + size, offset + glided));
    const target = this.offset;
    element.style.scrollSnapType = "none";
    this.offset = offset;

    const glide = new HostAnimation({
      startValue: offset,
      toValue: target,
      duration: 220,
      timingFunction: "ease-out",
    });
    glide.watch(() => {
      this.offset = Number(glide.value);
    });
    gliding = { element, glide };
    glide.start(() => stopGlide(element));
  }

  private position(event: PointerEvent): number {
    return this.axis === "x" ? event.clientX : event.clientY;
  }

  private get offset(): number {
    return this.axis === "x" ? this.element.scrollLeft : this.element.scrollTop;
  }

  private set offset(value: number) {
    this.element.scrollTo({ [this.axis === "x" ? "left" : "top"]: value, behavior: "instant" });
  }
}
