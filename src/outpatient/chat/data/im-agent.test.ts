/*
 * Runs `ImAgent` against the test host, which is reset and signed in as a doctor before each test,
 * and checks how emoji in a text are shown. The tests rely on the conversations and replies that
 * the host starts with.
 */
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test } from "vitest";
import { CommonReplyCategoryType, CommonReplyMsgType, IMSceneType, UserType } from "@/outpatient/data/online/im-codes";
import { ImAgent } from "./im-agent";
import { parserIMTextBody } from "./im-text";

beforeEach(async () => {
  resetHost();
  await signInAs("doctor");
});
afterEach(signOut);

test("a conversation is found by its patient and read from any moment", async () => {
  const { patientConsultation, onlineOutpatient } = IMSceneType;
  const { rows } = await ImAgent.getConversationGroupsList(0, undefined, patientConsultation);
  const row = rows!.find(({ unReadCount }) => unReadCount === 2)!;
  expect(row.lastImMessage!.body).toEqual({ text: "可以请人代取吗？" });
  const { id } = (await ImAgent.getAvailableConversation(row.patientId!, patientConsultation))!;
  expect(id).toBe(row.conversationId);
  // The same patient has no conversation in the other scene, so the scene must be part of the
  // lookup.
  expect(await ImAgent.getAvailableConversation(row.patientId!, onlineOutpatient)).toBeUndefined();

  const { messageList } = await ImAgent.getGroupMessageList(id!);
  const [older, newer] = messageList.map(({ id }) => id);
  // The older message's moment, since the list is oldest first.
  const { created } = messageList[0]!;
  const idsOf = async (...range: [Date?, Date?, number?]) =>
    (await ImAgent.getGroupMessageList(id!, ...range)).messageList.map(({ id }) => id);
  // Both bounds are exclusive: beginning at the older message's own time leaves it out.
  expect(await idsOf(created)).toEqual([newer]);
  // One millisecond earlier brings it back, which works only if milliseconds reach the service.
  expect(await idsOf(new Date(created!.getTime() - 1))).toEqual([older, newer]);
  expect(await idsOf(undefined, messageList[1]!.created)).toEqual([older]);
  // A limit cuts from the old end.
  expect(await idsOf(undefined, undefined, 1)).toEqual([newer]);

  const { groupParticipants } = await ImAgent.getConversationDetail(id!);
  expect(groupParticipants).toMatchObject([{ participantId: row.patientId, participantType: UserType.patient }]);
});

test("each employee keeps replies of his own", async () => {
  const { onlineConsultation } = CommonReplyMsgType;
  const { condition } = CommonReplyCategoryType;
  const load = async () =>
    (await ImAgent.getCommonReplayList(onlineConsultation)).find(({ type }) => type === condition)!.commonReplyMsgs!;
  const before = await load();
  // Mixes a reply without an id with a stored one.
  const saved = await ImAgent.updateCommonReplyBatch(onlineConsultation, condition, [
    { content: "睡眠好吗？" },
    before[0]!,
  ]);
  // The new reply gets an id, the stored one keeps its own, and the order stays as sent.
  expect(saved).toEqual([{ id: expect.any(String), content: "睡眠好吗？" }, before[0]]);
  await ImAgent.updateCommonReply(saved[0]!.id!, condition, "睡得好吗？");
  expect((await load()).map(({ content }) => content)).toEqual(["睡得好吗？", before[0]!.content]);
  // A lone space counts as empty.
  await expect(ImAgent.updateCommonReply(saved[0]!.id!, condition, " ")).rejects.toThrow("请填写快捷回复");

  // Another employee still sees the three initial replies, and the doctor's reply can't be reached
  // through its id.
  await signInAs("cashier");
  expect(await load()).toHaveLength(3);
  await expect(ImAgent.updateCommonReply(saved[0]!.id!, condition, "改")).rejects.toThrow("快捷回复不存在");
});

// A known emoji keeps its brackets. An unknown one loses them and starts a new line, so empty
// brackets leave just the line break.
test.each([
  ["", ""],
  ["没有表情", "没有表情"],
  ["谢谢[微笑]", "谢谢[微笑]"],
  ["谢谢[飞吻]", "谢谢\n飞吻"],
  ["[]", "\n"],
  ["[强][飞吻][强]好", "[强]\n飞吻[强]好"],
])("the emoji of %j", (text, shown) => expect(parserIMTextBody(text)).toBe(shown));
