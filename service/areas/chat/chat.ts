/*
 * Lets staff read their chats with patients and keep ready-made replies over HTTP, while `listen`
 * handles what their devices push. Both sides find conversations through `conversationOf`, so the
 * same limits on staff and clinic hold for reading and writing. Pushed events post messages, mark
 * them as read or revoke them, and the store then passes the change on.
 */
import { isValid, parse } from "date-fns";
import {
  type CommonReplyMsgType,
  IMCtrlMessageType,
  IMCtrlMsgEvent,
  IMMsgEvent,
  IMMsgType,
  IMSceneType,
  UserType,
} from "../../../src/outpatient/data/online/im-codes";
import { area, body, found, type Json, ok, page, requiredText, type ServiceContext, ServiceError } from "../../http";
import { newId } from "../../ids";
import { CommonReplies, type ReplyCategory } from "../../world/chat/common-replies";
import { type Conversation, Conversations, messageRecord, unreadIn } from "../../world/chat/conversations";
import { OnlineConsultations } from "../../world/chat/online-consultations";
import { PlayedPatients } from "../../world/chat/played-patients";
import { isManager } from "../../world/people/people";
import type { Session } from "../../world/people/sessions";
import type { World } from "../../world/world";

/** Chats with patients, and the ready-made replies for them. */
export function chat(world: World) {
  const store = world.store(Conversations);
  const replies = world.store(CommonReplies);
  /** A conversation of the employee. Managers may answer all conversations of their clinic in place of the doctors. */
  const conversationOf = ({ member, clinic }: Session, id: unknown) => {
    // A pushed id can be of any type. It is turned into text for the manager's lookup, while
    // others match it strictly among their own conversations.
    const conversation = isManager(member) ? store.find(String(id)) : store.of(member).find((one) => one.id === id);
    // Managers search beyond their own conversations, so this comparison is what keeps them within
    // the session's clinic.
    return conversation?.clinic === clinic ? conversation : undefined;
  };
  const requested = (c: ServiceContext, id: string | undefined) =>
    found(conversationOf(c.var.session, id), "会话不存在");
  const employeeId = (c: ServiceContext) => c.var.session.employee.id;

  // Building the area also registers the push handlers, which share its lookup.
  listen(world, conversationOf);

  return area()
    .get("/im/message/unRead/view", (c) =>
      ok(c, { unReadMessageCount: store.unreadOf(c.var.session.member, Number(c.req.query("sceneType"))) }),
    )
    .get("/im/group/message/list", (c) => {
      const conversation = requested(c, c.req.query("conversationId"));
      // Fetching the list records the employee as a reader, even if no message falls within the
      // range.
      conversation.readers = new Set(conversation.readers).add(c.var.session.employee);
      const begin = momentOf(c.req.query("beginDate"));
      const end = momentOf(c.req.query("endDate"));
      const limit = Number(c.req.query("limit") ?? 30);
      // Both bounds are exclusive. A client can pass the time of the oldest message it holds as
      // the end and get earlier ones without that message again.
      const all = conversation.messages.filter(({ created }) => (!begin || created > begin) && (!end || created < end));
      // Takes the newest messages of the range. The check for 0 is needed because `slice(-0)`
      // would return the whole list.
      const messages = limit > 0 ? all.slice(-limit) : [];
      return ok(c, { limit, messageList: messages.map((message) => messageRecord(conversation, message)) });
    })
    .post("/im/:conversationId/message/by-msg-ids", async (c) => {
      const conversation = requested(c, c.req.param("conversationId"));
      const { msgIds = [] } = await body(c);
      // The result follows the order of the conversation, not of the ids, and unknown ids are left
      // out.
      const messages = conversation.messages.filter(({ id }) => msgIds.includes(id));
      return ok(c, { messageList: messages.map((message) => messageRecord(conversation, message)) });
    })
    .get("/im/conversation/groups/list", (c) => {
      const all = store
        .of(c.var.session.member, Number(c.req.query("sceneType")))
        .filter(({ messages }) => messages.length > 0);
      // Sorts by the time of the last message, so a conversation moves up when something is
      // written in it.
      const newest = ({ messages }: Conversation) => messages.at(-1)?.created.getTime() ?? 0;
      const { items, ...rest } = page(
        c,
        all.sort((one, other) => newest(other) - newest(one)),
        100,
      );
      return ok(c, { rows: items.map(groupRecord), ...rest });
    })
    .get("/im/conversation/available/by-participantId", (c) => {
      const { participantId, sceneType } = c.req.query();
      const open = store
        .of(c.var.session.member, Number(sceneType))
        .find(({ patient }) => patient.id === participantId);
      // Having no conversation with this patient is a normal answer here, so it gives null and not
      // an error.
      return ok(c, open ? detailRecord(open) : null);
    })
    .get("/im/conversation/:conversationId", (c) => ok(c, detailRecord(requested(c, c.req.param("conversationId")))))
    .get("/im/common/reply/message/list", (c) => {
      const categories = found(replies.of(employeeId(c), Number(c.req.query("type"))), "快捷回复不存在");
      return ok(c, { result: categories.map(categoryRecord) });
    })
    .put("/im/common/reply/message/list/batch", async (c) => {
      const { type, subType, replyMsgList } = await body(c);
      const categories = replies.of(employeeId(c), type as CommonReplyMsgType);
      const category = found(
        categories?.find((one) => one.type === subType),
        "快捷回复分类不存在",
      );
      if (!Array.isArray(replyMsgList)) throw new ServiceError(400, "请填写快捷回复");
      // The sent list replaces the whole category, so replies missing from it are removed. An id
      // is kept if this category already has it; otherwise a new one is made. The assignment
      // happens after all entries are checked, so one without content leaves the old list intact.
      category.replies = replyMsgList.map(({ id, content }: Json) => ({
        id: category.replies.some((reply) => reply.id === id) ? id : newId(),
        content: requiredText(content, "请填写快捷回复"),
      }));
      return ok(c, { result: category.replies });
    })
    .put("/im/common/reply/message/:msgId", async (c) => {
      const reply = found(replies.find(employeeId(c), c.req.param("msgId")), "快捷回复不存在");
      // The text is checked before the assignment, so a refused edit leaves the stored reply
      // unchanged.
      reply.content = requiredText((await body(c)).content, "请填写快捷回复");
      return ok(c, reply);
    });
}

/** The types of messages that employees can write, with the member that holds the content. */
const writtenKinds = new Map([
  [IMMsgType.text, "text"],
  [IMMsgType.image, "imageUrl"],
  [IMMsgType.audio, "audioUrl"],
]);

/** Handles messages from the staff's devices. The sender is taken from the connection, not from the message. */
function listen(world: World, conversationOf: (session: Session, id: unknown) => Conversation | undefined): void {
  const store = world.store(Conversations);

  world.push.on(IMMsgEvent, (data, sender) => {
    const { conversationId, msgType, body: content, sequenceId } = (data ?? {}) as Json;
    const conversation = conversationOf(sender, conversationId);
    // Picks the member that holds the content for this type: `imageUrl` for an image, for
    // instance. A type that isn't in the map gives false, which the next line rejects.
    const written = writtenKinds.has(msgType) && content?.[writtenKinds.get(msgType)!];
    // Unusable messages are dropped without an answer to the device.
    if (!conversation || typeof written !== "string" || !written) return;
    // the device sent it again because it didn't get the answer
    const known = conversation.messages.find((one) => one.from === sender.employee && one.sequenceId === sequenceId);
    // Pushes the stored message once more, so the device gets its answer without a second copy in
    // the conversation.
    if (known) return store.push(conversation, known);
    const isPaid = conversation.scene === IMSceneType.onlineOutpatient;
    // Stands after the check for repeats, so a message that was already accepted is still answered
    // when the consultation takes no more.
    if (isPaid && !world.store(OnlineConsultations).takesMessage(conversation)) return;
    store.post(conversation, {
      from: sender.employee,
      msgType,
      body: content,
      ...(typeof sequenceId === "string" && { sequenceId }),
    });
    world.store(PlayedPatients).answer(conversation);
  });

  world.push.on(IMCtrlMsgEvent, (data, sender) => {
    const control = (data ?? {}) as Json;
    const conversation = conversationOf(sender, control.conversationId);
    if (!conversation) return;
    const message = conversation.messages.find(({ id }) => id === control.msgId);
    // what a manager looks at still waits for the doctor
    const isReader = !conversation.doctor || conversation.doctor === sender.employee;
    // Revoking is exempt, so that managers can take back what they wrote in a doctor's
    // conversation.
    if (control.type !== IMCtrlMessageType.revoke && !isReader) return;
    // Read marks go to messages without `from`, which are the patient's, and revoking needs the
    // sender's own message. Whatever matches no branch returns, so others aren't told of a control
    // that was refused.
    if (control.type === IMCtrlMessageType.allRead) {
      for (const one of conversation.messages) if (!one.from) one.isRead = true;
    } else if (control.type === IMCtrlMessageType.read && message && !message.from) message.isRead = true;
    else if (control.type === IMCtrlMessageType.revoke && message?.from === sender.employee) message.isRevoked = true;
    else return;
    // The sender's id is written after the spread, so it replaces one that the device may have put
    // into the control.
    store.tell(conversation, { ...control, fromUserId: sender.employee.id }, sender.token);
  });
}

/** The client's local time, its milliseconds as a plain number: 7, not 007. */
function momentOf(text: string | undefined): Date | undefined {
  if (!text) return undefined;
  // "10:00:00.7" splits into the seconds and "7", which adds 7 milliseconds; read as a decimal
  // fraction it would be 700. Without a dot nothing is added.
  const [seconds = "", milliseconds = "0"] = text.split(".");
  const moment = parse(seconds, "yyyy-MM-dd HH:mm:ss", new Date(0));
  // A missing time means no bound, but an unreadable one is refused, so that it can't silently
  // widen the range.
  if (!isValid(moment)) throw new ServiceError(400, "时间格式不正确");
  return new Date(moment.getTime() + Number(milliseconds));
}

const categoryRecord = ({ type, replies }: ReplyCategory) => ({ type, commonReplyMsgs: replies });

function groupRecord(conversation: Conversation): Json {
  const { id: conversationId, clinic, patient, messages } = conversation;
  const last = messages.at(-1);
  return {
    conversationId,
    clinicId: clinic.clinicId,
    patientId: patient.id,
    patientName: patient.name,
    unReadCount: unreadIn(conversation),
    lastImMessage: last && messageRecord(conversation, last),
  };
}

/** A conversation with its members: the patient, the doctor and other employees who wrote in it. */
function detailRecord({ id, clinic, patient, doctor, messages }: Conversation): Json {
  // The set lists each employee once, with the doctor first. Patients' messages have no `from`,
  // and a conversation may have no doctor, so undefined entries are filtered out.
  const staff = new Set([doctor, ...messages.map(({ from }) => from)].filter((one) => one !== undefined));
  // `created` is the time of the first message, undefined in an empty conversation. All staff are
  // listed with the doctor's type, including managers who answered in the doctor's place.
  return {
    id,
    created: messages[0]?.created,
    fromUserId: patient.id,
    fromUserTypes: UserType.patient,
    toUserId: doctor?.id,
    toUserType: UserType.doctor,
    chainId: clinic.chainId,
    groupParticipants: [
      { participantId: patient.id, participantType: UserType.patient, name: patient.name },
      ...[...staff].map(({ id: participantId, name }) => ({ participantId, participantType: UserType.doctor, name })),
    ],
  };
}
