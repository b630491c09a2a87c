// Builds the client as the text of one function, before the tests begin. Each phone calls it, and so has a client with
// variables of its own.
import { fileURLToPath } from "node:url";
import { build, type Rollup } from "vite";
import type { TestProject } from "vitest/node";
import { alias } from "../../vite.config";

declare module "vitest" {
  interface ProvidedContext {
    client: string;
  }
}

const file = (path: string) => fileURLToPath(new URL(path, import.meta.url));

export default async function buildClient(project: TestProject): Promise<void> {
  const { output } = (await build({
    configFile: false,
    publicDir: false,
    logLevel: "warn",
    resolve: { alias: { ...alias, "@host": file("host.ts") } },
    // React is much faster without its checks
    define: { "process.env.NODE_ENV": JSON.stringify("production") },
    oxc: { decorator: { legacy: true }, jsx: { runtime: "automatic", development: false } },
    ssr: { noExternal: true },
    build: {
      ssr: file("index.ts"),
      write: false,
      // BLoC events are looked up by class name
      rolldownOptions: { external: /^@service/, output: { format: "cjs", codeSplitting: false, keepNames: true } },
    },
  })) as Rollup.RollupOutput;
  project.provide("client", output[0].code);
}
