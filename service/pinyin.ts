import { pinyin } from "pinyin-pro";

/** Pinyin and initials of a name, in lower case, without tones: 曾静 is "zengjing" and "zj". */
function pinyinOf(name: string, kind: "person" | "other" = "other"): { full: string; initials: string } {
  const syllables = pinyin(name, {
    type: "array",
    toneType: "none",
    v: true,
    // some characters are pronounced differently in surnames
    surname: kind === "person" ? "head" : "off",
  }).map((syllable) => syllable.toLowerCase().trim());
  return { full: syllables.join(""), initials: syllables.map((syllable) => syllable.charAt(0)).join("") };
}

/** Adds the pinyin members by which the client searches records. */
export function withPinyin<T extends { name: string }>(record: T, kind?: "person") {
  const { full, initials } = pinyinOf(record.name, kind);
  return { ...record, namePy: full, namePyFirst: initials };
}

export interface Searchable {
  name?: string;
  namePy?: string;
  namePyFirst?: string;
}

/**
 * Whether a record's name, pinyin or initials, or one of the other texts, contain the keyword. Ignores upper and lower
 * case.
 */
export function matches(keyword: string | undefined, record: Searchable, ...texts: (string | undefined)[]): boolean {
  const wanted = keyword?.trim().toLowerCase();
  if (!wanted) return true;
  return [record.name, record.namePy, record.namePyFirst, ...texts].some((text) =>
    text?.toLowerCase().includes(wanted),
  );
}
