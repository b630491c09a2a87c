/*
 * Turns short style names into ready text styles and keeps them in one shared table. Each name is
 * parsed into a size, a weight and a colour code, and the colour is read from `Colors` at that
 * moment, so a style holds a plain string that doesn't follow later colour changes. After `Colors`
 * changes, `refreshTextStyle` has to run to parse all names again. The types are derived from the
 * same name list, so a name added there becomes a typed key of the table.
 */
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { Colors } from "./colors";
import type { ColorName } from "./palette";

const sizes = [8, 9, 10, 11, 12, 13, 14, 15, 16, 17, 18, 19, 20, 21, 22, 23, 24, 25, 26, 27] as const;

export const FontSizes = Object.fromEntries(sizes.map((px) => [`size${px}`, pxToDp(px)])) as Readonly<
  Record<`size${(typeof sizes)[number]}`, number>
>;

export class FontWeight {
  /** no weight is set */
  static readonly thin = "";
  static readonly light = "300";
  static readonly normal = "normal";
  static readonly medium = "500";
  static readonly bold = "bold";
}
export { FontWeight as FontWeights };

/** for figures shown alone; the host ships these fonts */
export const FontFamilies = {
  DINAlternate: "DIN Alternate",
  DINMittelschriftAlternate: "DINMittelschrift LT Alternate",
  KarlaRegulars: "Karla-Regular",
};

/**
 * The four keys are picked by name because the class has an index signature: a plain
 * `Partial<TextStyle>` would let a misspelt field through.
 */
type TextStyleFields = Partial<Pick<TextStyle, "fontSize" | "fontWeight" | "color" | "lineHeight">>;

export class TextStyle {
  /** allows a text style wherever any style is accepted */
  [other: string]: unknown;

  constructor(
    public fontSize: number,
    public fontWeight: string,
    public color: string,
    public lineHeight?: number,
  ) {}

  /**
   * Fields left out or undefined keep their present value. The line height isn't scaled along: a
   * copy of `t16NM` with `fontSize` 9 still has the line height for size 16.
   */
  copyWith(options: TextStyleFields): TextStyle {
    return new TextStyle(
      options.fontSize ?? this.fontSize,
      options.fontWeight ?? this.fontWeight,
      options.color ?? this.color,
      options.lineHeight ?? this.lineHeight,
    );
  }
}

/** each name is "t", size, letter of the weight, code of the colour */
const names = [
  "t10NS2 t10NT2",
  "t11NG1 t11NT2 t11NT4 t11NT6",
  "t12MT1 t12BB",
  "t12NB t12NB1 t12NM t12NR2 t12NT1 t12NT2 t12NT3 t12NT4 t12NT6 t12NW t12NY2",
  "t13NT1 t13NT9",
  "t14MB t14MM t14MS2 t14MT1 t14MT2 t14MW t14MY2 t14BB t14BM",
  "t14NB t14NB1 t14NM t14NM2 t14NR2 t14NS2 t14NT1 t14NT2 t14Nt2 t14NT3 t14NT4 t14NT6 t14NW t14NY1",
  "t16MB t16MM t16MT t16MT0 t16MT1 t16MT2 t16MT3 t16MW t16BB",
  "t16NB t16NM t16NR2 t16NT1 t16NT2 t16NT3 t16NT4 t16NT6 t16NW t16NY2",
  "t18MB t18MM t18MT1 t18MW t18MY2 t18BB",
  "t18NB t18NT1 t18NT2",
  "t20BW",
  "t22MM t22MT2 t22MW",
  "t22NT1 t22NW",
] as const;
/**
 * Splits a line at its first space and recurses on the rest: "t12MT1 t12BB" becomes "t12MT1" |
 * "t12BB". It needs the literal types from `as const`, and exactly one space between names.
 */
type Words<Line extends string> = Line extends `${infer Word} ${infer Rest}` ? Word | Words<Rest> : Line;
type TextStyleName = Words<(typeof names)[number]> | "subTitleStyle2";

const weights = { N: FontWeight.normal, M: FontWeight.medium, B: FontWeight.bold };

/** colour codes that aren't names of colours themselves */
const colorCodes: Record<string, ColorName> = {
  M: "mainColor",
  M2: "mainColor",
  W: "white",
  B: "black",
  T: "T1",
  T0: "T1",
  G1: "G2",
  Y1: "Y2",
};

/**
 * Design pixels by font size. Each size used in `names` needs an entry here, since `parseStyle`
 * looks it up with no fallback.
 */
const lineHeights: Record<number, number> = { 10: 14, 11: 16, 12: 16, 13: 18, 14: 20, 16: 22, 18: 24, 20: 28, 22: 30 };

/**
 * "t14MS2" gives size 14, weight "500" and code "S2"; that code isn't in `colorCodes`, so it is
 * taken as a colour name itself, and the line height comes from 20. A name that doesn't fit the
 * pattern throws while the module loads.
 */
function parseStyle(name: string): TextStyle {
  const [, size, weight, code] = /^t(\d+)([NMB])(\w+)$/.exec(name)!;
  return new TextStyle(
    FontSizes[`size${size}` as keyof typeof FontSizes],
    weights[weight as keyof typeof weights],
    Colors[colorCodes[code!] ?? (code as ColorName)],
    pxToDp(lineHeights[Number(size)]!),
  );
}

function buildTextStyles(): Record<TextStyleName, TextStyle> {
  const styles = Object.fromEntries(names.flatMap((line) => line.split(" ")).map((name) => [name, parseStyle(name)]));
  return { ...styles, subTitleStyle2: parseStyle("t14MT2") } as Record<TextStyleName, TextStyle>;
}

/** The text styles of the current theme. A theme switch rebuilds them in place, so read them while rendering. */
export const TextStyles = buildTextStyles();

/**
 * Keeps the table object, so importers see the new entries, but puts new `TextStyle` objects into
 * it. A single style that was taken out earlier keeps its old colour.
 */
export function refreshTextStyle(): void {
  Object.assign(TextStyles, buildTextStyles());
}
