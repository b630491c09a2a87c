// npm test: types, lint, then every test. `npm test -- PATTERN` runs the tests whose file names match.
import { availableParallelism } from "node:os";
import { installChromium, installPackages, tool, toolsSideBySide } from "./install.mjs";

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
if (only.length > 0 || availableParallelism() < 6) tool("vitest", ["run", ...only]);
else {
  // The tests in a browser run one after the other, since only one page has the focus. Two browsers beside all other
  // tests keep a large machine busy.
  await toolsSideBySide("vitest", [
    ["run", "--project=browser", "--shard=1/2"],
    ["run", "--project=browser", "--shard=2/2"],
    ["run", "--project=!browser", "--maxWorkers=70%"],
  ]);
}
