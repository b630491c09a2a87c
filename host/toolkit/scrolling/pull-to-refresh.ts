import { followFinger } from "../finger";
import { frameScale } from "../measure";
import { cancelTouches } from "../touch";
import { canScroll, distanceFromStart } from "./scroll-edge";

/** the content moves half as far as the finger, as if held by a spring */
const RESISTANCE = 0.5;

export interface PullListener {
  /** called with 0 when the content is back in its place */
  onPull(distance: number): void;
  onRelease(distance: number): void;
}

/**
 * Reports how far the content is pulled beyond its upper end. The browser doesn't scroll beyond it, so the distance is
 * taken from the finger.
 */
export function watchPull(area: HTMLElement, listener: PullListener): () => void {
  let press: { x: number; y: number; scrollers: Element[] } | undefined;
  let start: number | undefined;
  let distance = 0;

  const pull = (next: number) => {
    if (next === distance) return;
    if (!distance) cancelTouches();
    distance = next;
    listener.onPull(distance);
  };
  return followFinger(area, {
    down(x, y, event) {
      const scrollers: Element[] = [];
      for (let element = event.target as Element; area.contains(element); element = element.parentElement!)
        if (canScroll(element, "y")) scrollers.push(element);
      press = { x, y, scrollers };
      start = undefined;
    },
    move(x, y) {
      if (!press) return;
      const [across, down] = [Math.abs(x - press.x), y - press.y];
      if (start === undefined && across > Math.abs(down) && across > 8) press = undefined;
      else if (press.scrollers.some((element) => distanceFromStart(element, "y") > 1)) {
        start = undefined;
        pull(0);
      } else {
        // ignore the first few pixels, which may still be a tap
        start ??= Math.max(y, press.y + 8);
        pull(Math.max(0, ((y - start) / frameScale()) * RESISTANCE));
      }
    },
    up() {
      press = undefined;
      if (!distance) return;
      const released = distance;
      distance = 0;
      listener.onRelease(released);
    },
  });
}

/** A pull at least this long refreshes when released. */
const ENOUGH = 50;

/** The bar with the spinner that appears above the content when it is pulled down. */
export class PullToRefresh {
  private refreshing = false;
  private readonly end: () => void;

  constructor(
    area: HTMLElement,
    private readonly bar: HTMLElement,
    private readonly onRefresh: () => void,
  ) {
    this.end = watchPull(area, {
      onPull: (distance) => {
        if (!this.refreshing) this.draw(distance, false);
      },
      onRelease: (distance) => {
        if (this.refreshing) return;
        if (distance < ENOUGH) return this.draw(0, true);
        this.start();
        this.onRefresh();
      },
    });
  }

  /** Only shows the bar; the caller loads the data. */
  start(): void {
    this.refreshing = true;
    this.draw(ENOUGH, true);
  }

  complete(): void {
    if (!this.refreshing) return;
    this.refreshing = false;
    this.draw(0, true);
  }

  dispose(): void {
    this.end();
  }

  private draw(height: number, animated: boolean): void {
    const { classList, style } = this.bar;
    classList.toggle("host-pull-moves", animated);
    classList.toggle("host-pull-turns", this.refreshing);
    style.height = `${height}px`;
    style.setProperty("--pulled", String(Math.min(1, height / ENOUGH)));
  }
}
