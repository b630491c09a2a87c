/*
 * Checks that a draft receives what is being picked on a page above an empty sheet, while the
 * sheet itself stays unchanged. Both rows make the same pick and differ in its answer: undefined
 * must remove the draft, a value must leave it stored.
 */
import { resetHost } from "@testing/toolkit";
import { beforeEach, expect, test, vi } from "vitest";
import { openWork } from "@/base-business/open-work";
import { DisposableTracker } from "@/common-base-module/disposable";
import { DraftKeeper } from "./draft-keeper";

class Sheet {
  lines: string[] = [];
}

beforeEach(() => resetHost());

test.each([
  ["dropped", undefined, 1],
  ["confirmed", ["针刺"], 0],
])("what is picked above a sheet is in its draft until it is %s", async (_, answer, removals) => {
  const page = new DisposableTracker();
  const sheet = new Sheet();
  const save = vi.fn(async (_draft: Sheet) => {});
  const remove = vi.fn(async () => {});
  // With no lines, `draft(false)` gives undefined after a dropped pick, which is what makes the
  // keeper call `remove`.
  const keeper = new DraftKeeper(page, (isWriting) => (isWriting || sheet.lines.length > 0 ? sheet : undefined), save);
  const pick = async () => {
    const picker = openWork.followPage({ hasUnsavedWork: () => true, written: () => ["针刺"] });
    expect(openWork.isAtRisk()).toBe(true);
    // the phone is about to end the application
    await openWork.writeDrafts();
    expect(openWork.isAtRisk()).toBe(false);
    picker.dispose();
    return answer;
  };
  const put = (draft: Sheet, lines: string[]) => void draft.lines.push(...lines);
  expect(await keeper.whileWriting(pick, put, remove)).toBe(answer);
  expect(save.mock.lastCall).toMatchObject([{ lines: ["针刺"] }, expect.anything()]);
  // `put` ran on a copy, and the keeper returns a confirmed answer without putting it into the
  // sheet.
  expect(sheet.lines).toEqual([]);
  expect(remove).toHaveBeenCalledTimes(removals);
  page.closeDisposables();
});
