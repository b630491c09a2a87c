import { fileURLToPath } from "node:url";
import type { Rolldown } from "vite";

type Graph = Rolldown.ChunkingContext;

const moduleOf = (path: string) => fileURLToPath(new URL(`../src/${path}`, import.meta.url)).replaceAll("\\", "/");
const source = /[\\/]src[\\/]/;

/** So many pages need a module that travels with the others of its kind. */
const widelyUsed = 8;

/** The modules and all that they import at once. */
function withImports(ids: readonly string[], graph: Graph, found = new Set<string>()): Set<string> {
  for (const id of ids) {
    if (found.has(id)) continue;
    found.add(id);
    withImports([...(graph.getModuleInfo(id)?.importedIds ?? [])], graph, found);
  }
  return found;
}

/** A group of what these modules need, less what a group above it took. */
function groupOf(name: string, priority: number, modules: (graph: Graph) => string[]) {
  let members: Set<string> | undefined;
  const nameOf = (id: string, graph: Graph) => {
    members ??= withImports(modules(graph), graph);
    return members.has(id) ? name : null;
  };
  return { debugName: name, name: nameOf, test: source, priority };
}

/**
 * One script for the first screen, one for what it fetches next, one for what many pages share. What is left comes in
 * small ones, so that a page waits for few files and fetches little that it doesn't need.
 */
export function chunkGroups(): Rolldown.CodeSplittingOptions["groups"] {
  return [
    groupOf("client", 3, () => [moduleOf("app/main.tsx")]),
    groupOf("home", 2, () =>
      [
        "user-center/area-clients.ts",
        "inventory/data/inventory-clinic-config.ts",
        "home/after-sign-in/kiv-pay-ad-dialog.tsx",
      ].map(moduleOf),
    ),
    { name: "shared", test: source, minShareCount: widelyUsed },
  ];
}
