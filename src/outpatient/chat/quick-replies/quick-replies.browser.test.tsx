/*
 * Plays one whole visit to the quick replies: open the sheet, go to the management page, add a
 * reply whose first save fails, save it again and choose it. The `ImAgent` calls that fetch and
 * store replies are replaced, while the sheet, page, bloc and dialog run as they are.
 */
import { View } from "@host";
import { draw } from "@testing/draw";
import { quiet } from "@testing/user";
import { beforeEach, expect, test, vi } from "vitest";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { TextInputSurfaces } from "@/base-ui/text-input/text-input-surfaces";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { CommonReplyCategoryType, CommonReplyMsgType } from "@/outpatient/data/online/im-codes";
import { CommonReplyCategory } from "../data/common-reply";
import { ImAgent } from "../data/im-agent";
import { QuickReplayBottomSheet } from "./quick-replay-bottom-sheet";

let screen: HTMLElement;

beforeEach(() => {
  screen = draw(
    <View style={{ flex: 1 }}>
      <KIVNavigator initialRoute={{ page: <View style={{ flex: 1 }} /> }} />
      <TextInputSurfaces />
    </View>,
  );
  const { common, condition } = CommonReplyCategoryType;
  vi.spyOn(ImAgent, "getCommonReplayList").mockResolvedValue(
    [
      { type: common, commonReplyMsgs: [{ id: "1", content: "您好" }] },
      { type: condition, commonReplyMsgs: [{ id: "2", content: "多久了？" }] },
    ].map((category) => JsonMapper.deserialize(CommonReplyCategory, category)),
  );
  // Vitest runs a function returned from `beforeEach` after the test, so the spies don't outlive
  // it.
  return () => vi.restoreAllMocks();
});

/**
 * Looks only at elements without children, because `textContent` of their ancestors can be the
 * same text and would be found too.
 */
const find = (text: string) =>
  [...screen.querySelectorAll<HTMLElement>("*")].filter((one) => !one.children.length && one.textContent === text);
const tap = async (text: string) => {
  await expect.poll(() => find(text).length).toBeGreaterThan(0);
  // quicker taps count as one
  await quiet();
  // The same text can be on a page and in the dialog above it, as with category names. The last
  // match in document order is taken to reach the one opened later.
  find(text).at(-1)!.click();
};

test("a reply that was just added can be chosen; one that couldn't be saved stays in its dialog", async () => {
  const save = vi.spyOn(ImAgent, "updateCommonReplyBatch");
  // The queued rejection is used up by the first call; later calls get the implementation below.
  save.mockRejectedValueOnce(new Error("offline"));
  // Spreading the message last keeps an id it already has, so only the new reply gets its index as
  // id, here "1".
  save.mockImplementation(async (_type, _subType, messages) =>
    messages.map((message, index) => ({ id: String(index), ...message })),
  );
  // Not awaited yet, since it resolves only when a reply is chosen at the end.
  const answer = QuickReplayBottomSheet.show(CommonReplyMsgType.onlineConsultation);
  await tap("管理快捷回复");
  await tap("新增快捷回复");
  await expect.poll(() => screen.querySelector("textarea")).toBeTruthy();
  await tap("询问病情");
  const input = screen.querySelector("textarea")!;
  input.value = "发烧吗？";
  // Setting `value` from a script fires no event, so the dialog would not learn of the text
  // without this.
  input.dispatchEvent(new InputEvent("input", { bubbles: true }));
  await tap("保存");
  await expect.poll(() => save.mock.calls.length).toBe(1);
  expect(screen.querySelector("textarea")!.value).toBe("发烧吗？");
  await tap("保存");
  await expect.poll(() => screen.querySelector("textarea")).toBeNull();
  expect(save.mock.calls[1]).toEqual([
    CommonReplyMsgType.onlineConsultation,
    CommonReplyCategoryType.condition,
    [{ id: "2", content: "多久了？" }, { content: "发烧吗？" }],
  ]);
  await expect.poll(() => find("发烧吗？").length).toBe(1);

  // Back on the sheet, the added reply must be on offer there too.
  await KIVNavigator.pop();
  await tap("询问病情");
  await tap("发烧吗？");
  expect(await answer).toBe("发烧吗？");
});
