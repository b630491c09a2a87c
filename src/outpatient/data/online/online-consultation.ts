import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import { FormDataDetail, FormDetail } from "@/data/forms/forms";
import { OutpatientConsultationStatus } from "../outpatient-codes";
import { Attachment } from "../sheet-records";
import type { QuestionStatus } from "./im-codes";

const hasEnded = (status: OutpatientConsultationStatus | undefined): boolean =>
  (status ?? 0) >= OutpatientConsultationStatus.finish;

/** An earlier consultation that belongs to the same sheet. */
export class HistoryConsultationSheet {
  id?: string;
  conversationId?: string;
  status?: OutpatientConsultationStatus;
  @JsonProperty({ fromJson: fromJsonToDate })
  startTime?: Date;
  @JsonProperty({ fromJson: fromJsonToDate })
  finishTime?: Date;
}

/** The online consultation of a sheet. */
export class ConsultationSheet {
  id?: string;
  /** id of its chat */
  conversationId?: string;
  doctorId?: string;
  status?: OutpatientConsultationStatus;
  /** the questionnaire that the patient filled in beforehand */
  questionSheet?: { id?: string; status?: QuestionStatus };
  @JsonProperty({ type: Array, clazz: HistoryConsultationSheet })
  historyConsultationSheets?: HistoryConsultationSheet[];
  /** additional minutes given by the doctor */
  promotionServiceTime?: number;

  isFinish(): boolean {
    return hasEnded(this.status);
  }
}

/** A row in the list of online consultations. */
export class OutpatientConsultationItem {
  id?: string;
  conversationId?: string;
  patientId?: string;
  patientName?: string;
  patientHeadImgUrl?: string;
  status?: OutpatientConsultationStatus;
  statusName?: string;
  unReadCount?: number;
  @JsonProperty({ fromJson: fromJsonToDate })
  created?: Date;
  @JsonProperty({ fromJson: fromJsonToDate })
  startTime?: Date;
  @JsonProperty({ fromJson: fromJsonToDate })
  replyTime?: Date;

  get isFinish(): boolean {
    return hasEnded(this.status);
  }
  get dataTime(): Date | undefined {
    return this.created;
  }
}

/** The questionnaire of an online consultation. */
export class ConsultationQuestion {
  id?: string;
  status?: number;
  doctor?: object;
  type?: number;
  chiefComplaint?: string;
  @JsonProperty({ type: Array, clazz: Attachment })
  attachments?: Attachment[];
  @JsonProperty({ type: FormDetail })
  formDetail?: FormDetail;
  /** the answers */
  @JsonProperty({ type: FormDataDetail })
  formDataDetail?: FormDataDetail;
}
