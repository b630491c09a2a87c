import { type HostNode, type HostRect, type HostTouchEvent, host, View } from "@host";
import { createRef, type ReactNode } from "react";
import { NEVER, Subject, switchMap, timer } from "rxjs";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { BaseComponent } from "../../base-component";
import type { Point } from "./tooth-chart";

export interface ToothTouchViewProps {
  /** the middle of each tooth that can be chosen */
  teethCenterPointSet: ReadonlyMap<number, Point>;
  /** Called at each touch, because the next touch may come before the result of the last one is drawn. */
  getSelected(): ReadonlySet<number>;
  onChange(selected: ReadonlySet<number>): void;
  /** gets the teeth that the touches have chosen or cleared */
  onEndChange(changed: number[]): void;
}

/** A touch counts for a tooth if it is at most this far from its middle, horizontally and vertically. */
const reach = Sizes.dp20;
/** a finger may move this far within a tap */
const slop = Sizes.dp10;
/** Taps that follow each other within this many milliseconds are reported as one change. */
const pauseAfterChange = 100;

/**
 * Lies over the chart and handles touches. A drag chooses the teeth that it crosses; a tap chooses or clears a tooth.
 */
export class ToothTouchView extends BaseComponent<ToothTouchViewProps> {
  private readonly layer = createRef<HostNode>();
  /** whether a finger is on the chart */
  private readonly touching = new Subject<boolean>();
  /** the selection before the touches that haven't been reported to `onEndChange` yet */
  private currentSelectedTeeth: ReadonlySet<number> | undefined;
  private place: Promise<HostRect> | undefined;
  private _lastPoint: Point | undefined;
  /** set while the touch may still be a tap: where it began, and which tooth it would clear */
  private tap: { from: Point; clears: number | undefined } | undefined;

  override componentDidMount(): void {
    super.componentDidMount();
    this.touching
      .pipe(switchMap((touching) => (touching ? NEVER : timer(pauseAfterChange))))
      .subscribe(() => this.reportEnd())
      .addToDisposableBag(this);
  }

  private reportEnd(): void {
    const now = this.props.getSelected();
    const before = this.currentSelectedTeeth ?? now;
    this.currentSelectedTeeth = undefined;
    this.props.onEndChange([
      ...[...now].filter((tooth) => !before.has(tooth)),
      ...[...before].filter((tooth) => !now.has(tooth)),
    ]);
  }

  private toothAt({ x, y }: Point): number | undefined {
    let nearest: number | undefined;
    let least = Number.POSITIVE_INFINITY;
    for (const [tooth, centre] of this.props.teethCenterPointSet) {
      const [right, below] = [x - centre.x, y - centre.y];
      const hit = right >= -reach && right < reach && below >= -reach && below < reach;
      const distance = Math.hypot(right, below);
      if (!hit || distance >= least) continue;
      nearest = tooth;
      least = distance;
    }
    return nearest;
  }

  /** Chooses all teeth between the last point and this one, because a fast finger is reported only at a few points. */
  private calculateSelected(point: Point): void {
    const from = this._lastPoint ?? point;
    this._lastPoint = point;
    const steps = Math.max(1, Math.ceil(Math.hypot(point.x - from.x, point.y - from.y) / slop));
    const selected = new Set(this.props.getSelected());
    const { size } = selected;
    for (let step = 1; step <= steps; step++) {
      const share = step / steps;
      const tooth = this.toothAt({ x: from.x + (point.x - from.x) * share, y: from.y + (point.y - from.y) * share });
      if (tooth) selected.add(tooth);
    }
    if (selected.size > size) this.props.onChange(selected);
  }

  private async pointOf({ page_x, page_y }: HostTouchEvent): Promise<Point> {
    const { x, y } = await this.place!;
    return { x: page_x - x, y: page_y - y };
  }

  private readonly begin = async (event: HostTouchEvent): Promise<void> => {
    this.place = host.measureInWindow(this.layer.current);
    this.touching.next(true);
    const point = await this.pointOf(event);
    const selected = this.props.getSelected();
    const tooth = this.toothAt(point);
    this.currentSelectedTeeth ??= selected;
    this.tap = { from: point, clears: tooth && selected.has(tooth) ? tooth : undefined };
    this._lastPoint = undefined;
    this.calculateSelected(point);
  };

  private readonly move = async (event: HostTouchEvent): Promise<void> => {
    const point = await this.pointOf(event);
    if (this.tap && Math.hypot(point.x - this.tap.from.x, point.y - this.tap.from.y) < slop) return;
    this.tap = undefined;
    this.calculateSelected(point);
  };

  private readonly end = async (event: HostTouchEvent): Promise<void> => {
    await this.move(event);
    const clears = this.tap?.clears;
    if (clears) this.props.onChange(new Set([...this.props.getSelected()].filter((tooth) => tooth !== clears)));
    this.touching.next(false);
  };

  private readonly cancel = (): void => this.touching.next(false);

  override render(): ReactNode {
    return (
      <View
        ref={this.layer}
        style={KIVStyles.absoluteFill}
        onTouchDown={this.begin}
        onTouchMove={this.move}
        onTouchEnd={this.end}
        onTouchCancel={this.cancel}
      />
    );
  }
}
