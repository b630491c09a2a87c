import { pxToDp } from "@/base-ui/utils/ui-utils";

const largestSize = 213;

type UpTo<N extends number, Below extends number[] = []> = Below["length"] extends N
  ? N | Below[number]
  : UpTo<N, [...Below, Below["length"]]>;

type DesignSizes = Readonly<Record<`dp${UpTo<typeof largestSize>}`, number>>;

const designSizes = Object.fromEntries(
  Array.from({ length: largestSize + 1 }, (_, px) => [`dp${px}`, pxToDp(px)]),
) as DesignSizes;

type Sides<Prefix extends string, Suffix extends string = ""> = {
  [side in `${Prefix}${"Left" | "Top" | "Right" | "Bottom"}${Suffix}`]?: number | undefined;
};

/** Two values stand for left/right and top/bottom; more are in the order left, top, right, bottom. */
function sides<Prefix extends string, Suffix extends string = "">(
  prefix: Prefix,
  values: number[],
  suffix = "" as Suffix,
): Sides<Prefix, Suffix> {
  const [left, top, right, bottom] = values.length === 2 ? [...values, ...values] : values;
  return {
    [`${prefix}Left${suffix}`]: left,
    [`${prefix}Top${suffix}`]: top,
    [`${prefix}Right${suffix}`]: right,
    [`${prefix}Bottom${suffix}`]: bottom,
  } as Sides<Prefix, Suffix>;
}

const allSides = (values: number[]) => (values.length === 1 ? Array<number>(4).fill(values[0]!) : values);

type OneToFour = [number, number?, number?, number?];

/** Design pixels converted to layout units: `dp16` is 16 pixels of the design. */
export const Sizes = {
  ...designSizes,
  dpHalf: pxToDp(0.5),
  listHorizontalMargin: pxToDp(16),
  listItemHeight: pxToDp(48),
  toolbarHeight: pxToDp(60),
  listBorderPadding: pxToDp(12),

  paddingLTRB(...values: OneToFour): Sides<"padding"> & { padding?: number } {
    return values.length === 1 ? { padding: values[0] } : sides("padding", values as number[]);
  },

  /** One value sets four members here, while the padding functions set a single one. */
  marginLTRB(...values: OneToFour): Sides<"margin"> {
    return sides("margin", allSides(values as number[]));
  },

  flattenBorderStyles(...values: OneToFour): Sides<"border", "Width"> {
    return sides("border", allSides(values as number[]), "Width");
  },
};
