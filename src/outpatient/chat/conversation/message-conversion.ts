/*
 * Translates between the records of the messaging service and what the chat shows, in both
 * directions, and turns participants into chat users. Incoming records become bubbles that keep a
 * link to their record; messages written here become records without an id, which is how the rest
 * of the chat recognises them as unconfirmed. The functions keep no state.
 */
import { UUIDGen } from "@/common-base-module/uuid";
import { IMMsgType, UserType } from "@/outpatient/data/online/im-codes";
import { ChatMessage, type ChatMessageOptions, type ChatUser } from "../data/chat-message";
import type { IMGroupParticipant } from "../data/im-conversation";
import { IMMsg } from "../data/im-msg";
import type { IMMsgAudioBody, IMMsgImageBody, IMMsgTextBody } from "../data/im-msg-bodies";

/** Converts messages of kinds that only one page knows. For undefined, the chat shows an ordinary bubble. */
export type MsgConverter = (message: IMMsg, user: ChatUser) => ChatMessage | undefined;

export function toChatMessage(obj: IMMsg, user: ChatUser, converter?: MsgConverter): ChatMessage {
  const message = converter?.(obj, user) ?? new ChatMessage(bubbleOf(obj));
  // The converter's own values win; only what it left open is filled in. `obj` is set in any case,
  // because withdrawing and confirming a message depend on it.
  message.id ??= obj.id;
  message.user ??= user;
  message.createdAt ??= obj.created;
  message.obj = obj;
  return message;
}

function bubbleOf({ msgType, body }: IMMsg): ChatMessageOptions {
  const {
    text,
    imageUrl,
    width,
    height,
    audioUrl,
    duration = 0,
  }: IMMsgTextBody & IMMsgImageBody & IMMsgAudioBody = body ?? {};
  if (msgType === IMMsgType.text) return { text };
  // Without an address there is nothing to show, so such an image, like such a recording, ends at
  // the notice below. A size needs both numbers: a width of 0 with a height of 300 counts as
  // unknown.
  if (msgType === IMMsgType.image && imageUrl)
    return { image: imageUrl, imageSize: width && height ? { width, height } : undefined };
  if (msgType === IMMsgType.audio && audioUrl) return { audio: { url: audioUrl, duration } };
  // shown instead of left out, because it counts as unread
  return { text: "【暂不支持查看此消息】" };
}

/** Converts a message written on this device for the service. */
export function toIMMsg(
  { text, image, imageSize, audio, user, createdAt }: ChatMessage,
  conversationId: string,
): IMMsg {
  // The order decides: an image comes before a recording, and text is what remains, so the empty
  // text of a picture does no harm.
  const content = image
    ? { msgType: IMMsgType.image, body: { imageUrl: image, ...imageSize } }
    : audio
      ? { msgType: IMMsgType.audio, body: { audioUrl: audio.url, duration: audio.duration } }
      : { msgType: IMMsgType.text, body: { text } };
  // The `sequenceId` is made once per message. Sending again reuses the finished record and so
  // keeps it.
  const sender = { conversationId, fromUserId: user?.uid, sequenceId: UUIDGen.generate(), created: createdAt };
  return Object.assign(new IMMsg(), sender, content);
}

export function chatUserFields(participant: IMGroupParticipant): Partial<ChatUser> {
  // Whoever isn't marked as a patient, even with no type at all, counts as one of the employee's
  // side.
  const otherSide = participant.participantType === UserType.patient;
  return {
    uid: participant.participantId,
    name: participant.name ?? participant.wxNickName ?? "",
    avatar: participant.headImgUrl,
    avatarPlaceHolder: otherSide ? "user_avatar_male" : "avatar_doctor",
    otherSide,
  };
}
