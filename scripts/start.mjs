// npm start: everything a newcomer needs, from an empty folder to a running clinic.
import { installPackages, tool } from "./install.mjs";

installPackages();
const { buildIfStale } = await import("./build.mjs");
buildIfStale();
tool("tsx", ["service/server.ts", ...process.argv.slice(2)]);
