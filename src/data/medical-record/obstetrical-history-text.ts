import type { ObstetricalHistory } from "./record-parts";

type Entry = string | ObstetricalHistory;

const comma = "，";

/** The values of the menstruation entry, in the order of the text. */
const menstruationParts = [
  { label: "初潮年龄", key: "menophaniaAge", read: readCount },
  { label: "行经天数", key: "menstruationDays", read: readRange },
  { label: "月经周期", key: "menstrualCycle", read: readRange },
  { label: "末次月经日期", key: "menopauseDate", read: (text: string) => text || undefined },
  { label: "绝经年龄", key: "menopauseAge", read: readCount },
] as const;

/** A positive whole number; 0 means that nothing is known. */
function readCount(text: string): number | undefined {
  return /^[1-9]\d*$/.test(text) ? Number(text) : undefined;
}

function readRange(text: string): number[] | undefined {
  return /^\d+(~\d+)?$/.test(text) ? text.split("~").map(Number) : undefined;
}

function valueText(value: ObstetricalHistory[(typeof menstruationParts)[number]["key"]]): string {
  if (!Array.isArray(value)) return value ? String(value) : "";
  // if only one end is known, or both are equal, show a single number
  const ends = new Set(value.filter((end) => end != null));
  return [...ends].join("~");
}

function piecesOf(entry: Entry): string[] {
  if (typeof entry === "string") return [entry];
  if (entry?.type === "pregnant") {
    const { pregnantCount, birthCount } = entry;
    return [(pregnantCount == null ? "" : `孕${pregnantCount}`) + (birthCount == null ? "" : ` 产${birthCount}`)];
  }
  if (entry?.type !== "menstruation") return [];
  return menstruationParts.flatMap(({ label, key }) => {
    const text = valueText(entry[key]);
    return text ? [`${label}:${text}`] : [];
  });
}

export function obstetricalHistoryText(entries: readonly Entry[] | undefined): string {
  return (entries ?? []).flatMap(piecesOf).filter(Boolean).join(comma);
}

function readFertility(piece: string): ObstetricalHistory | undefined {
  const [, pregnancies, births] = /^\s*(?:孕(\d+))?\s*(?:产(\d+))?\s*$/.exec(piece) ?? [];
  if (!pregnancies && !births) return undefined;
  return {
    type: "pregnant",
    ...(pregnancies && { pregnantCount: Number(pregnancies) }),
    ...(births && { birthCount: Number(births) }),
  };
}

/** Converts a text to entries. Parts that don't match a structured entry are kept as texts. */
export function readObstetricalHistory(text: string | undefined): Entry[] {
  const entries: Entry[] = [];
  /** index of the last part in the menstruation entry that is being read */
  let lastPart = -1;
  for (const piece of (text ?? "").split(comma).filter(Boolean)) {
    const index = menstruationParts.findIndex(({ label }) => piece.startsWith(`${label}:`));
    const part = menstruationParts[index];
    const value = part?.read(piece.slice(part.label.length + 1));
    if (!part || value === undefined) {
      entries.push(readFertility(piece) ?? piece);
      lastPart = -1;
    } else {
      if (lastPart < 0 || index <= lastPart) entries.push({ type: "menstruation" });
      Object.assign(entries.at(-1)!, { [part.key]: value });
      lastPart = index;
    }
  }
  return entries;
}
