// npm run dev: the same system as `npm start`, reloaded on every change.
import { randomBytes } from "node:crypto";
import { installPackages, tool } from "./install.mjs";

// each change in `service/` starts it anew: the same password must still do, also in a page that is open
process.env.EXAMPLE_PASSWORD ||= randomBytes(4).toString("hex");
process.env.PASSWORD_KEY ||= randomBytes(16).toString("hex");

installPackages();
const { buildAssets } = await import("./build.mjs");
buildAssets();
tool("tsx", [
  "watch",
  "--clear-screen=false",
  "--include=service/**",
  "service/server.ts",
  "--dev",
  ...process.argv.slice(2),
]);
