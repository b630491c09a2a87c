/*
 * Keeps the questionnaires of chat consultations in memory, and writes the rest, such as extra
 * minutes, the end and the id of a questionnaire, into the consultation's own sheet through the
 * merge in change. Sending stores a questionnaire first, then posts a chat message that carries
 * its id, then hands both to PlayedPatients. Chat and sheet are tied by conversationId; where no
 * conversation matches, the chat steps are skipped and the record is still kept. Public lookups
 * compare the chain as well as the id.
 */
import { IMMsgType } from "../../src/outpatient/data/im-codes";
import { OutpatientConsultationStatus } from "../../src/outpatient/data/outpatient-codes";
import { type Json, ServiceError } from "../http";
import { newId } from "../ids";
import { type Consultation, Consultations } from "./consultations";
import { type Conversation, Conversations } from "./conversations";
import { PlayedPatients } from "./played-patients";
import { questionForm } from "./question-forms";
import type { World } from "./world";

/** A questionnaire that a doctor sent, or that a patient filled in beforehand. */
export interface PatientQuestion {
  id: string;
  consultation: Consultation;
  formDetail: Json;
  chiefComplaint?: string;
  /** by the id of the question; nothing until the patient has answered */
  answers?: Record<string, string>;
}

/** What consultations by chat have beside their sheets: questionnaires, extra time and an end of their own. */
export class OnlineConsultations {
  private readonly questions: PatientQuestion[] = [];

  /**
   * Reads the Consultations store straight away, so its online list has to be usable when this
   * object is built. Consultations that come online later get no questionnaire here.
   */
  constructor(private readonly world: World) {
    for (const consultation of this.online) {
      const question = this.ask(consultation, "question-form-general");
      question.chiefComplaint = "咳嗽一周，夜间明显";
      // Answers are paired with components by position: the first text goes under the _id of
      // components[0], the fourth under that of components[3]. A form with fewer than four
      // components would throw here.
      question.answers = Object.fromEntries(
        ["咳嗽一周，夜间咽痒", "没有", "睡眠好|胃口好", "阿奇霉素片"].map((answer, index) => [
          question.formDetail.components[index]._id,
          answer,
        ]),
      );
      this.change(consultation, { questionSheet: { id: question.id } });
    }
  }

  findByConversation(chainId: string, conversationId: string | undefined): Consultation | undefined {
    return this.findBy(chainId, (sheet) => sheet.conversationId === conversationId);
  }

  findByNumber(chainId: string, id: string | undefined): Consultation | undefined {
    return this.findBy(chainId, (sheet) => sheet.id === id);
  }

  /**
   * A question of another chain gives undefined, just like an unknown id, so callers can't tell
   * the two apart.
   */
  findQuestion(chainId: string, id: string | undefined): PatientQuestion | undefined {
    return this.questions.find((one) => one.id === id && one.consultation.clinic.chainId === chainId);
  }

  /**
   * An unknown form throws before anything is stored. The new question has no answers, and neither
   * the chat nor the sheet is touched, which is why the constructor can use this without posting a
   * message.
   */
  ask(consultation: Consultation, formId: string): PatientQuestion {
    const formDetail = questionForm(formId);
    if (!formDetail) throw new ServiceError(404, "问诊单不存在");
    const question = { id: newId(), consultation, formDetail };
    this.questions.push(question);
    return question;
  }

  /** Asks in the chat, where the patient answers. */
  send(consultation: Consultation, formId: string): PatientQuestion {
    const question = this.ask(consultation, formId);
    const chat = this.chatOf(consultation);
    if (!chat) return question;
    const { id: consultationId } = consultation.sheet.consultationSheet;
    const message = this.world.store(Conversations).post(chat, {
      from: chat.doctor,
      msgType: IMMsgType.questionForm,
      body: { consultationId, questionSheetId: question.id, status: 0 },
    });
    // The question handed over is the stored object itself, so answers written to it show up in
    // findQuestion.
    this.world.store(PlayedPatients).fillIn(chat, message, question);
    return question;
  }

  /** Ended once, it stays so. */
  end(consultation: Consultation): void {
    // The comparison covers finish and every status numbered above it. It comes before the change,
    // so a repeated call neither moves finishTime nor posts a second closing message.
    if (consultation.sheet.consultationSheet.status >= OutpatientConsultationStatus.finish)
      throw new ServiceError(409, "咨询已结束");
    this.change(consultation, { status: OutpatientConsultationStatus.finish, finishTime: this.world.now() });
    const chat = this.chatOf(consultation);
    const finish = { from: chat?.doctor, msgType: IMMsgType.conversionFinish, body: {} };
    if (chat) this.world.store(Conversations).post(chat, finish);
  }

  /** Minutes on top of what the patient paid for. Answers what was given in all. */
  give(consultation: Consultation, minutes: number): number {
    // A sheet without extra time counts as 0 and later gifts add up: giving 5 and then 10 minutes
    // answers 5 and then 15.
    const { promotionServiceTime: before = 0 } = consultation.sheet.consultationSheet;
    this.change(consultation, { promotionServiceTime: before + minutes });
    return before + minutes;
  }

  change(consultation: Consultation, members: Json): void {
    // The merge is shallow: members not named keep their values, while a nested object such as
    // questionSheet is replaced whole. The old sheet object is left as it was.
    const consultationSheet = { ...consultation.sheet.consultationSheet, ...members };
    this.world.store(Consultations).change(consultation, { consultationSheet });
  }

  private chatOf({ sheet }: Consultation): Conversation | undefined {
    const { conversationId } = sheet.consultationSheet;
    return this.world.store(Conversations).conversations.find(({ id }) => id === conversationId);
  }

  private findBy(chainId: string, isWanted: (consultationSheet: Json) => boolean): Consultation | undefined {
    return this.online.find(({ clinic, sheet }) => clinic.chainId === chainId && isWanted(sheet.consultationSheet));
  }

  /**
   * Read anew on each use, so lookups follow the current list of the store.
   */
  private get online(): Consultation[] {
    return this.world.store(Consultations).online;
  }
}
