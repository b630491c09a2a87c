/*
 * Tries `bothOnTopOf` on a member that two people have changed since it was opened.
 */
import { expect, test } from "vitest";
import { bothOnTopOf } from "./merge";

// In "糖尿病足" no separator follows the opened text, so both texts stay whole.
test.each([
  ["both write on", "高血压病", "高血压病，失眠", "高血压病，感冒", "高血压病，失眠，感冒"],
  ["a word becomes another one", "糖尿病", "糖尿病，失眠", "糖尿病足", "糖尿病，失眠；糖尿病足"],
  ["one begins anew", "怕冷", "怕冷，忌辛辣", "听力差", "怕冷，忌辛辣；听力差"],
  ["entries are added and removed", ["a", "b"], ["a", "b", "c"], ["b", "d"], ["b", "c", "d"]],
])("nothing that two people write is lost or doubled: %s", (_, opened, stored, edited, merged) => {
  expect(bothOnTopOf<object>({ text: stored }, { text: edited }, { text: opened })).toEqual({ text: merged });
});
