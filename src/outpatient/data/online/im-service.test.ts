/*
 * Runs the shared `imService` against the development service, signed in as a doctor, and checks
 * what arrives on its observers and what the service has stored. The setup picks a paid
 * consultation with unread messages, whose `conversationId` the tests use, and gathers incoming
 * messages in `heard`, where their order matters. Sending and marking give no promise to await, so
 * the tests poll with `vi.waitFor` until the effect shows.
 */
import { type Conversation, Conversations, unreadIn } from "@service/world/chat/conversations";
import { examplePeople } from "@service/world/people/example-people";
import { signInAs, signOut } from "@testing/sign-in";
import { developmentService, resetHost } from "@testing/toolkit";
import { debounceTime, firstValueFrom, skip } from "rxjs";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { onlineMessageManager } from "@/base-business/online-message/online-message-manager";
import { session } from "@/base-business/session";
import { ImAgent } from "@/outpatient/chat/data/im-agent";
import { type IMCtrlMessage, IMMsg } from "@/outpatient/chat/data/im-msg";
import { OutpatientAgent } from "../outpatient-agent";
import { IMCtrlMessageType, IMCtrlMsgEvent, IMMsgEvent, IMMsgType, IMSceneType } from "./im-codes";
import { imService } from "./im-service";

const { onlineOutpatient, patientConsultation } = IMSceneType;
const heard: IMMsg[] = [];
let conversationId: string;

beforeEach(async () => {
  resetHost();
  // The array is a constant shared by the tests, so it is emptied in place; the tests count its
  // entries from zero.
  heard.length = 0;
  const subscription = imService.allNewMessageObserver.subscribe((message) => heard.push(message));
  await signInAs("doctor");
  const { rows } = await ImAgent.getConversationGroupsList(0, undefined, onlineOutpatient);
  conversationId = rows!.find(({ unReadCount }) => unReadCount)!.conversationId!;
  // `emit` answers false until the connection is up, and whatever is sent before that is lost. So
  // no test may start until a ping gets through.
  await vi.waitFor(() => expect(onlineMessageManager.emit("ping", {})).toBe(true));
  // Vitest runs a returned function as cleanup after the test. Without it the listener would stay
  // on the shared `imService`, and the next test would find each message in `heard` twice.
  return () => subscription.unsubscribe();
});
afterEach(async () => {
  vi.restoreAllMocks();
  await signOut();
});

/**
 * Returns the message as it was written, without an id from the service, so that it can be
 * compared with the one that comes back. The text doubles as sequence id unless a test needs a
 * particular one.
 */
const write = (text: string, sequenceId = text) => {
  const members = { conversationId, fromUserId: session.employeeId, sequenceId, msgType: IMMsgType.text };
  const message = IMMsg.fromJson({ ...members, body: { text } });
  imService.sendMessage(message);
  return message;
};

test("a sent message is returned by the service, and the patient answers", async () => {
  const sent = write("有没有发烧？");
  // The first message heard is the doctor's own, because `allNewMessageObserver` also emits what
  // this device has sent. The patient's answer follows as the second.
  await vi.waitFor(() => expect(heard).toHaveLength(1));
  expect(heard[0]!.equalIgnoreMsgId(sent)).toBe(true);
  expect(heard[0]).toMatchObject({ fromUserId: examplePeople.doctor.id, created: expect.any(Date) });
  await vi.waitFor(() => expect(heard).toHaveLength(2));
  expect(heard[1]).toMatchObject({ conversationId, body: { text: "刚量过，36.8℃，没有发烧" } });
  // Shows that the comparison really tells messages apart and doesn't simply hold for any two of
  // the same chat.
  expect(heard[1]!.equalIgnoreMsgId(sent)).toBe(false);
});

test("a questionnaire is returned filled in, and the end of a consultation is shown in its chat", async () => {
  const { id: sheetId, consultationSheet } = (await OutpatientAgent.getOutpatientDetailByConversionId(conversationId))!;
  const { id } = (await OutpatientAgent.sendConsultationQuestion(consultationSheet!.id!, "question-form-women"))!;
  await vi.waitFor(() => expect(heard).toHaveLength(2));
  // Both entries are versions of one message: the service sends it again under the same id when
  // the patient has filled in the form, and its status goes from 0 to 1.
  const [empty, filled] = heard as [IMMsg, IMMsg];
  expect([empty.id, empty.body.status, filled.body.status]).toEqual([filled.id, 0, 1]);
  expect((await OutpatientAgent.getConsultationQuestion(id!))!.formDataDetail!.values).toMatchObject({
    "question-form-women-2": { formatValue: "28" },
  });
  await OutpatientAgent.finishConsultation(sheetId!);
  // Until the third message arrives, `heard[2]` is undefined and the access throws, which
  // `vi.waitFor` treats as a reason to try again.
  await vi.waitFor(() => expect(heard[2]!.msgType).toBe(IMMsgType.conversionFinish));
});

test("messages that were read don't count as unread any more", async () => {
  // The 0 is no count, it merely asks for a new one. The request follows after a pause of 200 ms,
  // so the result has to be waited for.
  imService.unReadMsgUpdateTrigger.next(0);
  await vi.waitFor(() => expect(imService.unReadOnlineOutpatientMsgObserver.value).toBe(2));
  const message = (await ImAgent.getGroupMessageList(conversationId)).messageList.at(-1)!;
  const read: IMCtrlMessage[] = [];
  const subscription = imService.markAsReadObserver.subscribe((control) => read.push(control));
  // Reading one message takes the count from 2 to 1, and reading the whole conversation then takes
  // it to 0.
  imService.markAsRead(conversationId, session.employeeId!, message.id!, onlineOutpatient);
  await vi.waitFor(() => expect(imService.unReadOnlineOutpatientMsgObserver.value).toBe(1));
  imService.markAllAsRead(conversationId, session.employeeId!, onlineOutpatient);
  await vi.waitFor(() => expect(imService.unReadOnlineOutpatientMsgObserver.value).toBe(0));
  subscription.unsubscribe();
  // There is a single entry because `markAllAsRead` reports through `allReadObserver` instead.
  expect(read).toMatchObject([{ type: IMCtrlMessageType.read, msgId: message.id }]);
  // The two types of conversation are counted separately, so reading the consultation leaves the
  // patients' other questions unread.
  expect(await imService.getUnReadMsg(patientConsultation)).toBeGreaterThan(0);
});

// Two ways in which the count must be corrected though `imService` marked nothing itself: the
// service reports that all was read, or the connection returns and no such report came. Either one
// makes `imService` ask for the count again.
test.each<[string, (store: Conversations, chat: Conversation) => void]>([
  ["on another device", (store, chat) => store.tell(chat, { conversationId, type: IMCtrlMessageType.allRead })],
  ["while the connection was lost", () => onlineMessageManager.reconnectedObserver.next()],
])("what was read %s no longer waits either", async (_when, tell) => {
  imService.unReadMsgUpdateTrigger.next(0);
  // `skip(1)` passes over the value that a BehaviorSubject emits on subscription, and 400 ms of
  // silence outlast the pause of 200 ms before a request. Otherwise a count still on its way could
  // bring the 0 expected below, and the test would pass without `tell`.
  await firstValueFrom(imService.unReadOnlineOutpatientMsgObserver.pipe(skip(1), debounceTime(400)));
  expect(imService.unReadOnlineOutpatientMsgObserver.value).toBe(2);
  const store = (await developmentService()).world.store(Conversations);
  const chat = store.conversations.find(({ id }) => id === conversationId)!;
  // Changes the stored messages directly, which sends no event, so the client still shows 2 until
  // `tell` runs.
  for (const message of chat.messages) message.isRead = true;
  tell(store, chat);
  await vi.waitFor(() => expect(imService.unReadOnlineOutpatientMsgObserver.value).toBe(0));
});

test("only the sender can withdraw a message, and his device is notified once", async () => {
  const controls: IMCtrlMessage[] = [];
  const subscription = imService.ctrlMsgObserver.subscribe((control) => controls.push(control));
  write("写错了", "17");
  await vi.waitFor(() => expect(heard).toHaveLength(1));
  const patientMessage = (await ImAgent.getGroupMessageList(conversationId)).messageList[1]!.id;
  imService.revokeMessage(conversationId, session.employeeId!, patientMessage!);
  imService.revokeMessage(conversationId, session.employeeId!, heard[0]!.id!, "17");
  // The service leaves the patient's message as it is and withdraws the doctor's own.
  await vi.waitFor(async () => {
    const messages = await ImAgent.getMessagesByIds(conversationId, [patientMessage!, heard[0]!.id!]);
    expect(messages.map(({ isRevoked }) => isRevoked)).toEqual([false, true]);
  });
  subscription.unsubscribe();
  // The first control has the default sequence id, the current time in milliseconds with its 13
  // digits; the second has the "17" passed in. A further entry would mean that the service had
  // also notified the device that withdrew the message.
  expect(controls.map(({ sequenceId }) => sequenceId)).toEqual([expect.stringMatching(/^\d{13}$/), "17"]);
});

test("colleagues can't read or write in a doctor's consultation", async () => {
  await signInAs("cashier");
  // The cashier needs a working connection too, or the chat would stay unchanged merely because
  // nothing was sent.
  await vi.waitFor(() => expect(onlineMessageManager.emit("ping", {})).toBe(true));
  await expect(ImAgent.getGroupMessageList(conversationId)).rejects.toThrow("会话不存在");
  // Emits directly, without `imService`, to show that the service itself refuses the message and
  // the request to mark all as read. The chat keeps its 3 messages, 2 of them unread.
  onlineMessageManager.emit(IMMsgEvent, { conversationId, msgType: IMMsgType.text, body: { text: "？" } });
  onlineMessageManager.emit(IMCtrlMsgEvent, { conversationId, type: IMCtrlMessageType.allRead });
  const { conversations } = (await developmentService()).world.store(Conversations);
  const chat = conversations.find(({ id }) => id === conversationId)!;
  expect(unreadIn(chat)).toBe(2);
  expect(chat.messages).toHaveLength(3);
});

test("there are no unread messages while nobody is signed in", async () => {
  await signOut();
  // Without an employee the method answers 0 before it makes any request.
  expect(await imService.getUnReadMsg(onlineOutpatient)).toBe(0);
});
