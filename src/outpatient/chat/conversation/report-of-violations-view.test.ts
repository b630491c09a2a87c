import { afterEach, expect, test, vi } from "vitest";
import * as sheets from "@/base-ui/sheet/options-sheet";
import { Toast } from "@/base-ui/toast/toast";
import { IMSceneType } from "@/outpatient/data/online/im-codes";
import { signInAs, signOut } from "../../../../host/testing/sign-in";
import { resetHost } from "../../../../host/testing/toolkit";
import { ChatMessage } from "../data/chat-message";
import { ImAgent } from "../data/im-agent";
import { ReportOfViolationsView } from "./report-of-violations-view";

afterEach(async () => {
  vi.restoreAllMocks();
  await signOut();
});

test("a report has succeeded only once the service has taken it", async () => {
  resetHost();
  await signInAs("doctor");
  const { rows } = await ImAgent.getConversationGroupsList(0, 1, IMSceneType.onlineOutpatient);
  const message = Object.assign(new ChatMessage(), { obj: rows![0]!.lastImMessage });
  const toast = vi.spyOn(Toast, "show").mockResolvedValue(undefined);
  const report = async (chosen: number[] | undefined) => {
    toast.mockClear();
    vi.spyOn(sheets, "showOptionsBottomSheet").mockResolvedValue(chosen);
    await ReportOfViolationsView.show(message);
    return toast.mock.lastCall?.[0];
  };
  expect(await report(undefined)).toBeUndefined();
  expect(await report([0])).toBe("举报成功");
  expect(await report([1])).toBe("举报失败：您已举报过这条消息");
  await signInAs("cashier");
  expect(await report([0])).toBe("举报失败：会话不存在");
});
