import { execFileSync } from "node:child_process";
import type { Plugin } from "vite";
import project from "../package.json" with { type: "json" };

const { version } = project;
const file = "plugins/velmor-bundle/conf.json";

/** The manifest with this build's version, for the client and the service. */
function manifest(): string {
  const built = new Date().toLocaleString("sv", { timeZone: "Asia/Shanghai" }).replaceAll(/[-:]/g, "");
  return JSON.stringify({
    name: "velmor-bundle",
    version: `${version}.${built.slice(0, 8)}`,
    hostMinVersion: "2.4.0.0000",
    hostMaxVersion: "9999.9.9.9999",
    timestamp: built.replace(" ", "_"),
    repoTag: sourceTag(),
  });
}

function sourceTag(): string {
  try {
    return execFileSync("git", ["describe", "--tags", "--always"], { encoding: "utf8", stdio: "pipe" }).trim();
  } catch {
    // there is no git history if the sources come from an archive
    return version;
  }
}

export const pluginManifest = (): Plugin => ({
  name: "plugin-manifest",
  generateBundle() {
    this.emitFile({ type: "asset", fileName: file, source: manifest() });
  },
  configureServer({ middlewares }) {
    middlewares.use(`/${file}`, (_request, response) => {
      response.setHeader("content-type", "application/json").end(manifest());
    });
  },
});
