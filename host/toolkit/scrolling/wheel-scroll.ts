import { followFinger } from "../finger";
import { dragByMouse } from "./mouse-drag";

const ROW_HEIGHT = 44;
/** so many milliseconds without a scroll event, and the wheel has stopped */
const REST = 120;

export class WheelScroll {
  onSelect: ((event: { index: number }) => void) | undefined;
  private column!: HTMLElement;
  private index = -1;
  private held = false;
  private timer: ReturnType<typeof setTimeout> | undefined;

  attach(column: HTMLElement): () => void {
    this.column = column;
    const letGo = followFinger(column, {
      down: () => {
        this.held = true;
      },
      up: () => {
        this.held = false;
        this.awaitRest();
      },
    });
    const stopDrag = dragByMouse(column, "y");
    column.addEventListener("scroll", this.awaitRest, { passive: true });
    window.addEventListener("pointerdown", this.hurry, true);
    return () => {
      clearTimeout(this.timer);
      letGo();
      stopDrag();
      column.removeEventListener("scroll", this.awaitRest);
      window.removeEventListener("pointerdown", this.hurry, true);
    };
  }

  /** Turns the wheel without a report. */
  show(index: number): void {
    // the client repeats what was reported, while the wheel may be turning again
    if (index === this.index) return;
    this.index = index;
    this.keep();
  }

  keep(): void {
    this.column.scrollTo({ top: this.index * ROW_HEIGHT, behavior: "instant" });
  }

  choose(index: number): void {
    this.column.scrollTo({ top: index * ROW_HEIGHT, behavior: "smooth" });
    this.awaitRest();
  }

  private readonly awaitRest = () => {
    clearTimeout(this.timer);
    this.timer = setTimeout(this.rest, REST);
  };

  private readonly rest = () => {
    this.timer = undefined;
    const index = Math.round(this.column.scrollTop / ROW_HEIGHT);
    if (this.held || index === this.index) return;
    this.index = index;
    this.onSelect?.({ index });
  };

  /** Who confirms while the wheel still turns means the row that is in the middle now. */
  private readonly hurry = (event: PointerEvent) => {
    if (this.timer === undefined || this.column.contains(event.target as Node)) return;
    clearTimeout(this.timer);
    this.rest();
  };
}
