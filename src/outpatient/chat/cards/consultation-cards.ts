/*
 * Picks the card class for a message by its type and builds it. Types whose cards need fields of
 * the body or something from the chat have a case of their own in the switch; cards that take just
 * the common options can be listed in a table instead. A type found in neither place gives
 * undefined, and the caller has to show that message in another way.
 */
import { IMMsgType } from "@/outpatient/data/online/im-codes";
import type { CopyImage } from "../consultation/outpatient-question-result-page";
import type { ChatMessage, ChatUser } from "../data/chat-message";
import type { IMMsg } from "../data/im-msg";
import { RegCardCancelMessage, RegCardRequestMessage, RegCardSuccessMessage } from "./appointment-messages";
import { ChargeInvoiceChatMessage, ChargeInvoiceWaitPatientConfirmChatMessage } from "./charge-messages";
import type { ChatBills } from "./chat-bills";
import { QuestionFormMessage } from "./question-form-message";
import {
  DoctorTimeMessage,
  RegDoctorMessage,
  RegMessage,
  RegProjectMessage,
  RegRecordMessage,
  TreatmentMessage,
} from "./self-service-messages";
import {
  ChargeCalculating,
  ConsultationFinishMessage,
  ConversionStartMessage,
  ConversionTimeoutRefundMessage,
  SystemCustomTextMessage,
  SystemTextMessage,
} from "./system-messages";

/** What the cards of an online consultation need from the chat around them. */
export interface CardSurroundings {
  /**
   * One object for the whole chat, so that two cards about the same sheet get the same stream.
   */
  bills: ChatBills;
  /**
   * Asked with the message's own conversation id, as a chat may hold several consultations.
   * Undefined if the start isn't known.
   */
  startOf(conversationId: string | undefined): Date | undefined;
  /** after so many hours without an answer the patient gets his money back */
  refundTime: number | undefined;
  /**
   * Used by the invoice card once its bill is paid.
   */
  openSheet(): void;
  /**
   * Handed through the questionnaire card to the page that shows the answers.
   */
  onCopyImgToMedicalRecord: CopyImage | undefined;
}

/** Cards that need nothing but their message. */
const plainCards: Partial<Record<IMMsgType, typeof ChatMessage>> = {
  [IMMsgType.reg]: RegMessage,
  [IMMsgType.regDoctor]: RegDoctorMessage,
  [IMMsgType.regProject]: RegProjectMessage,
  [IMMsgType.doctorTime]: DoctorTimeMessage,
  [IMMsgType.recentReport]: TreatmentMessage,
  [IMMsgType.regRecord]: RegRecordMessage,
  [IMMsgType.regCardRequestMessage]: RegCardRequestMessage,
  [IMMsgType.regCardConfirmMessage]: RegCardSuccessMessage,
  [IMMsgType.regCardCancelMessage]: RegCardCancelMessage,
};

/** The card for a message; undefined for ordinary texts, pictures and voice messages. */
export function cardOf(message: IMMsg, user: ChatUser, around: CardSurroundings): ChatMessage | undefined {
  // The message itself isn't among the options, so cards that draw from `obj` have to be given it
  // after they are built.
  const options = { id: message.id, user, createdAt: message.created };
  const body = message.body ?? {};
  // A function rather than a value, because `streamOf` starts loading the bill, which only the two
  // bill cards should cause. Without a `chargeSheetId` nothing is requested and the stream's value
  // stays undefined.
  const withBill = () => ({ ...options, chargeInvoiceStream: around.bills.streamOf(body.chargeSheetId) });
  switch (message.msgType) {
    case IMMsgType.conversionStart:
      return new ConversionStartMessage({ ...options, refundTime: around.refundTime });
    case IMMsgType.conversionFinish:
      return new ConsultationFinishMessage({
        ...options,
        consultationCreateTime: around.startOf(message.conversationId),
      });
    case IMMsgType.conversionTimeoutRefund:
      return new ConversionTimeoutRefundMessage(options);
    case IMMsgType.systemText:
      // The two kinds of system text take only their words from here, without an id, user or time.
      return new SystemTextMessage(body.text);
    case IMMsgType.systemCustomText:
      return new SystemCustomTextMessage(body.patientMsg, body.doctorMsg);
    // The body goes in at once, because its status is the first value of the card's own stream.
    case IMMsgType.questionForm:
      return new QuestionFormMessage({
        ...options,
        questionForm: body,
        onCopyImgToMedicalRecord: around.onCopyImgToMedicalRecord,
      });
    case IMMsgType.chargeCalculating:
      return new ChargeCalculating(options);
    case IMMsgType.chargeInvoice:
      return new ChargeInvoiceChatMessage(withBill(), around.openSheet);
    case IMMsgType.chargeInvoiceWaitPatientConfirm:
      return new ChargeInvoiceWaitPatientConfirmChatMessage(withBill());
    default: {
      // A message without a type skips the lookup. `Card` is undefined then, just as for a type
      // missing from the table, and so is the result.
      const Card = message.msgType && plainCards[message.msgType];
      return Card && new Card(options);
    }
  }
}
