// A file imports from its own layer or a lower one, an area only from those before it. `import()` may go anywhere: areas
// open each other's pages late. What the service takes from the client loads no further client code.
import { existsSync, readdirSync, readFileSync } from "node:fs";
import { dirname, join, relative, resolve } from "node:path";
import { fileURLToPath } from "node:url";

const root = fileURLToPath(new URL("..", import.meta.url));

const layers = [
  // the one helper that talks to the user
  ["UI kit", /^base-ui\/utils\/validator-utils/],
  ["core", /^(common-base-module|bloc|net|base-business|url-dispatcher|theme|language|base-ui\/utils)\//],
  ["shared pieces", /^(base-ui\/widgets|shared|views)\//],
  ["UI kit", /^base-ui\//],
  ["records and calls", /^(data|user-center)\//],
  ["records and calls of areas", /^(?:[\w-]+\/)+data\//],
  ["app", /^app\//],
  ["areas", /^[\w-]+\//],
];
const order = ["core", "UI kit", "records and calls", "records and calls of areas", "shared pieces", "areas", "app"];
const areas = [
  ...["login", "outpatient", "charge", "registration", "pharmacy", "nurse-station", "inventory", "patients"],
  ...["statistics", "notifications", "debug", "home"],
];

const layerOf = (path) => layers.find(([, pattern]) => pattern.test(path))?.[0] ?? "core";

function rankOf(path) {
  const layer = layerOf(path);
  const area = path.split("/")[0];
  if (layer === "areas" && !areas.includes(area)) throw new Error(`Give src/${area} its place among the areas.`);
  return order.indexOf(layer) + (layer === "areas" ? areas.indexOf(area) / areas.length : 0);
}

const sourcesIn = (folder) =>
  readdirSync(root + folder, { recursive: true })
    .map((name) => `${folder}/${name.replaceAll("\\", "/")}`)
    .filter((name) => /\.tsx?$/.test(name) && !/\.test\.tsx?$/.test(name));

/** What a file imports at once: the names as written, and the project's files behind them, without their endings. */
function importsOf(file) {
  const text = readFileSync(root + file, "utf8");
  const found = text.matchAll(/^\s*(?:import|export)\s(type\s)?(?:[^"';]*?\sfrom\s+)?"([^"]+)"/gm);
  return [...found].map(([, type, name]) => {
    const path = name.startsWith("@/")
      ? `src/${name.slice(2)}`
      : name.startsWith(".")
        ? relative(root, resolve(root, dirname(file), name)).replaceAll("\\", "/")
        : undefined;
    return { name, path, isType: !!type };
  });
}

const faults = [];
for (const file of sourcesIn("src")) {
  for (const { name, path } of importsOf(file)) {
    if (name.startsWith("react-dom")) faults.push(`${file} imports ${name} (host)`);
    if (!path?.startsWith("src/")) continue;
    const [own, other] = [file.slice(4), path.slice(4)];
    if (rankOf(other) > rankOf(own)) faults.push(`${file} (${layerOf(own)}) imports ${name} (${layerOf(other)})`);
  }
}

const fileOf = (path) => [`${path}.ts`, `${path}.tsx`].find((name) => existsSync(join(root, name)));
const clientFilesOf = (file) =>
  importsOf(file).flatMap(({ path, isType }) => (path?.startsWith("src/") && !isType ? fileOf(path) : []) ?? []);
for (const file of sourcesIn("service"))
  for (const shared of clientFilesOf(file))
    for (const further of clientFilesOf(shared))
      if (clientFilesOf(further).length)
        faults.push(`${file} imports ${shared}, which loads more than codes (${further})`);

if (faults.length) {
  console.error(`Imports that go the wrong way:\n  ${faults.join("\n  ")}`);
  process.exit(1);
}
