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
  /** Separates names such as diagnoses in one text, which can be split at it again. */
  static readonly specialComma = "、";

  static validateMobile(mobile: MaybeText, countryCode?: string): boolean {
    if (!mobile || mobile.length < 2) return false;
    const verdict = countryCode ? isValidByPhonePlan(countryCode, mobile) : undefined;
    if (verdict !== undefined) return verdict;
    // with a dash the area code can have four digits before eight others; without one that can't be told apart
    const lengths = mobile.includes("-") ? [7, 8, 9, 10, 11, 12, 13] : [7, 8, 10, 11];
    return lengths.includes(mobile.length) && phoneForms.some((form) => form.test(mobile));
  }

  static startWithIgnoreCase(str: MaybeText, prefix: MaybeText): boolean {
    return !!str && !!prefix && str.toLowerCase().startsWith(prefix.toLowerCase());
  }

  /** Splits a list text at its numbering ("1.") if it has one, else at `reg`, by default any separator. */
  static splitStringWithReg(str: string, reg: RegExp | string = listSeparators): string[] {
    if (!listNumbering.test(str)) return str.split(reg);
    return str
      .split(listNumbering)
      .filter(Boolean)
      .map((piece) => piece.split(listSeparators).join("").trim());
  }

  /** The single diagnoses of a diagnosis text. Their names may contain commas. */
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
    // all in one pass, so that the "&" of a decoded entity isn't decoded again
    return (str ?? "").replace(/&(?:(#39);|(lt|gt|amp|quot|nbsp);?)/g, (_, number, name) => entities[number ?? name]!);
  }

  /** A stored text without its marks for line breaks and special characters. */
  static readable(str: MaybeText): string {
    return StringUtils.stringBr2N(StringUtils.htmlDecode(str));
  }

  /** Entities that the text already contains are kept. */
  static htmlEncode(str: MaybeText): string {
    return (str ?? "")
      .replace(/&(?!(?:amp|lt|gt|quot|#39|nbsp);)/g, "&amp;")
      .replaceAll("<", "&lt;")
      .replaceAll(">", "&gt;")
      .replaceAll('"', "&quot;")
      .replaceAll("'", "&#39;")
      .replace(/ (?![^&]*;)/g, "&nbsp;");
  }

  /** Empty if the type is unknown. */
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

  /** True only for objects and lists: a number or a quoted word may be somebody's plain text. */
  static isJSON(value: unknown): value is string {
    const parsed = parseJson(value);
    return typeof parsed === "object" && parsed !== null;
  }

  /** The list in a JSON text; empty if there is none. */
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

  /** NaN if the text doesn't begin with a number. */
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
    // some characters are always drawn as a picture, others only when this mark follows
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
