// npm run bench: how quickly the built system starts, lists, reacts and how much it keeps, beside what it should hold.
import { installChromium, installPackages, tool } from "./install.mjs";

installPackages();
installChromium();
const { buildIfStale } = await import("./build.mjs");
buildIfStale();
tool("tsx", ["scripts/bench/run.ts", ...process.argv.slice(2)]);
