/*
 * Checks that filtering keeps folders at every depth without touching the tree, and that a path is
 * found from the top down.
 */
import { expect, test } from "vitest";
import { _filterFolders, pathTo } from "./template-folders";

/**
 * The same object stands in three places, so a change to it would show in all.
 */
const template = { id: "t", isFolder: 0 };
const tree = [
  template,
  { id: "a", isFolder: 1, children: [template] },
  { id: "b", isFolder: 1, children: [{ id: "c", isFolder: 1, children: [template] }] },
];

test("only folders are left of a catalogue, which stays as it is", () => {
  const folders = _filterFolders(tree);
  expect(folders).toMatchObject([
    { id: "a", children: [] },
    { id: "b", children: [{ id: "c", children: [] }] },
  ]);
  expect(tree[1]).toMatchObject({ children: [template] });
  expect(_filterFolders([template])).toEqual([]);
  // a clinic's tree only has folders, which aren't marked
  expect(_filterFolders([{ children: [{}] }], false)).toMatchObject([{ children: [{ children: [] }] }]);
  // The parent comes first; an unknown id gives an empty path.
  expect(pathTo(folders, "c").map(({ id }) => id)).toEqual(["b", "c"]);
  expect(pathTo(folders, "gone")).toEqual([]);
});
