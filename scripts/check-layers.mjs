// Checks that files only import from their own layer or a lower one. `import()` is allowed everywhere, because areas
// open each other's pages with it.
import { readdirSync, readFileSync } from "node:fs";
import { dirname, relative, resolve } from "node:path";
import { fileURLToPath } from "node:url";

const source = fileURLToPath(new URL("../src", import.meta.url));

const layers = [
  // belongs to the UI kit because it shows messages
  ["UI kit", /^base-ui\/utils\/validator-utils/],
  ["core", /^(common-base-module|bloc|net|base-business|url-dispatcher|theme|language|base-ui\/utils)\//],
  ["shared pieces", /^(base-ui\/widgets|shared)\//],
  ["UI kit", /^base-ui\//],
  ["records and services", /^(data|user-center|(?:[\w-]+\/)+data)\//],
  ["app", /^app\//],
  ["areas", /^[\w-]+\//],
];
const order = ["core", "UI kit", "records and services", "shared pieces", "areas", "app"];
const layerOf = (path) => layers.find(([, pattern]) => pattern.test(path))?.[0] ?? "core";

const files = readdirSync(source, { recursive: true }).filter(
  (name) => /\.tsx?$/.test(name) && !/\.test\.tsx?$/.test(name),
);
const faults = [];
for (const file of files) {
  const own = layerOf(file);
  const text = readFileSync(`${source}/${file}`, "utf8");
  for (const [, path] of text.matchAll(/^\s*(?:import|export)\s(?:[^"';]*?\sfrom\s+)?"([^"]+)"/gm)) {
    const target = path.startsWith("@/")
      ? path.slice(2)
      : path.startsWith(".")
        ? relative(source, resolve(source, dirname(file), path))
        : undefined;
    if (path.startsWith("react-dom")) faults.push(`src/${file} imports ${path} (host)`);
    if (target === undefined) continue;
    if (order.indexOf(layerOf(target)) > order.indexOf(own))
      faults.push(`src/${file} (${own}) imports ${path} (${layerOf(target)})`);
  }
}
if (faults.length) {
  console.error(`Imports of a higher layer:\n  ${faults.join("\n  ")}`);
  process.exit(1);
}
