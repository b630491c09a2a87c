import { frameScale } from "../measure";
import { consumePress } from "../touch";

interface Point {
  x: number;
  y: number;
}

/** a finger may move this far within a tap */
const SLOP = 8;

const between = (one: Point, other: Point): Point => ({ x: (one.x + other.x) / 2, y: (one.y + other.y) / 2 });
const distance = (one: Point, other: Point) => Math.hypot(one.x - other.x, one.y - other.y) || 1;
const within = (value: number, limit: number) => Math.max(-limit, Math.min(limit, value));

/**
 * Lets two fingers or the mouse wheel enlarge a picture. One finger then moves it; while it isn't enlarged, the finger
 * turns the pager's pages.
 */
export class PinchGesture {
  maxScale = 10;
  private scale = 1;
  private offset: Point = { x: 0, y: 0 };
  private readonly fingers = new Map<number, Point>();
  private moving = false;

  /** `content` fills `area` and contains the picture. */
  constructor(
    private readonly area: HTMLElement,
    private readonly content: HTMLElement,
  ) {
    this.reset();
  }

  listen(): () => void {
    const { area } = this;
    const listening = new AbortController();
    const { signal } = listening;
    area.addEventListener("pointerdown", this.down, { signal });
    area.addEventListener("pointermove", this.move, { signal });
    area.addEventListener("pointerup", this.up, { signal });
    area.addEventListener("pointercancel", this.up, { signal });
    area.addEventListener("wheel", this.turn, { signal, passive: false });
    // otherwise the browser would take a second finger for a swipe to the next page
    const keepPinch = (event: TouchEvent) => event.touches.length > 1 && event.preventDefault();
    area.addEventListener("touchstart", keepPinch, { signal, passive: false });
    return () => listening.abort();
  }

  reset(): void {
    this.scale = 1;
    this.offset = { x: 0, y: 0 };
    this.show();
  }

  private readonly down = (event: PointerEvent) => {
    if (event.button) return;
    this.fingers.set(event.pointerId, this.point(event));
    if (this.scale === 1 && this.fingers.size < 2) return;
    // from here on the finger moves the picture and not the pager
    event.stopPropagation();
    this.area.setPointerCapture(event.pointerId);
  };

  private readonly move = (event: PointerEvent) => {
    const last = this.fingers.get(event.pointerId);
    if (!last) return;
    const now = this.point(event);
    const other = [...this.fingers].find(([id]) => id !== event.pointerId)?.[1];
    if (other || this.scale > 1) {
      if (!other && !this.moving && distance(last, now) < SLOP) return;
      this.moving = true;
      consumePress();
      const [from, to] = other ? [between(last, other), between(now, other)] : [last, now];
      this.zoom(from, to, other ? distance(now, other) / distance(last, other) : 1);
    }
    this.fingers.set(event.pointerId, now);
  };

  private readonly up = (event: PointerEvent) => {
    this.fingers.delete(event.pointerId);
    if (!this.fingers.size) this.moving = false;
  };

  private readonly turn = (event: WheelEvent) => {
    if (Math.abs(event.deltaX) > Math.abs(event.deltaY)) return;
    event.preventDefault();
    const point = this.point(event);
    this.zoom(point, point, Math.exp(-event.deltaY / 400));
  };

  /** Changes the scale so that the point under `from` is then under `to`. */
  private zoom(from: Point, to: Point, factor: number): void {
    const scale = Math.max(1, Math.min(this.maxScale, this.scale * factor));
    const growth = scale / this.scale;
    const { width, height } = this.pictureSize();
    const { clientWidth, clientHeight } = this.area;
    this.scale = scale;
    this.offset = {
      x: within(to.x - (from.x - this.offset.x) * growth, Math.max(0, (width * scale - clientWidth) / 2)),
      y: within(to.y - (from.y - this.offset.y) * growth, Math.max(0, (height * scale - clientHeight) / 2)),
    };
    this.show();
  }

  private show(): void {
    const { x, y } = this.offset;
    this.content.style.transform = this.scale === 1 ? "" : `translate(${x}px, ${y}px) scale(${this.scale})`;
    this.area.style.touchAction = this.scale === 1 ? "pan-x" : "none";
  }

  /** The size of the unscaled picture within the area. */
  private pictureSize(): { width: number; height: number } {
    const { clientWidth, clientHeight } = this.area;
    const { naturalWidth = 1, naturalHeight = 1 } = this.content.querySelector("img") ?? {};
    const fit = Math.min(clientWidth / naturalWidth, clientHeight / naturalHeight);
    return { width: naturalWidth * fit, height: naturalHeight * fit };
  }

  /** The pointer's position, measured from the middle of the area. */
  private point({ clientX, clientY }: MouseEvent): Point {
    const { left, top, width, height } = this.area.getBoundingClientRect();
    const scale = frameScale();
    return { x: (clientX - left - width / 2) / scale, y: (clientY - top - height / 2) / scale };
  }
}
