// What the pictures are put together from. Sizes are design units.
import { existsSync, readFileSync } from "node:fs";
import { fileURLToPath } from "node:url";

const phosphor = fileURLToPath(new URL("../node_modules/@phosphor-icons/core/assets/", import.meta.url));
const own = fileURLToPath(new URL("drawings/", import.meta.url));
const letters = JSON.parse(readFileSync(new URL("letters.json", import.meta.url), "utf8"));

/** The paths of a drawing: one of ours, or an icon with its weight, as in "trash" and "trash-bold". */
export function readGlyph(name) {
  const weight = /-(thin|light|bold|fill|duotone)$/.exec(name)?.[1] ?? "regular";
  const file = existsSync(`${own}${name}.svg`) ? `${own}${name}.svg` : `${phosphor}${weight}/${name}.svg`;
  if (!existsSync(file)) throw new Error(`There is no drawing named "${name}".`);
  return [...readFileSync(file, "utf8").matchAll(/<path d="([^"]+)"( opacity)?/g)].map(([, d, pale]) => ({
    d,
    pale: !!pale,
  }));
}

const joined = (paths) => paths.map(({ d }) => d).join("");

/** A drawing in one colour, in a square whose corner is at x, y. */
export function glyph(name, color, size, x = 0, y = 0) {
  return `<path transform="translate(${x} ${y}) scale(${size / 256})" fill="${color}" d="${joined(readGlyph(name))}"/>`;
}

/** A fine outline over its own pale body. */
export function twoLayers(name, color, size, { body, outline }, x = 0, y = 0) {
  const pale = joined(readGlyph(`${name}-duotone`).filter((path) => path.pale));
  return `<path transform="translate(${x} ${y}) scale(${size / 256})" fill="${color}" fill-opacity="${body}" d="${pale}"/>${glyph(`${name}-${outline}`, color, size, x, y)}`;
}

/** Words as outlines, so that the result doesn't depend on the fonts of a machine. `x` and `y` are the line's upper left. */
export function lettering(text, color, size, x, y) {
  let advance = 0;
  const glyphs = [...text].map((letter) => {
    const [width, d] = letters[letter];
    const path = `<path transform="translate(${advance})" d="${d}"/>`;
    advance += width;
    return path;
  });
  return `<g transform="translate(${x} ${y}) scale(${size / 1000})" fill="${color}">${glyphs.join("")}</g>`;
}

export const letteringWidth = (text, size) =>
  ([...text].reduce((sum, letter) => sum + letters[letter][0], 0) * size) / 1000;

/** Enough pixels for three to a unit on a tablet, where the page is 1.4 times as large. */
const pixels = 4;

export function picture(width, height, content, scale = pixels) {
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${Math.round(width * scale)}" height="${Math.round(height * scale)}" viewBox="0 0 ${width} ${height}">${content}</svg>`;
}
