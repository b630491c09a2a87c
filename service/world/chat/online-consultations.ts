/*
 * Carries a consultation by chat from the first reply to its end or refund. The consultations and
 * messages live in two other stores; only the questionnaires are kept here. Progress is recorded
 * in the consultationSheet inside each consultation, which is rewritten through change. Sending a
 * form, ending and refunding first check that the consultation is still running, then update the
 * sheet and post a message in the chat. Simulated patients fill in sent forms a little later and
 * report back through a callback.
 */
import { IMMsgType, QuestionStatus } from "../../../src/outpatient/data/online/im-codes";
import { OutpatientConsultationStatus } from "../../../src/outpatient/data/outpatient-codes";
import { type Json, ServiceError } from "../../http";
import { newId } from "../../ids";
import { postNotices } from "../consultation/consultation-notices";
import { type Consultation, Consultations } from "../consultation/consultations";
import type { World } from "../world";
import { type ChatMessage, type Conversation, Conversations } from "./conversations";
import { openExampleOnlineConsultations } from "./example-online-consultations";
import { PlayedPatients } from "./played-patients";
import { questionForm } from "./question-forms";

/** A questionnaire that a doctor sent, or that a patient filled in beforehand. */
export interface PatientQuestion {
  id: string;
  consultation: Consultation;
  formDetail: Json;
  chiefComplaint?: string;
  /** photos of the patient's */
  attachments?: Json[];
  /** by question id; undefined until the patient has answered */
  answers?: Record<string, string>;
}

/** The additional data of consultations by chat: questionnaires, extra time, refunds and their end. */
export class OnlineConsultations {
  /**
   * Holds the objects themselves, not copies, so answers written into a question elsewhere show up
   * here.
   */
  private readonly questions: PatientQuestion[] = [];

  constructor(private readonly world: World) {
    // The fields are already set at this point, so the examples can call ask and change on this
    // unfinished instance.
    openExampleOnlineConsultations(world, this);
    postNotices(world);
  }

  findByConversation(chainId: string, conversationId: string | undefined): Consultation | undefined {
    return this.findBy(chainId, (sheet) => sheet.conversationId === conversationId);
  }

  findByNumber(chainId: string, id: string | undefined): Consultation | undefined {
    return this.findBy(chainId, (sheet) => sheet.id === id);
  }

  /**
   * A question of another chain gives undefined, just like an unknown id.
   */
  findQuestion(chainId: string, id: string | undefined): PatientQuestion | undefined {
    return this.questions.find((one) => one.id === id && one.consultation.clinic.chainId === chainId);
  }

  /**
   * Registers a questionnaire without posting it or touching the sheet; send does both. An unknown
   * form throws before anything is stored.
   */
  ask(consultation: Consultation, formId: string): PatientQuestion {
    const formDetail = questionForm(formId);
    if (!formDetail) throw new ServiceError(404, "问诊单不存在");
    const question = { id: newId(), consultation, formDetail };
    this.questions.push(question);
    return question;
  }

  /** Sends a questionnaire in the chat. The consultation sheet refers to the latest one. */
  send(consultation: Consultation, formId: string): PatientQuestion {
    requireRunning(consultation);
    const question = this.ask(consultation, formId);
    // Works out the status anew at each call: sent now, filled when the callback below runs after
    // the answers are in.
    const show = () => this.change(consultation, { questionSheet: { id: question.id, status: statusOf(question) } });
    show();
    // Sending a form counts as a reply, so a waiting consultation moves on to consulting.
    this.answered(consultation);
    const message = this.post(consultation, IMMsgType.questionForm, this.questionBody(question));
    this.world.store(PlayedPatients).fillIn(this.chatOf(consultation), message, question, () => {
      // If a second form was sent before the first was answered, the sheet already refers to the
      // second, and the late answer must not put the first one back.
      if (consultation.sheet.consultationSheet.questionSheet.id === question.id) show();
    });
    return question;
  }

  /**
   * Copies the status as it is now. A message already posted doesn't follow the question, so
   * fillIn replaces its body once the answers exist.
   */
  questionBody(question: PatientQuestion): Json {
    const { id: questionSheetId, consultation, formDetail } = question;
    const consultationId = consultation.sheet.consultationSheet.id;
    return { consultationId, questionSheetId, name: formDetail.name, status: statusOf(question) };
  }

  /**
   * Notes that the doctor has answered, so that the patient no longer waits. False if the conversation's consultation
   * isn't running.
   */
  takesMessage({ id, clinic }: Conversation): boolean {
    const consultation = this.findByConversation(clinic.chainId, id);
    if (!consultation || hasEnded(consultation)) return false;
    this.answered(consultation);
    return true;
  }

  private answered(consultation: Consultation): void {
    const { waiting, consulting } = OutpatientConsultationStatus;
    // Touches only waiting consultations, so later replies change nothing and an ended one isn't
    // reopened.
    if (consultation.sheet.consultationSheet.status === waiting) this.change(consultation, { status: consulting });
  }

  /** Ends a consultation. This can't be undone. */
  end(consultation: Consultation): void {
    // A second call throws here, which keeps the first finish time and avoids a second closing
    // message.
    requireRunning(consultation);
    this.change(consultation, { status: OutpatientConsultationStatus.finish, finishTime: this.world.now() });
    this.post(consultation, IMMsgType.conversionFinish, {});
  }

  /** Refunds a consultation. The patient has paid the online service, so the clinic's charge sheets don't change. */
  refund(consultation: Consultation): void {
    requireRunning(consultation);
    // Once a diagnosis has been completed, the fee can no longer be returned, even though the chat
    // is still running.
    if (consultation.diagnosed) throw new ServiceError(400, "已完成接诊，不能退咨询费");
    this.change(consultation, { status: OutpatientConsultationStatus.refunded, finishTime: this.world.now() });
    this.post(consultation, IMMsgType.systemCustomText, {
      patientMsg: "医生已退还咨询费，将原路退回",
      doctorMsg: "已退还咨询费，咨询结束",
    });
  }

  /** Adds free minutes to a consultation. Returns the total of free minutes. */
  give(consultation: Consultation, minutes: number): number {
    requireRunning(consultation);
    // A missing total counts as 0: giving 10 minutes and then 5 returns 10 and then 15.
    const { promotionServiceTime: before = 0 } = consultation.sheet.consultationSheet;
    this.change(consultation, { promotionServiceTime: before + minutes });
    return before + minutes;
  }

  /**
   * Merges one level deep: members not named stay, but a nested one such as questionSheet is
   * replaced whole, so pass it complete.
   */
  change(consultation: Consultation, members: Json): void {
    const consultationSheet = { ...consultation.sheet.consultationSheet, ...members };
    this.world.store(Consultations).change(consultation, { consultationSheet });
  }

  private post(consultation: Consultation, msgType: IMMsgType, body: Json): ChatMessage {
    const chat = this.chatOf(consultation);
    // The doctor is the sender even of system notices, so they count as messages from the staff.
    return this.world.store(Conversations).post(chat, { from: chat.doctor, msgType, body });
  }

  private chatOf({ sheet }: Consultation): Conversation {
    return this.world.store(Conversations).find(sheet.consultationSheet.conversationId)!;
  }

  private findBy(chainId: string, isWanted: (consultationSheet: Json) => boolean): Consultation | undefined {
    return this.online.find(({ clinic, sheet }) => clinic.chainId === chainId && isWanted(sheet.consultationSheet));
  }

  private get online(): Consultation[] {
    return this.world.store(Consultations).online;
  }
}

/**
 * Goes by whether answers exist at all; an empty set still counts as filled.
 */
export const statusOf = ({ answers }: PatientQuestion): QuestionStatus =>
  answers ? QuestionStatus.filled : QuestionStatus.sent;

/**
 * Compares by order, so each status numbered from finish upwards counts as ended. A new code must
 * be numbered with this in mind.
 */
const hasEnded = ({ sheet }: Consultation): boolean =>
  sheet.consultationSheet.status >= OutpatientConsultationStatus.finish;

function requireRunning(consultation: Consultation): void {
  if (hasEnded(consultation)) throw new ServiceError(400, "咨询已结束");
}
