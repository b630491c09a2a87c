/** What is measured, and the most that it may be. */
export const figures = {
  coldStart: { name: "signed-in home usable, nothing cached", most: 2500, unit: "ms" },
  warmStart: { name: "signed-in home usable, cached", most: 1000, unit: "ms" },
  firstScript: { name: "script of the first screen", most: 250, unit: "KB" },
  areaScript: { name: "script after opening the heaviest area", most: 365, unit: "KB" },
  firstRows: { name: "5,000 rows: first rows", most: 300, unit: "ms" },
  scrolling: { name: "5,000 rows: frame while scrolling, 95 %", most: 34, unit: "ms" },
  formOpen: { name: "form of 200 lines: editable", most: 1000, unit: "ms" },
  typing: { name: "form of 200 lines: key to updated total, 95 %", most: 50, unit: "ms" },
  heapGrowth: { name: "heap growth, consultation sheet opened 20 times", most: 2, unit: "MB" },
  openSubscriptions: { name: "subscriptions left open by that", most: 0, unit: "" },
} as const;

export type FigureKey = keyof typeof figures;
export type Measured = Partial<Record<FigureKey, number>>;

/** The value that the share of all values doesn't exceed. */
export function quantile(values: readonly number[], share: number): number {
  const sorted = [...values].sort((a, b) => a - b);
  return sorted[Math.min(sorted.length - 1, Math.floor(sorted.length * share))]!;
}
