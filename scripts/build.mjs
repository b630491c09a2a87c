/*
 * Builds the client into `dist/` and decides whether a build is due by comparing file times. The
 * assets are made before vite runs.
 */
import { existsSync, readdirSync, statSync } from "node:fs";
import { fileURLToPath } from "node:url";
import { run, tool } from "./install.mjs";

const root = fileURLToPath(new URL("..", import.meta.url));

/**
 * The latest change time among the files below a path; an empty folder counts as 0.
 */
function newest(path) {
  const stat = statSync(path);
  if (!stat.isDirectory()) return stat.mtimeMs;
  return Math.max(0, ...readdirSync(path).map((name) => newest(`${path}/${name}`)));
}

/** Creates the icon font, pictures and fonts from `assets/`. Quick if they haven't changed. */
export function buildAssets() {
  run(process.execPath, ["scripts/assets.mjs"]);
}

export function build() {
  buildAssets();
  tool("vite", ["build", "--logLevel", "warn"]);
}

export function buildIfStale() {
  const built = `${root}dist/index.html`;
  const sources = ["src", "host", "assets", "vite.config.ts", "package-lock.json"].map((name) => root + name);
  // Sources that don't exist are skipped. An `index.html` exactly as old as the newest source is
  // built again.
  if (existsSync(built) && statSync(built).mtimeMs > Math.max(...sources.filter(existsSync).map(newest))) return;
  console.log("Building …");
  build();
}
