/*
 * Tests the chat's bloc against the development service, whose store the tests read and write
 * directly to play the patient's part. Before each test the doctor is signed in and connected, and
 * two conversations are picked: the one that is opened and another to compare with. open replaces
 * the current bloc by a new one, as if the employee had left the chat and come back. Messages and
 * receipts arrive asynchronously, so they are awaited with vi.waitFor.
 */
import { type Conversation, Conversations, unreadIn } from "@service/world/chat/conversations";
import { signInAs, signOut } from "@testing/sign-in";
import { developmentService, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { onlineMessageManager } from "@/base-business/online-message/online-message-manager";
import { session } from "@/base-business/session";
import { Toast } from "@/base-ui/toast/toast";
import { IMMsgType, IMSceneType } from "@/outpatient/data/online/im-codes";
import { ChatMessage, ChatMessageStatus, ChatUser } from "../data/chat-message";
import { ImAgent } from "../data/im-agent";
import { ConversationChatViewBloc } from "./conversation-chat-view-bloc";
import { type ConversationState, FetchDataState } from "./conversation-state";

let store: Conversations;
let chat: Conversation;
let other: Conversation;
/**
 * Set by open and not by beforeEach, so each test has to call open before it uses this.
 */
let bloc: ConversationChatViewBloc;

beforeEach(async () => {
  resetHost();
  await signInAs("doctor");
  onlineMessageManager.init();
  // emit is repeated until it returns true, so that no test begins before the connection is up.
  await vi.waitFor(() => expect(onlineMessageManager.emit("ping", {})).toBe(true));
  store = (await developmentService()).world.store(Conversations);
  const chatWith = (name: string) => store.conversations.find(({ patient }) => patient.name === name)!;
  [chat, other] = [chatWith("孙国强"), chatWith("吴桂芳")];
});
afterEach(async () => {
  bloc.dispose();
  // Undone here too, so that a test which fails midway leaves no spy to the next one.
  vi.restoreAllMocks();
  await signOut();
});

async function open(historyConversationIds: string[] = []): Promise<void> {
  // In the first test there is no bloc yet, hence the question mark.
  bloc?.dispose();
  bloc = new ConversationChatViewBloc({
    conversationId: chat.id,
    imSceneType: IMSceneType.patientConsultation,
    historyConversationIds,
    selfChatUser: new ChatUser({ uid: session.employeeId, otherSide: false }),
    peerChatUser: new ChatUser({ uid: chat.patient.id, otherSide: true }),
  });
  // The directory is set only some time after the constructor, so its presence shows that the bloc
  // has got going.
  await vi.waitFor(() => expect(bloc.currentState.chatMessageCacheDir).toBeDefined());
}
/**
 * Newest first, as in the bloc's state.
 */
const texts = () => bloc.currentState.messages.map(({ text }) => text);
/**
 * Goes into the store directly, past the bloc, so the bloc can learn of it only from the service.
 */
const write = (text: string, conversation = chat) =>
  store.post(conversation, { msgType: IMMsgType.text, body: { text } });
/**
 * Returns the very object given to the bloc, so that a test can watch its status change.
 */
async function send(text: string): Promise<ChatMessage> {
  const message = new ChatMessage({ text, user: bloc.currentState.currentChatUser, createdAt: new Date() });
  await bloc.requestSendMessage(message);
  return message;
}

test("what is shown counts as read, and only what belongs to the conversation is shown", async () => {
  await open();
  // Written first, so that it has had its chance to appear wrongly by the time the second one is
  // shown.
  write("别人的", other);
  write("在吗");
  await vi.waitFor(() => expect(texts()).toEqual(["在吗", "可以请人代取吗？", "我的药快吃完了"]));
  // The other conversation keeps its unread message, so reading one chat doesn't touch the other.
  await vi.waitFor(() => expect([unreadIn(chat), unreadIn(other)]).toEqual([0, 1]));
});

test("a sent message stays one, is read by the patient and can be withdrawn", async () => {
  await open();
  const message = await send("可以");
  // The status passes through unread before the patient's receipt turns it into read.
  await vi.waitFor(() => expect(message.status).toBe(ChatMessageStatus.unread));
  await vi.waitFor(() => expect(message.status).toBe(ChatMessageStatus.read));
  await bloc.requestRevokeMessage(message);
  expect(message.status).toBe(ChatMessageStatus.revoked);
  await vi.waitFor(() => expect(chat.messages.filter(({ isRevoked }) => isRevoked)).toHaveLength(1));
  // A withdrawn message keeps its place and its text in the list, and its echo from the service
  // adds no second one.
  expect(texts().filter((text) => text === "可以")).toHaveLength(1);
});

test("without a connection nothing looks done, and with the next one nothing is missing or twice", async () => {
  const toast = vi.spyOn(Toast, "show").mockResolvedValue(true);
  await open();
  const first = await send("一");
  await vi.waitFor(() => expect(first.status).toBe(ChatMessageStatus.unread));
  onlineMessageManager.disconnect();
  await bloc.requestRevokeMessage(first);
  // The status is as before, and exactly one toast has told the employee.
  expect([first.status, toast.mock.calls.length]).toEqual([ChatMessageStatus.unread, 1]);
  expect((await send("二")).sendFailed).toBe(true);
  // Written while nothing is connected, so it can only come in by catching up later.
  write("错过的");
  // nor is it lost when the employee looks elsewhere meanwhile
  await open();
  // Another object than the one sent above, since the new bloc has read it from what was kept.
  const second = bloc.currentState.messages[0]!;
  expect([second.text, second.sendFailed]).toEqual(["二", true]);

  onlineMessageManager.init();
  // The failed message stays the newest, and the missed one takes its place before it.
  await vi.waitFor(() => expect(texts().slice(0, 3)).toEqual(["二", "错过的", "一"]));
  // Two taps on sending again at the same moment must lead to one message, in the store as well as
  // in the list.
  await Promise.all([bloc.requestSendMessage(second), bloc.requestSendMessage(second)]);
  await vi.waitFor(() => expect(second.status).toBe(ChatMessageStatus.unread));
  expect(chat.messages.filter(({ body }) => body.text === "二")).toHaveLength(1);
  expect(texts().filter((text) => text === "二")).toHaveLength(1);
});

test("what is uploaded only after the employee has left the chat still reaches the patient, or waits there", async () => {
  await open();
  // The sending below goes through this disposed bloc, as it does when an upload ends after the
  // page was closed.
  bloc.dispose();
  await send("图片");
  await vi.waitFor(() => expect(chat.messages.at(-1)!.body.text).toBe("图片"));
  onlineMessageManager.disconnect();
  await send("语音");
  await open();
  // This time the message couldn't go out, so the reopened chat offers it as failed.
  expect(bloc.currentState.messages[0]).toMatchObject({ text: "语音", sendFailed: true });
  expect(texts().filter((text) => text === "图片")).toHaveLength(1);
});

test("a gap in this device's copy is filled in its place", async () => {
  await open();
  bloc.dispose();
  // Swallows one push only: the first message below isn't announced, the second is. The device
  // thus has a later message without the one before it.
  vi.spyOn(store, "push").mockReturnValueOnce();
  write("错过的");
  write("收到的");
  await open();
  await vi.waitFor(() => expect(texts()).toEqual(["收到的", "错过的", "可以请人代取吗？", "我的药快吃完了"]));
});

test("older pages come first, then earlier conversations with their people; a failure can be made up for", async () => {
  const pushes = vi.spyOn(store, "push").mockReturnValue();
  // With the 2 that were there before, this makes 42, none of them pushed, so they have to be
  // loaded as pages.
  for (let index = 0; index < 40; index++) write(String(index));
  pushes.mockRestore();
  await open([other.id]);
  const states: ConversationState[] = [];
  bloc.state.subscribe((state) => states.push(state));
  // Both calls run at once; a page loaded twice would make the count below exceed 42.
  await Promise.all([bloc.requestLoadMore(), bloc.requestLoadMore()]);
  expect([texts().length, bloc.currentState.hasMoreMessage]).toEqual([42, false]);

  // Only the next request fails, so the second attempt gets a real answer.
  vi.spyOn(ImAgent, "getGroupMessageList").mockRejectedValueOnce(new Error("offline"));
  await bloc.requestPreConversionMgs();
  expect(bloc.currentState.loadMsgError).toBeDefined();
  await bloc.requestPreConversionMgs();
  // Just one state announces earlier messages, although there were two attempts. It carries the 42
  // messages that were there before them.
  expect(states.filter((state) => state instanceof FetchDataState)).toMatchObject([{ previousMessageCount: 42 }]);
  // The earlier conversation adds 3 messages to the 42, and none is left to fetch.
  expect([texts().length, bloc.currentState.hasPreConsultation()]).toEqual([45, false]);
  // Names may come later than the messages, hence the waiting; the second oldest message now
  // belongs to the earlier conversation.
  await vi.waitFor(() => expect(bloc.currentState.messages.at(-2)!.user!.name).toBe("苏晓雯"));
});
