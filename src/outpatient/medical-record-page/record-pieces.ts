import { anySeparator } from "@/data/medical-record/diagnosis-names";

/** Between the pieces of a text that is put together from chips. */
export const comma = "，";

const pieceStart = /^(?:[,，、;；.。\s]|<br\s*\/?>)+/i;
const pieceEnd = /(?:[,，、;；.。\s]|<br\s*\/?>)+$/i;

/** The pieces in their order, without empty ones. */
export const splitPieces = (text: string, separator = comma): string[] => text.split(separator).filter(Boolean);

/** Joins the pieces, without repeated ones. A sentence that goes on loses its full stop. */
export function joinPieces(pieces: readonly string[], separator = comma): string {
  const last = pieces.length - 1;
  const open = pieces.map((piece, index) => (index < last ? piece.replace(/。$/, "") : piece));
  return [...new Set(open)].filter(Boolean).join(separator);
}

/** Adds a piece at the end, unless the text has it. */
export const addPiece = (text: string, piece: string, separator = comma): string =>
  joinPieces([...splitPieces(text, separator), piece], separator);

const trimPiece = (piece: string): string => piece.replace(pieceStart, "").replace(pieceEnd, "");

/** Removes what typing leaves behind: empty pieces, and marks and line breaks at the ends of the others. */
export function tidyPieces(text: string, separator: string): string {
  return text.split(separator).map(trimPiece).filter(Boolean).join(separator);
}

/** For pages that keep a text on one line, while other programs may have stored several. */
export const linesAsPieces = (text: string, separator: string): string =>
  tidyPieces(text.replaceAll("\n", separator), separator);

/** Splits at every mark that doctors may put between names. */
export const splitAtAnySeparator = (text: string): string[] => text.split(anySeparator);

/** The text without the pieces that another one has, in whatever order. */
export function withoutPiecesOf(text: string, other: string): string {
  const parts = (one: string) => one.split(/([,，、;；。\n]|<br\s*\/?>)/);
  const foreign = new Set(parts(other).map((piece) => piece.trim()));
  const kept = parts(text).filter((_, index, all) => !foreign.has(all[index - (index % 2)]!.trim()));
  return trimPiece(kept.join(""));
}

/** The pieces without the word that is being typed. */
export function piecesBeforeWord(text: string, separator: string): string[] {
  const pieces = splitPieces(tidyPieces(text, separator), separator);
  const last = pieces.pop() ?? "";
  const word = trimPiece(splitAtAnySeparator(text).at(-1) ?? "");
  const rest = last.endsWith(word) ? last.slice(0, last.length - word.length) : last;
  return [...pieces, trimPiece(rest)].filter(Boolean);
}

/** Puts a name in the place of the word that was typed to find it. A name that the text has already changes nothing. */
export function replaceTypedWord(text: string, name: string, separator: string): string {
  if (splitPieces(tidyPieces(text, separator), separator).includes(name)) return text;
  return joinPieces([...piecesBeforeWord(text, separator), name], separator);
}
