import type { ObstetricalHistory } from "@/data/medical-record/record-parts";

export type ObstetricalEntry = string | ObstetricalHistory;
type EntryType = NonNullable<ObstetricalHistory["type"]>;

const isOf =
  (type: EntryType) =>
  (entry: ObstetricalEntry): entry is ObstetricalHistory =>
    typeof entry === "object" && entry?.type === type;

/** Merges all entries of a type into one. */
export function entryOf(entries: readonly ObstetricalEntry[], type: EntryType): ObstetricalHistory {
  return Object.assign({}, ...entries.filter(isOf(type)), { type });
}

/** Changes values of a type, and merges its entries into one. */
export function changeEntry(
  entries: readonly ObstetricalEntry[],
  type: EntryType,
  change: Partial<ObstetricalHistory>,
): ObstetricalEntry[] {
  const position = entries.findIndex(isOf(type));
  const others = entries.filter((entry) => !isOf(type)(entry));
  return others.toSpliced(position < 0 ? others.length : position, 0, { ...entryOf(entries, type), ...change });
}

/** "孕2" counts pregnancies, "产1" births. */
export function fertilityOf(chip: string): Partial<ObstetricalHistory> {
  const count = Number(/\d+/.exec(chip)?.[0] ?? 0);
  return chip.includes("产") ? { birthCount: count } : { pregnantCount: count };
}
