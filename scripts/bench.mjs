// npm run bench: measures the built system (start, lists, reactions, memory) and compares the results with their
// limits.
import { installChromium, installPackages, tool } from "./install.mjs";

installPackages();
installChromium();
const { buildIfStale } = await import("./build.mjs");
buildIfStale();
tool("tsx", ["scripts/bench/run.ts", ...process.argv.slice(2)]);
