/*
 * Runs several stores over the same files to check that their changes are merged in the index, and
 * that a draft's own file wins over an older index entry.
 */
import { resetHost } from "@testing/toolkit";
import { beforeEach, expect, test } from "vitest";
import { FileUtils } from "@/common-base-module/file-utils";
import { DraftStore } from "./draft-store";

class Sheet {
  id?: string;
  text?: string;
}
/** Each window of the browser has its own store. All of them write the same files. */
const openWindow = () =>
  new DraftStore({ record: Sheet, idOf: ({ id }) => id, directory: () => FileUtils.getDocPath() });
const textsIn = async (store: DraftStore<Sheet>) => (await store.all()).map(({ text }) => text);
const type = (store: DraftStore<Sheet>, draft: Sheet) => store.keep(draft, JSON.stringify(draft));

beforeEach(() => resetHost());

test("two windows keep each other's drafts", async () => {
  const [one, other] = [openWindow(), openWindow()];
  // Each window now remembers an empty index, so later calls must notice that the file has
  // changed.
  expect([await textsIn(one), await textsIn(other)]).toEqual([[], []]);
  await type(one, { id: "a", text: "a loss" });
  await type(other, { id: "b", text: "a count" });
  // "a" is already listed, so this writes only its own file; the index file says "a loss" until
  // `settle`.
  await type(one, { id: "a", text: "a greater loss" });
  await other.save({ id: "c", text: "a delivery" });
  await one.settle();
  await other.remove("b");
  for (const store of [one, other, openWindow()])
    expect(await textsIn(store)).toEqual(["a greater loss", "a delivery"]);
});

test("lists show a draft as it was when the application ended", async () => {
  const ended = openWindow();
  await ended.save({ id: "a", text: "a loss" });
  // Without `settle`, only the draft's own file has the new text.
  await type(ended, { id: "a", text: "a greater loss" });
  expect(await textsIn(openWindow())).toEqual(["a greater loss"]);
});
