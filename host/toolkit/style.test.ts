/*
 * Checks how style records become CSS, with a table of small cases that each hold a name, a style
 * and the exact CSS expected, and with one test of the cache. The table covers precedence, units,
 * colours and members that combine into one property. Only the css part of a result is compared,
 * not its classes or animations.
 */
import { expect, test } from "vitest";
import type { StyleProp } from "./face";
import { HostAnimation } from "./motion/animation";
import { convertStyle } from "./style";

/**
 * Never started here, so the cases that use it expect its start value, 12.
 */
const moving = new HostAnimation({ startValue: 12, toValue: 40, duration: 100 });

// In the margin case the top takes its own 3, the bottom takes 2 from the vertical pair, and left
// and right fall back to 1. In the padding beside it, "0" marks a side without a value and "0px"
// one that was set to 0. The number -16777216 is 0xff000000 read as a signed 32-bit integer, so it
// is opaque black.
test.each<[string, StyleProp, object]>([
  ["nothing", [null, false, undefined, [[]]], {}],
  ["later members win", [{ width: 1, height: 2 }, [{ width: "50%" }]], { width: "50%", height: "2px" }],
  ["unknown members are dropped", { isShowBottomLine: true, constructor: 1, width: undefined, height: Number.NaN }, {}],
  [
    "a side beats the pair, the pair beats the whole",
    { margin: 1, marginVertical: 2, marginTop: 3, paddingHorizontal: 4, paddingLeft: 0 },
    { margin: "3px 1px 2px 1px", padding: "0 4px 0 0px" },
  ],
  [
    "borders by side, hairlines too",
    { borderWidth: 0.5, borderBottomWidth: 0, borderColor: "red", borderTopColor: 0xff112233 },
    { borderWidth: "0.5px 0.5px 0px 0.5px", borderColor: "#112233ff red red red" },
  ],
  ["single corners", { borderRadius: 4, borderTopLeftRadius: 12 }, { borderRadius: "12px 4px 4px 4px" }],
  [
    "ARGB numbers",
    { color: 0x33000000, backgroundColor: -16777216 },
    { color: "#00000033", backgroundColor: "#000000ff" },
  ],
  [
    "colour texts",
    { color: "#091E42A3", backgroundColor: "transparent" },
    { color: "#091E42A3", backgroundColor: "transparent" },
  ],
  ["line heights are units, not factors", { lineHeight: 20, fontSize: 14 }, { lineHeight: "20px", fontSize: "14px" }],
  [
    "fonts by name",
    { fontFamily: "DIN Alternate", fontWeight: "" },
    { fontFamily: '"DIN Alternate", var(--host-font)', fontWeight: "normal" },
  ],
  ["a share of the free space", { flex: 1 }, { flex: "1 1 0%" }],
  ["shrinking alone", { flexShrink: 1 }, { flex: "0 1 auto" }],
  [
    "shadows",
    { shadowColor: "#000000", shadowOffset: { x: 0, y: 2 }, shadowRadius: 8, shadowOpacity: 0.2 },
    { boxShadow: "0px 2px 8px color-mix(in srgb, #000000 20%, transparent)" },
  ],
  [
    "transforms in their order",
    {
      transform: [
        { translateX: 5 },
        { translateX: "-50%" as never },
        { rotate: 90 },
        { rotate: "0.5turn" },
        { scale: 2 },
      ],
    },
    { transform: "translateX(5px) translateX(-50%) rotate(90deg) rotate(0.5turn) scale(2)" },
  ],
  [
    "gradients lose their semicolon",
    { backgroundImage: "linear-gradient(180deg, rgba(255,154,28,0.10) 0%, red 100%);" },
    { backgroundImage: "linear-gradient(180deg, rgba(255,154,28,0.10) 0%, red 100%)" },
  ],
  [
    "pictures of the plugin",
    { backgroundImage: "asset://./assets/images/a.png" },
    { backgroundImage: 'url("/assets/images/a.png")' },
  ],
  [
    "an animation stands for its value",
    { height: moving, transform: [{ translateY: moving }] },
    { height: "12px", transform: "translateY(12px)" },
  ],
])("%s", (_name, style, css) => {
  expect(convertStyle(style).css).toEqual(css);
});

test("a style record is converted once", () => {
  const style = { width: 10 };
  // Compares identity, not content. The first call fills the cache; a list with a single record
  // flattens to that very record, so the second call finds the entry.
  expect(convertStyle(style).css).toBe(convertStyle([style]).css);
});
