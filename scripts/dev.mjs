// npm run dev: the same system as `npm start`, reloaded on every change.
import { installPackages, tool } from "./install.mjs";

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
