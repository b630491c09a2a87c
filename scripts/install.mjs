import { spawn, spawnSync } from "node:child_process";
import { createHash } from "node:crypto";
import { once } from "node:events";
import { existsSync, readFileSync, writeFileSync } from "node:fs";
import { fileURLToPath } from "node:url";
import { chromiumPath } from "./chromium.mjs";

const root = fileURLToPath(new URL("..", import.meta.url));
const windows = process.platform === "win32";

/** Runs a command in the project's folder; ends this process when it fails. */
export function run(command, args, options = {}) {
  const { status, error } = spawnSync(command, args, { cwd: root, stdio: "inherit", shell: windows, ...options });
  if (error) console.error(`${command}: ${error.message}`);
  if (status !== 0) process.exit(status ?? 1);
}

const toolPath = (name) => `${root}node_modules/.bin/${name}`;

/** A program that npm installed. */
export const tool = (name, args, options) => run(toolPath(name), args, options);

/**
 * Runs a program several times in parallel, once for each list of arguments. If one of them fails, this process ends
 * after all are finished.
 */
export async function toolsSideBySide(name, runs) {
  const ends = await Promise.all(
    runs.map((args) => once(spawn(toolPath(name), args, { cwd: root, stdio: "inherit", shell: windows }), "exit")),
  );
  if (ends.some(([status]) => status !== 0)) process.exit(1);
}

/** Installs the packages when they are missing or the lock file has changed since. */
export function installPackages() {
  const [major, minor] = process.versions.node.split(".").map(Number);
  if (major < 20 || (major === 20 && minor < 19)) {
    console.error(`Node.js 20.19 or newer is needed, this is ${process.versions.node}.`);
    process.exit(1);
  }
  const stamp = `${root}node_modules/.installed`;
  const lock = createHash("sha256")
    .update(readFileSync(`${root}package-lock.json`))
    .digest("hex");
  if (existsSync(stamp) && readFileSync(stamp, "utf8") === lock) return;
  console.log("Installing packages …");
  run("npm", ["ci", "--no-audit", "--no-fund", "--loglevel=error"]);
  writeFileSync(stamp, lock);
}

/** Installs Chromium, which browser tests need. This only works as root on Debian; otherwise explains what to do. */
export function installChromium() {
  if (chromiumPath()) return;
  if (process.getuid?.() === 0 && existsSync("/usr/bin/apt-get")) {
    console.log("Installing Chromium …");
    const quiet = {
      stdio: ["ignore", "ignore", "inherit"],
      env: { ...process.env, DEBIAN_FRONTEND: "noninteractive" },
    };
    run("apt-get", ["update", "-q"], quiet);
    run("apt-get", ["install", "-q", "-y", "chromium", "fonts-noto-cjk"], quiet);
    if (chromiumPath()) return;
  }
  console.error("The browser tests need Chromium: install it (Debian: apt install chromium) or set CHROMIUM_PATH.");
  process.exit(1);
}
