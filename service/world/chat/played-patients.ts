/*
 * Plays the patient's side of a chat: replies to staff messages, fills in questionnaires and
 * confirms plans. The public methods return at once and do their work in a timer, so callers see
 * the results only after the delay, two of them through a callback. Replies come from a list of
 * patterns, and messages are changed or added through the Conversations store so that the chat
 * hears of them.
 */
import { subDays } from "date-fns";
import { IMCtrlMessageType, IMMsgType, QuestionStatus } from "../../../src/outpatient/data/online/im-codes";
import { toDay } from "../../dates";
import type { Json } from "../../http";
import { tonguePicture } from "../patients/example-photos";
import type { World } from "../world";
import { type ChatMessage, type Conversation, Conversations } from "./conversations";
import type { PatientQuestion } from "./online-consultations";

/** The time in which a simulated patient reads and answers. */
const answerTime = 2000;

/**
 * A constant of its own because write compares the matched pattern with it by identity to decide
 * whether a picture follows.
 */
const asksForPhoto = /照片|图片|拍/;

/**
 * The first match wins, so specific topics come before general ones. "对什么药过敏吗？" is answered as a
 * question about allergies, although the patterns for medicine and for questions fit it too.
 */
const answers: [question: RegExp, answer: string][] = [
  [/体温|发烧|发热/, "刚量过，36.8℃，没有发烧"],
  [/过敏/, "对青霉素过敏，别的没有"],
  [/多久|几天|什么时候开始/, "大概有三四天了"],
  [asksForPhoto, "好的，刚拍了一张"],
  [/复诊|预约|来院|过来/, "好的，我明天上午过来可以吗？"],
  [/药/, "好的，我按您说的吃药"],
  [/[吗么?？]/, "有一点，主要是晚上比较明显"],
];

/** Simulated patients who answer messages, so that one person can try out a chat. */
export class PlayedPatients {
  /**
   * Conversations with a reply already on its way; further messages don't start a second timer.
   */
  private readonly writing = new Set<Conversation>();

  constructor(private readonly world: World) {}

  /** Answers once for all messages that the staff writes in the meantime. */
  answer(conversation: Conversation): void {
    if (this.writing.has(conversation)) return;
    this.writing.add(conversation);
    later(() => {
      // Released before writing, so that a failure in write can't block later replies.
      this.writing.delete(conversation);
      this.write(conversation);
    });
  }

  /** Answers a questionnaire. */
  fillIn(conversation: Conversation, message: ChatMessage, question: PatientQuestion, then: () => void): void {
    later(() => {
      const components: Json[] = question.formDetail.components;
      const answered = components.map((component) => [component._id, this.answerTo(component)] as const);
      // Drops empty answers, so picture questions get no entry.
      question.answers = Object.fromEntries(answered.filter(([, answer]) => answer));
      message.body = { ...message.body, status: QuestionStatus.filled };
      this.world.store(Conversations).push(conversation, message);
      // Comes last because the caller works out the new status from the answers set above.
      then();
    });
  }

  /** Agrees to what the doctor has ordered. */
  confirm(conversation: Conversation, plan: ChatMessage, then: () => void): void {
    later(() => {
      plan.body = { ...plan.body, isConfirmed: true };
      this.world.store(Conversations).push(conversation, plan);
      then();
    });
  }

  /** The answer to a question; empty for pictures. */
  private answerTo({ kind, options }: Json): string {
    // Picks the first choice, such as "没有" for the fever question.
    if (options) return options[0].value;
    if (kind === "FormNumber") return "28";
    if (kind === "FormDate") return toDay(subDays(this.world.now(), 12));
    return kind === "FormImage" ? "" : "这两天好一些了";
  }

  private write(conversation: Conversation): void {
    const question = conversation.messages.findLast(({ from, isRevoked }) => from && !isRevoked);
    // withdrawn before anybody saw it
    if (!question || question.isRead) return;
    // Marking them read also keeps the same messages from being answered twice.
    for (const message of conversation.messages) if (message.from) message.isRead = true;
    const store = this.world.store(Conversations);
    const { id: conversationId, patient } = conversation;
    store.tell(conversation, { conversationId, type: IMCtrlMessageType.allRead, fromUserId: patient.id });
    // Messages without text fit no pattern and get the closing thanks.
    const [heard, text] = answers.find(([asked]) => asked.test(question.body.text ?? "")) ?? [
      undefined,
      "好的，谢谢医生",
    ];
    store.post(conversation, { msgType: IMMsgType.text, body: { text } });
    if (heard !== asksForPhoto) return;
    const photo = { imageUrl: tonguePicture(this.world), width: 300, height: 300 };
    store.post(conversation, { msgType: IMMsgType.image, body: photo });
  }
}

function later(step: () => void): void {
  const timer: unknown = setTimeout(step, answerTime);
  // otherwise the timer would keep Node running
  (timer as { unref?(): void }).unref?.();
}
