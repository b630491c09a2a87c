/*
 * Turns style props, which may be nested lists with gaps, into CSS for React, together with class
 * names and the animations found among the values. A list is first flattened into one record,
 * which is looked up in a cache and converted if it isn't there. The conversion walks the record's
 * members and hands each to the converter that a table lists for its name; unlisted names are
 * dropped. Converters write into one css object and may read neighbouring members from the source,
 * which is how several members end up in one property.
 */
import type { CSSProperties } from "react";
import { cssColor } from "./color";
import type { Style, StyleProp, Transform } from "./face";
import { HostAnimation } from "./motion/animation";
import { pictureAddress } from "./pictures/picture-address";

type Css = Record<string, string | number>;

/** A style in the form that the browser needs. */
export interface DrawnStyle {
  readonly css: CSSProperties;
  /** classes for rules that concern the element's children or parent, which only a style sheet can express */
  readonly classes: string;
  /** the animations among its values; when one changes, the CSS is made anew from `source` */
  readonly animations: readonly HostAnimation[];
  readonly source: Style;
}

/**
 * Shared by all empty styles, so they too give the same result each time.
 */
const nothing: DrawnStyle = { css: {}, classes: "", animations: [], source: {} };
/**
 * The keys are weak, so an entry goes when its style record is no longer used elsewhere.
 */
const drawn = new WeakMap<Style, DrawnStyle>();

/**
 * Converts each style record only once: the same record gives the same result, which React then needn't compare.
 * Members that belong together, such as the four margins, become one CSS property, so that no side of an earlier style
 * is left behind.
 */
export function convertStyle(style: StyleProp): DrawnStyle {
  const source = flatten(style);
  if (!source) return nothing;
  const known = drawn.get(source);
  if (known) return known;
  const result = convert(source);
  // don't cache a merged list: it is a new record each time
  if (source === style && !result.animations.length) {
    // Results with animations stay out of the cache, because their CSS holds the values of the
    // moment and would be handed out again after these had changed.
    drawn.set(source, result);
    // a later change wouldn't be drawn, so make it fail
    if (import.meta.env.DEV) Object.freeze(source);
  }
  return result;
}

/**
 * A lone record comes back as itself, not as a copy, so that the cache can recognise it: [null,
 * [a]] gives a, while [a, b] gives a new record. Without any record the result is undefined.
 */
function flatten(style: StyleProp): Style | undefined {
  if (!style) return undefined;
  if (!Array.isArray(style)) return style;
  let result: Style | undefined;
  for (const item of style) {
    const part = flatten(item);
    // A later member wins even when it is undefined, which removes the earlier value.
    if (part) result = result ? { ...result, ...part } : part;
  }
  return result;
}

/**
 * Bypasses the cache and reads the animations' current values, so calling it again with the same
 * source gives up-to-date CSS.
 */
export function convert(source: Style): DrawnStyle {
  const css: Css = {};
  const animations: HostAnimation[] = [];
  // Resolves an animation to its current value and notes it as a side effect. An animation that is
  // read for several sides or members is listed once for each reading.
  const read = (value: unknown) => {
    if (!(value instanceof HostAnimation)) return value;
    animations.push(value);
    return value.value;
  };
  for (const name in source) {
    const value = source[name];
    // Converters thus never get null or undefined as their value, but the neighbours they read
    // from the source can still be either.
    if (value !== undefined && value !== null) members.get(name)?.(css, name, value, source, read);
  }
  let classes = source.flexDirection?.startsWith("row") ? " host-row" : "";
  // Tests the converted width: NaN was dropped and gives no class, while 0 became "0px" and does.
  if (css.width) classes += " host-sized";
  if (source.pointerEvents === "box-none") classes += " host-through";
  return { css, classes, animations, source };
}

type Read = (value: unknown) => unknown;
/**
 * The value arrives unresolved. A converter that accepts animations must pass it through `read`,
 * or the animation is neither resolved nor listed.
 */
type Member = (css: Css, name: string, value: unknown, source: Style, read: Read) => void;

/**
 * Numbers are pixels, so 0 gives "0px", and text such as "50%" passes unchanged. Anything else,
 * including NaN and infinity, gives undefined, and the caller leaves the property out or puts "0".
 */
function toLength(value: unknown): string | undefined {
  if (typeof value === "number") return Number.isFinite(value) ? `${value}px` : undefined;
  return typeof value === "string" && value ? value : undefined;
}

function put(css: Css, name: string, value: string | number | undefined) {
  if (value !== undefined) css[name] = value;
}

const plain: Member = (css, name, value, _source, read) => {
  css[name] = read(value) as string | number;
};

const length: Member = (css, name, value, _source, read) => {
  put(css, name, toLength(read(value)));
};

const color: Member = (css, name, value, _source, read) => {
  put(css, name, cssColor(read(value) as string | number));
};

/**
 * The order in which CSS reads four values in a shorthand; the joined strings below depend on it.
 */
const sides = ["Top", "Right", "Bottom", "Left"] as const;

/**
 * For margin and padding: a single side overrides the pair (left and right, or top and bottom), and that overrides the
 * value for all sides.
 */
const space =
  (whole: "margin" | "padding"): Member =>
  (css, _name, _value, source, read) => {
    // Runs for each margin or padding member in the record, but the first run already writes all
    // four sides.
    if (css[whole]) return;
    css[whole] = sides
      .map((side) => {
        const pair = side === "Top" || side === "Bottom" ? "Vertical" : "Horizontal";
        // Only null and undefined fall through to the next choice, so a side of 0 holds against a
        // larger pair.
        const value = source[whole + side] ?? source[whole + pair] ?? source[whole];
        return toLength(read(value)) ?? "0";
      })
      .join(" ");
  };

const border =
  (kind: "Width" | "Color"): Member =>
  (css, _name, _value, source, read) => {
    const whole = `border${kind}`;
    if (css[whole]) return;
    css[whole] = sides
      .map((side) => {
        const value = read(source[`border${side}${kind}`] ?? source[whole]);
        if (kind === "Width") return toLength(value) ?? "0";
        // All four places must be filled: borderTopColor "red" alone gives "red #000 #000 #000".
        return value === undefined || value === null ? "#000" : cssColor(value as string | number);
      })
      .join(" ");
  };

/**
 * Clockwise from the top left, as the border-radius shorthand expects.
 */
const corners = ["TopLeft", "TopRight", "BottomRight", "BottomLeft"] as const;

const radius: Member = (css, _name, _value, source, read) => {
  css.borderRadius ??= corners
    .map((corner) => toLength(read(source[`border${corner}Radius`] ?? source.borderRadius)) ?? "0")
    .join(" ");
};

/**
 * A record with only flexGrow 2 gives "2 0 auto": shrinking is off unless asked for, unlike the
 * CSS default. A flex of 1 gives "1 1 0%", and a flex of -1 gives "0 1 auto", which shrinks but
 * doesn't grow. The single members override what flex implies.
 */
const flex: Member = (css, _name, _value, source, read) => {
  if (css.flex) return;
  const share = source.flex ?? 0;
  const grow = source.flexGrow ?? Math.max(0, share);
  const shrink = source.flexShrink ?? (share ? 1 : 0);
  const basis = toLength(read(source.flexBasis)) ?? (share > 0 ? "0%" : "auto");
  css.flex = `${grow} ${shrink} ${basis}`;
};

const shadow: Member = (css, _name, _value, source) => {
  // Without a colour there is no shadow, whatever the other members say.
  if (css.boxShadow || source.shadowColor === undefined) return;
  const { shadowOffset, shadowOpacity, shadowRadius = 0 } = source;
  const [x, y] = [shadowOffset?.width ?? shadowOffset?.x ?? 0, shadowOffset?.height ?? shadowOffset?.y ?? 0];
  const base = cssColor(source.shadowColor as string | number);
  // An opacity of 0.2 mixes 20% of the colour with transparent, which also scales down any
  // transparency that the colour already has.
  const faint = shadowOpacity === undefined ? base : `color-mix(in srgb, ${base} ${shadowOpacity * 100}%, transparent)`;
  css.boxShadow = `${x}px ${y}px ${shadowRadius}px ${faint}`;
};

const transform: Member = (css, _name, value, _source, read) => {
  // Order matters in CSS transforms, so the entries are kept in sequence and nothing is merged.
  css.transform = (value as Transform[])
    .flatMap((entry) => Object.entries(entry))
    .map(([name, moving]) => {
      const amount = read(moving);
      const unit = name.startsWith("translate") ? "px" : name.startsWith("rotate") ? "deg" : "";
      // Units go only to what reads as a number: 90 becomes "90deg", while "0.5turn" and "-50%"
      // stay as they are.
      return `${name}(${Number.isNaN(Number(amount)) ? amount : amount + unit})`;
    })
    .join(" ");
};

const picture: Member = (css, name, value) => {
  // A value set from a script may not end in a semicolon; the browser would ignore it.
  const text = String(value).trim().replace(/;$/, "");
  // Text that starts like a CSS function, or is "none", is used as CSS; everything else is taken
  // for an address. The quotes keep brackets and spaces in it from ending the url().
  css[name] = /^[\w-]+\(|^none$/.test(text) ? text : `url(${JSON.stringify(pictureAddress(text))})`;
};

const fontFamily: Member = (css, name, value) => {
  const family = String(value);
  // A list of families is kept as it is; a single name is quoted and gets the host's font as a
  // fallback.
  css[name] = family.includes(",") ? family : `${JSON.stringify(family)}, var(--host-font)`;
};

const fontWeight: Member = (css, name, value) => {
  css[name] = (value as string | number) || "normal";
};

/** "hidden" becomes "clip", because browsers scroll hidden content into view when an input in it gets the focus. */
const overflow: Member = (css, name, value) => {
  css[name] = value === "hidden" ? "clip" : (value as string);
};

const pointerEvents: Member = (css, name, value) => {
  // CSS has no "box-none"; convert expresses it as a class instead.
  if (value !== "box-none") css[name] = value as string;
};

const group = (member: Member, ...names: string[]) => Object.fromEntries(names.map((name) => [name, member]));

/**
 * A map, so that a name like "constructor" finds nothing, as it would in a plain object. Members
 * that form one property share a converter, and a new style member has no effect until it is
 * entered here.
 */
const members = new Map<string, Member>(
  Object.entries({
    ...group(
      plain,
      "display",
      "flexDirection",
      "flexWrap",
      "justifyContent",
      "alignItems",
      "alignSelf",
      "alignContent",
    ),
    ...group(plain, "position", "zIndex", "aspectRatio", "opacity", "borderStyle"),
    ...group(plain, "backgroundSize", "backgroundPosition", "backgroundRepeat"),
    ...group(plain, "fontStyle", "textAlign", "textDecorationLine", "wordBreak"),
    ...group(length, "width", "height", "minWidth", "minHeight", "maxWidth", "maxHeight"),
    ...group(length, "left", "right", "top", "bottom", "gap", "rowGap", "columnGap"),
    ...group(length, "fontSize", "lineHeight", "letterSpacing"),
    ...group(color, "backgroundColor", "color"),
    ...group(space("margin"), "margin", "marginHorizontal", "marginVertical", ...sides.map((side) => `margin${side}`)),
    ...group(
      space("padding"),
      "padding",
      "paddingHorizontal",
      "paddingVertical",
      ...sides.map((side) => `padding${side}`),
    ),
    ...group(border("Width"), "borderWidth", ...sides.map((side) => `border${side}Width`)),
    ...group(border("Color"), "borderColor", ...sides.map((side) => `border${side}Color`)),
    ...group(radius, "borderRadius", ...corners.map((corner) => `border${corner}Radius`)),
    ...group(flex, "flex", "flexGrow", "flexShrink", "flexBasis"),
    ...group(shadow, "shadowColor", "shadowOffset", "shadowRadius", "shadowOpacity"),
    transform,
    backgroundImage: picture,
    overflow,
    fontFamily,
    fontWeight,
    pointerEvents,
  }),
);
