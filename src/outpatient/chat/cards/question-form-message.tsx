/*
 * Draws the card of a questionnaire and keeps its status current. The status lives in a subject
 * that starts with the value from the message body. It moves on in two ways: through an update of
 * this card's own message, or through a new message about the same form. Each new value redraws
 * the card, and a tap opens the questionnaire's page.
 */
import type { ReactNode } from "react";
import { BehaviorSubject } from "rxjs";
import { StreamBuilder } from "@/base-ui/host-views/stream-builder";
import { StatusPill } from "@/base-ui/views/status-mark";
import { IMMsgType, QuestionStatus } from "@/outpatient/data/online/im-codes";
import { imService } from "@/outpatient/data/online/im-service";
import { Colors } from "@/theme/colors";
import { type CopyImage, OutpatientQuestionResultPage } from "../consultation/outpatient-question-result-page";
import { ChatMessage, type ChatMessageOptions } from "../data/chat-message";
import type { IMMsg } from "../data/im-msg";
import type { IMMsgQuestionFormBody } from "../data/im-msg-bodies";
import { BaseRichMessageView, MessageText } from "./card-views";

interface QuestionFormOptions extends ChatMessageOptions {
  questionForm: IMMsgQuestionFormBody;
  onCopyImgToMedicalRecord?: CopyImage | undefined;
}

/** A questionnaire for the patient, and whether he has filled it in. */
export class QuestionFormMessage extends ChatMessage {
  /**
   * Replaced as a whole by `updateObj`, so the ids that `follow` compares are those of the latest
   * body.
   */
  questionForm: IMMsgQuestionFormBody;
  readonly statusSubject: BehaviorSubject<QuestionStatus | undefined>;
  private readonly onCopyImgToMedicalRecord: CopyImage | undefined;

  constructor({ questionForm, onCopyImgToMedicalRecord, ...options }: QuestionFormOptions) {
    super(options);
    this.questionForm = questionForm;
    this.onCopyImgToMedicalRecord = onCopyImgToMedicalRecord;
    this.statusSubject = new BehaviorSubject(questionForm.status);
    // The subject and the subscription below both end with the card. Otherwise the service's
    // observer would hold on to the card and go on calling it.
    this.addDisposable(this.statusSubject);
    // the answers may be announced by a message of their own
    this.addDisposable(imService.allNewMessageObserver.subscribe((message) => this.follow(message)));
  }

  /**
   * Gets whatever the observer announces, so it has to filter. Both ids must match: another
   * `questionSheetId` in the same consultation is a different form and leaves this status alone.
   */
  private follow({ msgType, body }: IMMsg): void {
    if (msgType !== IMMsgType.questionForm) return;
    // Only the status is taken from such a message; name and ids stay those of the card's own.
    const { consultationId, questionSheetId } = this.questionForm;
    if (body?.consultationId === consultationId && body?.questionSheetId === questionSheetId)
      this.statusSubject.next(body?.status);
  }

  override updateObj(obj: IMMsg): void {
    super.updateObj(obj);
    // The base class gets every update, but the body of another type is no questionnaire and
    // mustn't replace the form.
    if (obj.msgType !== IMMsgType.questionForm) return;
    // Has to come before the status is sent, since that redraws the card, which reads the name
    // from the form.
    this.questionForm = obj.body ?? {};
    this.statusSubject.next(this.questionForm.status);
  }

  /**
   * `hasComplete` is the state that the card showed when it was tapped, so the page opens in line
   * with what was read there.
   */
  private _onClickViewQA(hasComplete: boolean): void {
    const { questionForm, onCopyImgToMedicalRecord } = this;
    OutpatientQuestionResultPage.show({
      formId: questionForm.questionSheetId ?? "",
      hasComplete,
      onCopyImgToMedicalRecord,
    });
  }

  override render(): ReactNode {
    return <StreamBuilder stream={this.statusSubject} render={() => this.renderCard()} />;
  }

  private renderCard(): ReactNode {
    // Anything but `filled`, a missing status included, shows as still waiting.
    const isFilled = this.statusSubject.value === QuestionStatus.filled;
    return (
      <BaseRichMessageView
        title={this.questionForm.name ?? "问诊单"}
        status={<StatusPill text={isFilled ? "已填写" : "待填写"} color={isFilled ? Colors.G2 : Colors.Y2} />}
        link="查看问诊单"
        onClick={() => this._onClickViewQA(isFilled)}
      >
        <MessageText text={isFilled ? "患者已填写问诊单" : "已发给患者，等待填写"} />
      </BaseRichMessageView>
    );
  }
}
