import type { Json } from "../../http";
import { defaultProperties } from "./default-properties";
import { exampleProperties } from "./example-properties";

export type PropertyScope = "clinic" | "chain" | "cli_emp" | "global";

/**
 * The settings of each clinic, chain or employee, as a tree of named values. A key is a path in the tree, with its
 * names joined by ".".
 */
export class Properties {
  private readonly trees = new Map<string, Json>();

  read(scope: PropertyScope, ownerId: string, key: string): unknown {
    let value: unknown = this.tree(scope, ownerId);
    for (const name of key.split(".")) {
      if (typeof value !== "object" || value === null || !Object.hasOwn(value, name)) return undefined;
      value = (value as Json)[name];
    }
    return value;
  }

  write(scope: PropertyScope, ownerId: string, key: string, value: unknown): void {
    const names = key.split(".");
    const last = names.pop()!;
    let node = this.tree(scope, ownerId);
    for (const name of names) {
      if (!Object.hasOwn(node, name) || typeof node[name] !== "object" || node[name] === null) node[name] = {};
      node = node[name];
    }
    node[last] = value;
  }

  private tree(scope: PropertyScope, ownerId: string): Json {
    const owner = `${scope}/${ownerId}`;
    let tree = this.trees.get(owner);
    if (!tree) {
      tree = merged(defaultProperties[scope], exampleProperties[owner]);
      this.trees.set(owner, tree);
    }
    return tree;
  }
}

/** A copy of the defaults with the changes applied. Lists are replaced as a whole. */
function merged(defaults: Json, changes: Json = {}): Json {
  const tree = structuredClone(defaults);
  for (const [name, change] of Object.entries(changes)) {
    const isBranch = typeof change === "object" && change !== null && !Array.isArray(change);
    tree[name] = isBranch ? merged(tree[name] ?? {}, change) : change;
  }
  return tree;
}
