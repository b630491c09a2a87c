/** A point that is treated, on a line of a prescription. */
export class AcuPointsItem {
  id?: string;
  name?: string;
  /** 单, 双 or a number of points */
  position?: string;
  /** 1: there is one on each side of the body */
  type?: number;
}

/** How often a treatment is applied: twice for a point that is treated on both sides, at least once in all. */
export function acuPointsCount(points: readonly AcuPointsItem[] = []): number {
  const count = points.reduce((sum, { name, position }) => sum + (name ? (position === "双" ? 2 : 1) : 0), 0);
  return count || 1;
}
