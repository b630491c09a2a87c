// npm test: types, lint, then every test. `npm test -- PATTERN` runs the tests whose file names match.
import { installChromium, installPackages, tool } from "./install.mjs";

installPackages();
installChromium();
const { build, buildAssets } = await import("./build.mjs");
const only = process.argv.slice(2);
buildAssets();
if (only.length === 0) {
  for (const part of ["src", "."]) tool("tsc", ["-p", part]);
  tool("biome", ["check", "."]);
  tool("oxlint", ["--quiet"]);
  await import("./check-layers.mjs");
}
build();
tool("vitest", ["run", ...only]);
