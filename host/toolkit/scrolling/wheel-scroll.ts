import { followFinger } from "../finger";
import { dragByMouse } from "./mouse-drag";

const ROW_HEIGHT = 44;
/** after this many milliseconds without a scroll event, the wheel counts as stopped */
const REST = 120;

export class WheelScroll {
  onSelect: ((event: { index: number }) => void) | undefined;
  private column!: HTMLElement;
  private index = -1;
  private held = false;
  private timer: ReturnType<typeof setTimeout> | undefined;
  /** the row to which a click or the mouse's wheel is turning it */
  private aim: number | undefined;

  attach(column: HTMLElement): () => void {
    this.column = column;
    const letGo = followFinger(column, {
      down: () => {
        this.held = true;
        this.aim = undefined;
      },
      up: () => {
        this.held = false;
        this.awaitRest();
      },
    });
    const stopDrag = dragByMouse(column, "y");
    column.addEventListener("scroll", this.awaitRest, { passive: true });
    column.addEventListener("wheel", this.turn, { passive: false });
    window.addEventListener("pointerdown", this.hurry, true);
    return () => {
      clearTimeout(this.timer);
      letGo();
      stopDrag();
      column.removeEventListener("scroll", this.awaitRest);
      column.removeEventListener("wheel", this.turn);
      window.removeEventListener("pointerdown", this.hurry, true);
    };
  }

  /** Turns the wheel without reporting it. */
  show(index: number): void {
    // the client only repeats what was reported, and the user may already be turning the wheel again
    if (index === this.index) return;
    this.index = index;
    this.keep();
  }

  keep(): void {
    this.column.scrollTo({ top: this.index * ROW_HEIGHT, behavior: "instant" });
  }

  choose(index: number): void {
    this.aim = index;
    this.column.scrollTo({ top: index * ROW_HEIGHT, behavior: "smooth" });
    this.awaitRest();
  }

  /** One notch of a mouse's wheel is one row. The small steps of a touchpad scroll as everywhere. */
  private readonly turn = (event: WheelEvent) => {
    if (event.deltaMode === event.DOM_DELTA_PIXEL && Math.abs(event.deltaY) <= ROW_HEIGHT) {
      this.aim = undefined;
      return;
    }
    event.preventDefault();
    const last = this.column.querySelectorAll(".host-wheel-row").length - 1;
    const from = this.aim ?? Math.round(this.column.scrollTop / ROW_HEIGHT);
    this.choose(Math.min(Math.max(from + Math.sign(event.deltaY), 0), last));
  };

  private readonly awaitRest = () => {
    clearTimeout(this.timer);
    this.timer = setTimeout(this.rest, REST);
  };

  private readonly rest = () => {
    this.timer = undefined;
    const index = this.aim ?? Math.round(this.column.scrollTop / ROW_HEIGHT);
    this.aim = undefined;
    if (this.held || index === this.index) return;
    this.index = index;
    this.onSelect?.({ index });
  };

  /**
   * Reports the row in the middle at once when the user taps elsewhere, such as on "confirm", while the wheel still
   * turns.
   */
  private readonly hurry = (event: PointerEvent) => {
    if (this.timer === undefined || this.column.contains(event.target as Node)) return;
    clearTimeout(this.timer);
    this.rest();
  };
}
