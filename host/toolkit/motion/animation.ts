import { mixColors, parseColor, type Rgba } from "../color";
import type { HostAnimationOptions } from "../face";
import { timing } from "./timing";

type Value = number | string;

/**
 * A value that changes by itself. It is used in a style in place of a number or colour. The elements that show it are
 * notified of every frame and update themselves.
 */
export class HostAnimation {
  private readonly viewers = new Set<() => void>();
  private shown: Value;
  private frame = 0;
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(private options: HostAnimationOptions) {
    this.shown = options.startValue;
  }

  /** The current value. */
  get value(): Value {
    return this.shown;
  }

  start(onEnd?: () => void): void {
    this.run(this.options.startValue, onEnd);
  }

  update(options: Partial<HostAnimationOptions>, onEnd?: () => void): void {
    this.options = { ...this.options, ...options };
    this.run(options.startValue ?? this.shown, onEnd);
  }

  destroy(): void {
    cancelAnimationFrame(this.frame);
    clearTimeout(this.timer);
  }

  /** Calls `viewer` whenever the value changes, until the returned function is called. */
  watch(viewer: () => void): () => void {
    this.viewers.add(viewer);
    return () => this.viewers.delete(viewer);
  }

  private run(from: Value, onEnd?: () => void): void {
    this.destroy();
    const { toValue, duration, delay = 0, repeatCount = 1, valueType } = this.options;
    const ease = timing(this.options.timingFunction);
    const between = valueType === "color" ? colorsBetween(from, toValue) : numbersBetween(from, toValue);
    const begin = performance.now() + delay;
    const rounds = repeatCount < 0 ? Number.POSITIVE_INFINITY : repeatCount;

    const step = () => {
      const done = Math.max(0, performance.now() - begin) / Math.max(1, duration);
      if (done >= rounds) return;
      this.show(between(ease(done % 1)));
      this.frame = requestAnimationFrame(step);
    };
    this.show(from);
    this.frame = requestAnimationFrame(step);
    if (rounds === Number.POSITIVE_INFINITY) return;
    // a hidden page gets no animation frames, but whoever waits for the end must still be called
    this.timer = setTimeout(
      () => {
        cancelAnimationFrame(this.frame);
        this.show(toValue);
        onEnd?.();
      },
      delay + duration * rounds,
    );
  }

  private show(value: Value): void {
    if (value === this.shown) return;
    this.shown = value;
    for (const viewer of this.viewers) viewer();
  }
}

function colorsBetween(from: Value, to: Value): (share: number) => Value {
  const [start, end]: Rgba[] = [parseColor(from), parseColor(to)];
  return (share) => mixColors(start!, end!, share);
}

/** Interpolates numbers, also in texts with a unit: "0deg" to "90deg", "10%" to "100%". */
function numbersBetween(from: Value, to: Value): (share: number) => Value {
  const [start, end] = [Number.parseFloat(String(from)), Number.parseFloat(String(to))];
  const unit = typeof to === "string" ? to.replace(/^[-\d.]+/, "") : "";
  return (share) => {
    const value = start + (end - start) * share;
    return unit ? value + unit : value;
  };
}
