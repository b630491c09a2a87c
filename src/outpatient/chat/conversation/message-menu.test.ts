/*
 * Checks `menuOf` alone, without drawing anything: each row gives a message, what the page allows,
 * and the titles expected in their order.
 */
import { expect, test } from "vitest";
import { ChatMessage, type ChatMessageOptions, ChatUser } from "../data/chat-message";
import { IMMsg } from "../data/im-msg";
import { type MessageActions, menuOf } from "./message-menu";

const user = new ChatUser({ uid: "me" });
const patient = new ChatUser({ uid: "patient", otherSide: true });
const nothing = () => {};

// The colleague's recording gets no entry: it has neither text nor image, and it isn't the
// employee's own.
test.each<[ChatMessageOptions, Partial<MessageActions>, string]>([
  [{ text: "好", user }, {}, "复制 撤回"],
  [{ text: "好", user }, { isFinish: true }, "复制"],
  [{ text: "好", user: patient }, {}, "复制 举报"],
  [{ image: "a.png", user: patient }, {}, "保存图片"],
  [{ image: "a.png", user }, { onAddImageToMedicalRecord: nothing }, "添加到病历 保存图片 撤回"],
  [{ audio: { url: "a.webm", duration: 2 }, user: new ChatUser({ uid: "colleague" }) }, {}, ""],
])("the menu offers only what would work: %#", (content, page, titles) => {
  // The id marks the message as known to the service, so 撤回 is possible.
  const message = Object.assign(new ChatMessage(content), { obj: IMMsg.fromJson({ id: "1" }) });
  // `page` comes last, so that a row can override the defaults.
  const actions = { user, onRevokeMessage: nothing, onRedoRevokeMessage: nothing, onResendMessage: nothing, ...page };
  expect(
    menuOf(message, actions)
      .map(({ title }) => title)
      .join(" "),
  ).toBe(titles);
});
