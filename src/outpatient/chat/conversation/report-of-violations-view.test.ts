/*
 * Runs the report sheet with spies in place of the sheet and the toast.
 */
import { hostCalls } from "@testing/toolkit";
import { afterEach, expect, test, vi } from "vitest";
import * as sheets from "@/base-ui/sheet/options-sheet";
import { Toast } from "@/base-ui/toast/toast";
import { ReportOfViolationsView } from "./report-of-violations-view";

afterEach(() => vi.restoreAllMocks());

test("a report thanks for its reason and goes nowhere; without a reason nothing happens", async () => {
  const toast = vi.spyOn(Toast, "show").mockResolvedValue(undefined);
  // Undefined is the answer of a sheet without a choice.
  const choice = vi.spyOn(sheets, "showOptionsBottomSheet").mockResolvedValue(undefined);
  await ReportOfViolationsView.show();
  expect(toast).not.toHaveBeenCalled();
  // Index 0 is falsy yet a real choice, so `show` must compare with undefined.
  choice.mockResolvedValue([0]);
  await ReportOfViolationsView.show();
  expect(toast.mock.calls).toEqual([["举报成功", { success: true }]]);
  // Covers both runs.
  expect(hostCalls).toEqual([]);
});
