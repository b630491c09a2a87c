/** An acupuncture point on a line of a prescription. */
export class AcuPointsItem {
  id?: string;
  name?: string;
  /** "单" (one side), "双" (both sides) or a number of points */
  position?: string;
  /** 1: exists on both sides of the body */
  type?: number;
}

/** The number of applications: one for each point, two if it is treated on both sides; at least one in total. */
export function acuPointsCount(points: readonly AcuPointsItem[] = []): number {
  const count = points.reduce((sum, { name, position }) => sum + (name ? (position === "双" ? 2 : 1) : 0), 0);
  return count || 1;
}
