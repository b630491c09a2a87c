import { FileType, fileTypeMap } from "./file-types";
import { isValidByPhonePlan } from "./phone-plans";

type MaybeText = string | null | undefined;

const phoneForms = [
  /^1[3-9]\d{9}$/, // mainland mobile
  /^(?:0[1-9]\d{1,2}-?)?[2-8]\d{6,7}$/, // mainland landline
  /^[69]\d{7}$/, // Hong Kong
  /^6[68]\d{5}$/, // Macau
  /^09\d{8}$/, // Taiwan
];

const listSeparators = /[。|？！，、；：,/.:; ]/;
const listNumbering = /[,，、;]?\d+\.\s*/;

const diagnosisNumbering = /[,，、;]*\d+\.\s*/;
const diagnosisStart = /^(?:[,，、;.。\s]|<br\s*\/?>)+/i;
const diagnosisEnd = /(?:[,，、;.。\s]|<br\s*\/?>|【规】)+$/i;

const entities: Record<string, string> = { lt: "<", gt: ">", amp: "&", quot: '"', "#39": "'", nbsp: " " };

export class StringUtils {
  /** Joins lists of names such as diagnoses into one text, which is split at it again. */
  static readonly specialComma = "、";

  static validateMobile(mobile: MaybeText, countryCode?: string): boolean {
    if (!mobile || mobile.length < 2) return false;
    const verdict = countryCode ? isValidByPhonePlan(countryCode, mobile) : undefined;
    if (verdict !== undefined) return verdict;
    // an area code of four digits before eight others is only readable with the dash
    const lengths = mobile.includes("-") ? [7, 8, 9, 10, 11, 12, 13] : [7, 8, 10, 11];
    return lengths.includes(mobile.length) && phoneForms.some((form) => form.test(mobile));
  }

  static startWithIgnoreCase(str: MaybeText, prefix: MaybeText): boolean {
    return !!str && !!prefix && str.toLowerCase().startsWith(prefix.toLowerCase());
  }

  /** The pieces of a list text: at its numbering "1." when it has one, else at `reg` or any separator. */
  static splitStringWithReg(str: string, reg: RegExp | string = listSeparators): string[] {
    if (!listNumbering.test(str)) return str.split(reg);
    return str
      .split(listNumbering)
      .filter(Boolean)
      .map((piece) => piece.split(listSeparators).join("").trim());
  }

  /** The single diagnoses of a diagnosis text, whose names may hold commas themselves. */
  static splitStringWithDiagnosis(str: string): string[] {
    return str
      .split(diagnosisNumbering)
      .map((piece) => piece.replace(diagnosisStart, "").replace(diagnosisEnd, ""))
      .filter(Boolean);
  }

  static stringN2Br(str: MaybeText, overwrite = "<br/>"): string {
    return (str ?? "").split(/\r?\n/).join(overwrite);
  }

  static stringBr2N(str: MaybeText): string {
    return (str ?? "").replace(/<br\s*\/?>/gi, "\n");
  }

  static htmlDecode(str: MaybeText): string {
    // one pass, so that what an encoded "&" brings out isn't decoded again
    return (str ?? "").replace(/&(?:(#39);|(lt|gt|amp|quot|nbsp);?)/g, (_, number, name) => entities[number ?? name]!);
  }

  /** Entities that the text has already stay as they are. */
  static htmlEncode(str: MaybeText): string {
    return (str ?? "")
      .replace(/&(?!(?:amp|lt|gt|quot|#39|nbsp);)/g, "&amp;")
      .replaceAll("<", "&lt;")
      .replaceAll(">", "&gt;")
      .replaceAll('"', "&quot;")
      .replaceAll("'", "&#39;")
      .replace(/ (?![^&]*;)/g, "&nbsp;");
  }

  /** Empty for a file of no known type. */
  static getFileNameType(fileName: MaybeText): FileType | "" {
    const suffix = (fileName ?? "").split(".").at(-1)!.toLowerCase();
    return Object.values(FileType).findLast((type) => fileTypeMap[type].includes(suffix)) ?? "";
  }

  /** The stored value is a JSON list of texts with markup; older records hold a plain text. */
  static getObstetricalHistoryStr<T extends MaybeText>(str: T): T | string {
    const entries = parseJson(str);
    if (!Array.isArray(entries)) return str;
    return entries
      .filter((entry) => typeof entry === "string" && entry !== "")
      .map((entry: string) => entry.replace(/<[^>]*>/g, ""))
      .join("，");
  }

  /** A number or a quoted word is somebody's plain text, not a document. */
  static isJSON(value: unknown): value is string {
    const parsed = parseJson(value);
    return typeof parsed === "object" && parsed !== null;
  }

  /** The list that a JSON text holds; an empty one when it holds none. */
  static jsonList<Item>(stored: string | Item[] | undefined): Item[] {
    const list = typeof stored === "string" ? parseJson(stored) : stored;
    return Array.isArray(list) ? list : [];
  }

  static parseFloat(text: MaybeText): number | undefined;
  static parseFloat<T>(text: MaybeText, fallback: T): number | T;
  static parseFloat(text: MaybeText, fallback?: unknown): unknown {
    const value = Number.parseFloat(text ?? "");
    return Number.isNaN(value) ? fallback : value;
  }

  /** Not a number when the text has none. */
  static parseInt(text: MaybeText): number {
    return Number.parseInt(text ?? "", 10);
  }

  static zeroFill(n: number, width: number): string {
    return String(n).padStart(width, "0");
  }

  static numberWithFillZero(n: number): string {
    return StringUtils.zeroFill(n, 2);
  }

  /** Hides the four digits in the middle: 138****5678. */
  static hidePhone(mobile: MaybeText): string {
    const digits = mobile ?? "";
    const start = Math.max(0, Math.floor((digits.length - 4) / 2));
    return digits.slice(0, start) + "*".repeat(Math.min(4, digits.length)) + digits.slice(start + 4);
  }

  static containsEmoji(text: MaybeText): boolean {
    // drawn as a picture by itself, or because of the mark that follows it
    return /\p{Emoji_Presentation}|\uFE0F/u.test(text ?? "");
  }
}

function parseJson(value: unknown): unknown {
  if (typeof value !== "string") return undefined;
  try {
    return JSON.parse(value);
  } catch {
    return undefined;
  }
}
