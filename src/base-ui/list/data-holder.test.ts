/*
 * Checks which group titles are removed from small lists. The loading row counts as a row, so a
 * title directly above it stays.
 */
import { expect, test } from "vitest";
import { DataHolder, DataHolderHelper, GroupTitleHolder, LoadingHolder } from "./data-holder";

const [titleA, titleB] = ["今天", "昨天"].map((title) => new GroupTitleHolder({ title }));
const row = new DataHolder({});
const end = new LoadingHolder({ title: "没有更多数据了", showLoading: false });

test.each([
  [
    [titleA, titleB, row],
    [titleB, row],
  ],
  [
    [titleA, row, titleB],
    [titleA, row],
  ],
  [[row, titleA, titleB], [row]],
  [
    [titleA, end],
    [titleA, end],
  ],
  [[], []],
])("a title stays only where a row follows it", (holders, left) => {
  // Changes the array itself and returns nothing, so the same array is compared.
  DataHolderHelper.adjustDataHolderList(holders);
  expect(holders).toEqual(left);
});
