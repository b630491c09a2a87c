import { existsSync } from "node:fs";
import { fileURLToPath } from "node:url";
import type { Rolldown } from "vite";

type Graph = Rolldown.ChunkingContext;

function moduleOf(path: string): string {
  const file = fileURLToPath(new URL(`../src/${path}`, import.meta.url));
  if (!existsSync(file)) throw new Error(`${path} has moved: name its new place in scripts/chunks.ts`);
  return file.replaceAll("\\", "/");
}
const source = /[\\/]src[\\/]/;

/** Modules that are used by at least this number of pages go into the shared script. */
const widelyUsed = 8;

/** The modules with everything that they import statically. */
function withImports(ids: readonly string[], graph: Graph, found = new Set<string>()): Set<string> {
  for (const id of ids) {
    if (found.has(id)) continue;
    found.add(id);
    withImports([...(graph.getModuleInfo(id)?.importedIds ?? [])], graph, found);
  }
  return found;
}

/** A group with these modules and their imports, without those in groups of higher priority. */
function groupOf(name: string, priority: number, modules: (graph: Graph) => string[]) {
  let members: Set<string> | undefined;
  const nameOf = (id: string, graph: Graph) => {
    members ??= withImports(modules(graph), graph);
    return members.has(id) ? name : null;
  };
  return { debugName: name, name: nameOf, test: source, priority };
}

/**
 * The scripts into which the client is split: one for the first screen, one for what it loads next, and one for modules
 * of many pages. All others are small, so that each page only loads a few files and little that it doesn't need.
 */
export function chunkGroups(): Rolldown.CodeSplittingOptions["groups"] {
  return [
    groupOf("client", 3, () => [moduleOf("app/main.tsx")]),
    groupOf("home", 2, () =>
      [
        "user-center/settings-clients.ts",
        "statistics/data/order-cloud-agent.ts",
        "data/goods/inventory-clinic-config.ts",
        "home/after-sign-in/kiv-pay-ad-dialog.tsx",
      ].map(moduleOf),
    ),
    { name: "shared", test: source, minShareCount: widelyUsed },
  ];
}
