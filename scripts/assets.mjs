// Makes the icon font, the numeral fonts and the pictures of both themes out of `assets/`.
import { createHash } from "node:crypto";
import { copyFileSync, existsSync, mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { fileURLToPath } from "node:url";

const root = fileURLToPath(new URL("..", import.meta.url));
const sources = `${root}assets/`;
const target = `${root}host/public/assets/`;
const glyphTable = `${root}src/theme/icon-glyphs.ts`;
const pictureNames = `${root}src/theme/picture-names.ts`;

/**
 * Holds the digest of the last complete run. It lies inside the target folder, so deleting that
 * folder also forces a new run.
 */
const stamp = `${target}.stamp`;
/**
 * Everything whose content decides the output: the drawings, the palette, the icon package's
 * manifest, which changes with its version, and this script itself. A new source outside `assets/`
 * has to be added here, or changes to it won't start a run.
 */
const inputs = [
  ...readdirSync(sources, { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map((entry) => `${entry.parentPath}/${entry.name}`),
  `${root}src/theme/palette.ts`,
  `${root}node_modules/@phosphor-icons/core/package.json`,
  fileURLToPath(import.meta.url),
];
const hash = createHash("sha256");
// The digest depends on the order of the files, and a folder listing promises none, so they are
// sorted first.
for (const file of inputs.sort()) hash.update(readFileSync(file));
const state = hash.digest("hex");

// The two generated TypeScript files lie outside the target folder, so the stamp says nothing
// about them and they are checked on their own.
if (!existsSync(stamp) || readFileSync(stamp, "utf8") !== state || ![glyphTable, pictureNames].every(existsSync)) {
  rmSync(target, { recursive: true, force: true });
  mkdirSync(`${target}fonts`, { recursive: true });
  await makeIconFont();
  copyFileSync(
    `${root}node_modules/@fontsource/barlow/files/barlow-latin-500-normal.woff2`,
    `${target}fonts/barlow.woff2`,
  );
  copyFileSync(
    `${root}node_modules/@fontsource/karla/files/karla-latin-400-normal.woff2`,
    `${target}fonts/karla.woff2`,
  );
  await makePictures();
  // Written last: the old stamp went with the folder, so a run that fails halfway leaves none and
  // the next one starts afresh.
  writeFileSync(stamp, state);
}

async function makeIconFont() {
  // Imported here rather than at the top, so that a run with nothing to do doesn't load these
  // packages.
  const { default: svg2ttf } = await import("svg2ttf");
  const { default: svgPath } = await import("svgpath");
  const { readGlyph } = await import("../assets/drawing.mjs");

  const icons = JSON.parse(readFileSync(`${sources}icons.json`, "utf8"));
  // The start of Unicode's private use area, where no code stands for a real character.
  const firstCode = 0xe000;
  const em = 2048;
  // The part below the baseline, chosen to match the text beside an icon.
  const descent = Math.round(em * 0.12);
  const glyphs = Object.values(icons).map((drawing, index) => {
    // SVG counts y downwards and fonts count it upwards, hence the negative scale. The factor is
    // 2048 / 256 = 8 and the descent is 246, so the top edge y = 0 lands at 1802 and the bottom
    // edge y = 256 at -246.
    const outline = readGlyph(drawing).map(({ d }) =>
      svgPath(d)
        .scale(em / 256, -em / 256)
        .translate(0, em - descent)
        .round(0),
    );
    return `<glyph glyph-name="icon${index}" unicode="&#${firstCode + index};" d="${outline.join("")}"/>`;
  });
  // A fixed `ts` keeps the time of the run out of the font.
  const font = svg2ttf(
    `<svg xmlns="http://www.w3.org/2000/svg"><defs><font id="iconfont" horiz-adv-x="${em}"><font-face font-family="iconfont" units-per-em="${em}" ascent="${em - descent}" descent="${-descent}"/><missing-glyph/>${glyphs.join("")}</font></defs></svg>`,
    { ts: 0 },
  );
  writeFileSync(`${target}fonts/iconfont.ttf`, font.buffer);

  const rows = Object.keys(icons).map((name, index) => {
    const key = /^\w+$/.test(name) ? name : JSON.stringify(name);
    return `  ${key}: "\\u${(firstCode + index).toString(16)}",\n`;
  });
  writeFileSync(
    glyphTable,
    `// Written by scripts/assets.mjs out of assets/icons.json.\nexport const iconGlyphs = {\n${rows.join("")}};\n\nexport type IconName = keyof typeof iconGlyphs;\n`,
  );
}

async function makePictures() {
  const { initWasm, Resvg } = await import("@resvg/resvg-wasm");
  const { tsImport } = await import("tsx/esm/api");
  // The palette is TypeScript, so it is loaded through tsx.
  const { NormalColor, ChineseMedicineColor } = await tsImport("../src/theme/palette.ts", import.meta.url);
  const { drawPictures } = await import("../assets/pictures.mjs");

  // Has to finish before the first `Resvg` is created.
  await initWasm(readFileSync(`${root}node_modules/@resvg/resvg-wasm/index_bg.wasm`));
  // After the loop this holds the names of the theme drawn last, and the type is made of those.
  let names = [];
  for (const [folder, colors] of [
    ["default-theme", NormalColor],
    ["chinese-medicine-theme", ChineseMedicineColor],
  ]) {
    const pictures = drawPictures(folder, colors);
    names = Object.keys(pictures);
    mkdirSync(`${target}images/${folder}`, { recursive: true });
    for (const name of names)
      writeFileSync(`${target}images/${folder}/${name}.png`, new Resvg(pictures[name]).render().asPng());
  }
  writeFileSync(
    pictureNames,
    `// Written by scripts/assets.mjs out of assets/pictures.mjs.\nexport type PictureName =\n${names.map((name) => `  | "${name}"`).join("\n")};\n`,
  );
}
