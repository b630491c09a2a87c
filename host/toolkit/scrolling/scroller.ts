import type { HostScrollEvent, ScrollEvents } from "../face";
import { followFinger } from "../finger";
import { HostAnimation } from "../motion/animation";
import { dragByMouse, stopGlide } from "./mouse-drag";
import { showIndicator } from "./scroll-indicator";

/** after this many milliseconds without a scroll event, the content counts as resting */
const REST = 120;

/**
 * Reports the scrolling of an element to the client. The browser doesn't tell who scrolls nor when a fling ends. So
 * scrolling with a finger on the element counts as a drag, scrolling after a script's call as neither, and anything
 * else, such as a mouse wheel, as a fling.
 */
export class Scroller {
  events: ScrollEvents = {};

  private finger = false;
  private dragging = false;
  private flinging = false;
  private byScript = false;
  /** the target of a smooth scroll; a busy page may delay the scroll for longer than `REST` */
  private destination: number | undefined;
  private restTimer: ReturnType<typeof setTimeout> | undefined;
  private reportTimer: ReturnType<typeof setTimeout> | undefined;
  private lastReport = 0;
  private tween: HostAnimation | undefined;
  private readonly endings: (() => void)[];

  constructor(
    readonly element: HTMLElement,
    private readonly axis: "x" | "y",
  ) {
    element.addEventListener("scroll", this.scrolled, { passive: true });
    element.addEventListener("wheel", this.interrupt, { passive: true });
    this.endings = [
      () => element.removeEventListener("scroll", this.scrolled),
      () => element.removeEventListener("wheel", this.interrupt),
      followFinger(element, { down: this.pressed, up: this.released }),
      dragByMouse(element, axis),
    ];
  }

  dispose(): void {
    this.interrupt();
    clearTimeout(this.restTimer);
    clearTimeout(this.reportTimer);
    for (const end of this.endings) end();
  }

  scrollTo(x: number, y: number, animated = false): void {
    this.expectScript();
    if (animated) this.destination = (this.axis === "x" ? x : y) || 0;
    this.element.scrollTo({ left: x || 0, top: y || 0, behavior: animated ? "smooth" : "instant" });
  }

  scrollToWithDuration(x: number, y: number, duration: number): void {
    this.expectScript();
    const { scrollLeft, scrollTop, scrollWidth, scrollHeight, clientWidth, clientHeight } = this.element;
    const [right, down] = [
      Math.min(x || 0, scrollWidth - clientWidth) - scrollLeft,
      Math.min(y || 0, scrollHeight - clientHeight) - scrollTop,
    ];
    const tween = new HostAnimation({ startValue: 0, toValue: 1, duration, timingFunction: "ease-in-out" });
    tween.watch(() => {
      const share = Number(tween.value);
      this.element.scrollTo(scrollLeft + right * share, scrollTop + down * share);
    });
    tween.start();
    this.tween = tween;
  }

  /**
   * Call it before a script scrolls. The scrolling then counts as the script's until the content rests or the user
   * takes over.
   */
  expectScript(): void {
    this.interrupt();
    stopGlide(this.element);
    this.byScript = true;
    this.awaitRest();
  }

  /** Reports the offset, but not more often than the client wants. The last offset is always reported. */
  report(): void {
    if (!this.events.onScroll || this.reportTimer) return;
    const wait = this.lastReport + (this.events.scrollEventThrottle ?? 0) - performance.now();
    if (wait <= 0) this.reportNow();
    else this.reportTimer = setTimeout(this.reportNow, wait);
  }

  private readonly reportNow = () => {
    clearTimeout(this.reportTimer);
    this.reportTimer = undefined;
    this.lastReport = performance.now();
    this.events.onScroll?.(this.event());
  };

  /** The present position, as an event for the client. */
  event(): HostScrollEvent {
    const { scrollLeft, scrollTop, scrollWidth, scrollHeight, clientWidth, clientHeight } = this.element;
    return {
      contentOffset: { x: scrollLeft, y: scrollTop },
      contentSize: { width: scrollWidth, height: scrollHeight },
      layoutMeasurement: { width: clientWidth, height: clientHeight },
    };
  }

  private readonly scrolled = (event: Event) => {
    // ignore text fields inside: unlike those of other children, their scroll events bubble
    if (event.target !== this.element) return;
    if (this.finger) this.drag();
    else if (!this.byScript && !this.flinging) {
      this.flinging = true;
      this.events.onMomentumScrollBegin?.(this.event());
    }
    showIndicator(this.element, this.axis);
    this.report();
    this.awaitRest();
  };

  /** Called when the finger moves the content or pulls at its end. */
  drag(): void {
    if (this.dragging) return;
    this.dragging = true;
    this.events.onScrollBeginDrag?.(this.event());
  }

  private readonly interrupt = () => {
    this.tween?.destroy();
    this.byScript = false;
    this.destination = undefined;
  };

  private readonly pressed = () => {
    this.interrupt();
    this.finger = true;
  };

  private readonly released = () => {
    this.finger = false;
    if (!this.dragging) return;
    this.dragging = false;
    if (this.reportTimer) this.reportNow();
    this.events.onScrollEndDrag?.(this.event());
  };

  private isUnderWay(): boolean {
    if (this.destination === undefined) return false;
    const { scrollLeft, scrollTop, scrollWidth, scrollHeight, clientWidth, clientHeight } = this.element;
    const [offset, end] =
      this.axis === "x" ? [scrollLeft, scrollWidth - clientWidth] : [scrollTop, scrollHeight - clientHeight];
    return Math.abs(Math.max(0, Math.min(this.destination, end)) - offset) > 1;
  }

  private awaitRest(): void {
    clearTimeout(this.restTimer);
    this.restTimer = setTimeout(() => {
      if (this.reportTimer) this.reportNow();
      if (!this.isUnderWay()) {
        this.byScript = false;
        this.destination = undefined;
      }
      if (!this.flinging) return;
      this.flinging = false;
      this.events.onMomentumScrollEnd?.(this.event());
    }, REST);
  }
}
