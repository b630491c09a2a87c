/*
 * Configures the client's build from `host` into `dist`, and shares its import aliases with the
 * test configuration.
 */
import { fileURLToPath } from "node:url";
import react from "@vitejs/plugin-react";
import { defineConfig } from "vite";
import { chunkGroups } from "./scripts/chunks.ts";
import { pluginManifest } from "./scripts/plugin-manifest.ts";
import { preloadClient } from "./scripts/preload-client.ts";

/**
 * Resolves against this file, so the working directory doesn't matter.
 */
const folder = (path: string) => fileURLToPath(new URL(path, import.meta.url));

export const alias = {
  "@host": folder("./host/toolkit/index.ts"),
  "@": folder("./src"),
};

/**
 * `emptyOutDir` must be explicit, because `dist` lies outside `root` and Vite wouldn't empty it by
 * default.
 */
export default defineConfig({
  root: folder("./host"),
  publicDir: folder("./host/public"),
  resolve: { alias },
  plugins: [react(), pluginManifest(), preloadClient()],
  oxc: { decorator: { legacy: true } },
  build: {
    outDir: folder("./dist"),
    emptyOutDir: true,
    target: "es2022",
    // BLoC events are looked up by class name
    rolldownOptions: { output: { keepNames: true, codeSplitting: { groups: chunkGroups() } } },
  },
});
