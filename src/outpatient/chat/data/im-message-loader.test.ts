/*
 * Drives `ImMessageLoader` against the conversation store of the development service. A message
 * can be written to the store alone, as if this device had missed it, or also be handed to the
 * loader as a push. The loader works through a queue, so the tests wait with `settled` before they
 * look at the cached list or at the collected `updates`. A second `start` stands for a restart of
 * the client, which leaves the files but not the memory.
 */
import { type ChatMessage, type Conversation, Conversations } from "@service/world/chat/conversations";
import { signInAs, signOut } from "@testing/sign-in";
import { developmentService, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { IMCtrlMessageType, IMMsgType, IMSceneType } from "@/outpatient/data/online/im-codes";
import { imService } from "@/outpatient/data/online/im-service";
import { ImAgent } from "./im-agent";
import { imCacheManager } from "./im-cache-manager";
import { ImMessageLoader, type MessagePage, type MessageUpdate } from "./im-message-loader";
import { IMMsg } from "./im-msg";

let store: Conversations;
let chat: Conversation;
let loader: ImMessageLoader;
let updates: MessageUpdate[];

beforeEach(async () => {
  resetHost();
  await signInAs("doctor");
  const { world, push } = await developmentService();
  // the tests say themselves what reaches this device
  vi.spyOn(push, "publish").mockReturnValue();
  store = world.store(Conversations);
  chat = store.conversations.find(({ scene }) => scene === IMSceneType.onlineOutpatient)!;
  // Emptied in place, so that `chat` stays the object that the store holds and `post` writes to.
  chat.messages.length = 0;
  // The loader subscribes to the session when it is built, so this comes after the sign-in.
  start();
});
afterEach(async () => {
  // `imService` outlives a test; a loader that stayed subscribed would go on handling the messages
  // of the next one.
  loader.closeDisposables();
  vi.restoreAllMocks();
  await signOut();
});

/** As after a new start of the client: only the files are left. */
function start(): void {
  // Undefined before the first test. Later `afterEach` has closed the loader already, so closing
  // twice must do no harm.
  loader?.closeDisposables();
  loader = new ImMessageLoader();
  updates = [];
  loader.messageUpdateObserver.subscribe((update) => updates.push(update));
}
/**
 * Reaches only the service, since `publish` is mocked: the loader learns of these messages by
 * fetching.
 */
const write = (...texts: (string | number)[]) =>
  texts.map((text) => store.post(chat, { msgType: IMMsgType.text, body: { text: String(text) } }));
/**
 * The push carries the id from the store, by which the loader recognises the message when a fetch
 * brings it again.
 */
const push = (text: string) => {
  const [{ id, body, created }] = write(text) as [ChatMessage];
  imService.allNewMessageObserver.next(IMMsg.fromJson({ id, conversationId: chat.id, body, created }));
};
/**
 * Lists run from newest to oldest, so "b a" means that b came after a.
 */
const textsOf = ({ messageList }: { messageList: IMMsg[] }) => messageList.map(({ body }) => body.text).join(" ");
const open = () => loader.loadHistoryMessages(chat.id);
const refresh = () => loader.loadNewestMessages(chat.id);
/** All jobs before it are done, and so are those that they left. */
const settled = async () => {
  // A refresh queues its integrity check while it runs. With a refresh still waiting, the order is
  // refresh, first open, check, second open, so only the second one sees the result of the check.
  await open();
  return textsOf(await open());
};

test("a long conversation comes page by page, and from this device the next time", async () => {
  write(...Array.from({ length: 70 }, (_, index) => index));
  const pages: MessagePage[] = [await open()];
  // Passing the previous page makes the loader fetch older messages; without it the second call
  // would answer from the cache.
  while (pages.at(-1)!.hasOlder) pages.push(await loader.loadHistoryMessages(chat.id, pages.at(-1)));
  // 70 messages make 30, 30 and 10. The last page is shorter than the limit, which ends the
  // history and so this loop.
  expect(pages.map(({ messageList }) => messageList.length)).toEqual([30, 30, 10]);
  expect(pages[2]!.messageList.at(-1)!.body.text).toBe("0");

  start();
  const service = vi.spyOn(ImAgent, "getGroupMessageList");
  const again = await open();
  // The cache answers with its whole list of 70, not with one page of 30.
  expect([again.messageList.length, again.fromCache, again.hasOlder]).toEqual([70, true, false]);
  // The loader calls `getTime` on `created` and sends it as a bound for fetches, so it has to come
  // out of the file as a date.
  expect(again.messageList[0]!.created).toBeInstanceOf(Date);
  expect(service).not.toHaveBeenCalled();
  write("new");
  expect(textsOf(await refresh())).toBe("new");
});

test("after a failed refresh nothing is lost and nothing comes twice", async () => {
  write("a");
  await open();
  vi.spyOn(ImAgent, "getGroupMessageList").mockRejectedValueOnce(new Error("offline"));
  write("b");
  await expect(refresh()).rejects.toThrow("offline");
  push("c");
  // The failed refresh left a as the `syncMessage`. While that is set, pushes are dropped, because
  // b before c would be missing; c is left for the next refresh.
  expect(await settled()).toBe("a");
  // Not awaited yet, so that d arrives while the refresh is under way. The fetch may or may not
  // include it, hence the optional d in the pattern, but the list must hold it once.
  const refreshed = refresh();
  push("d");
  expect(textsOf(await refreshed)).toMatch(/^(d )?c b$/);
  expect(await settled()).toBe("d c b a");
  expect(updates).toEqual([]);
});

test("a gap is found and filled", async () => {
  write("a");
  await open();
  write("missed");
  // Nothing has failed, so b is put straight on top of a, and the list doesn't show that a message
  // between them is missing.
  push("b");
  expect(await settled()).toBe("b a");
  // The refresh asks only for what came since b. The check after it fetches from the oldest
  // message on, finds three where two are known, and replaces the list.
  await refresh();
  expect(await settled()).toBe("b missed a");
  expect(updates.map((update) => [textsOf(update), update.clearAndReplace])).toEqual([["b missed a", true]]);
});

test("a message withdrawn here, or elsewhere while this device was away, is known to be", async () => {
  write("a", "b");
  const [first, second] = chat.messages as [ChatMessage, ChatMessage];
  await open();
  const control = { conversationId: chat.id, type: IMCtrlMessageType.revoke };
  // An id that isn't in the list must cause no update.
  imService.ctrlMsgObserver.next({ ...control, msgId: "another" });
  imService.ctrlMsgObserver.next({ ...control, msgId: second.id });
  // The service has to agree with the withdrawal, or the check after the later refresh would
  // report b as changed again.
  second.isRevoked = true;
  await settled();
  expect(updates.map(textsOf)).toEqual(["b"]);
  // No control message this time: the check finds the same number of messages but another status,
  // and so reports only a.
  first.isRevoked = true;
  await refresh();
  const { messageList } = await open().then(open);
  expect(messageList.map(({ isRevoked }) => isRevoked)).toEqual([true, true]);
  expect(updates.map(textsOf)).toEqual(["b", "a"]);
});

test("a damaged file counts as none", async () => {
  write("a");
  await open();
  // Only the first parse fails. The file itself stays intact, so the second reading below must
  // find its message again.
  const list = vi.spyOn(JSON, "parse").mockImplementationOnce(() => {
    throw new SyntaxError("damaged");
  });
  expect(await imCacheManager.readConversionMsgList(chat.id)).toBeUndefined();
  list.mockRestore();
  expect((await imCacheManager.readConversionMsgList(chat.id))!.messages).toHaveLength(1);
});
