/** The measured values with their upper limits. */
export const figures = {
  coldStart: { name: "signed-in home usable, nothing cached", most: 2500, unit: "ms" },
  warmStart: { name: "signed-in home usable, cached", most: 1000, unit: "ms" },
  firstScript: { name: "script of the first screen", most: 250, unit: "KB" },
  areaScript: { name: "script after opening the heaviest area", most: 365, unit: "KB" },
  firstRows: { name: "5,000 rows: first rows", most: 300, unit: "ms" },
  scrolling: { name: "5,000 rows: frame while scrolling, 95 %", most: 34, unit: "ms" },
  formOpen: { name: "form of 200 lines: editable", most: 1000, unit: "ms" },
  typing: { name: "form of 200 lines: key to updated total, 95 %", most: 50, unit: "ms" },
  firstConsultation: { name: "first consultation sheet, nothing cached", most: 1000, unit: "ms" },
  firstBill: { name: "first bill, nothing cached", most: 1000, unit: "ms" },
  firstDispensing: { name: "first dispensing sheet, nothing cached", most: 1000, unit: "ms" },
  checkOpen: { name: "stock check of 2,000 lines: open", most: 1000, unit: "ms" },
  checkGrowth: { name: "its tap to a new count, against 20 lines", most: 1.3, unit: "times" },
  checkKey: { name: "stock check of 20 lines: key, 95 %", most: 50, unit: "ms" },
  stockInGrowth: { name: "stock-in of 200 lines: key, against 20", most: 1.3, unit: "times" },
  stockInKey: { name: "stock-in of 20 lines: key, 95 %", most: 50, unit: "ms" },
  herbsGrowth: { name: "prescription of 80 herbs: key, against 10", most: 1.3, unit: "times" },
  herbsKey: { name: "prescription of 10 herbs: key, 95 %", most: 50, unit: "ms" },
  chatGrowth: { name: "chat of 2,000 messages: own one shown, against 30", most: 1.3, unit: "times" },
  chatKey: { name: "chat of 30 messages: key, 95 %", most: 50, unit: "ms" },
  heapGrowth: { name: "heap growth, consultation sheet opened 20 times", most: 2, unit: "MB" },
  openSubscriptions: { name: "subscriptions left open by that", most: 0, unit: "" },
} as const;

/**
 * Taken from the table above, so a new figure needs its entry there before a measurement can
 * return it.
 */
export type FigureKey = keyof typeof figures;
/**
 * Partial, because each measurement returns just the figures of its own subject.
 */
export type Measured = Partial<Record<FigureKey, number>>;

/** The value that isn't exceeded by this share of all values. */
function quantile(values: readonly number[], share: number): number {
  // Sorts a copy, so the caller's list keeps its order. Without the comparison, numbers would be
  // sorted as texts, with 100 before 20.
  const sorted = [...values].sort((a, b) => a - b);
  // Picks an existing value and never averages. For 30 values and a share of 0.95 the index is
  // floor(28.5) = 28, so one larger value is left out. The upper bound matters for a share of 1.
  // An empty list gives undefined in spite of the declared type, so callers need at least one
  // value.
  return sorted[Math.min(sorted.length - 1, Math.floor(sorted.length * share))]!;
}

/**
 * For an even number of values this is the upper one of the middle two: index 2 of 4.
 */
export const median = (values: readonly number[]): number => quantile(values, 0.5);
/**
 * Leaves single outliers out: of 200 frames it takes index 190, so nine longer ones don't count.
 */
export const mostly = (values: readonly number[]): number => quantile(values, 0.95);
