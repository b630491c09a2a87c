import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import { AttachmentItem } from "@/data/attachment-item";
import { Patient } from "@/data/patient/patient";
import { methodOptions, type RevisitEnum, RevisitStatus, type RevisitTemplateType } from "./revisit-codes";

export class RevisitAttachmentItem extends AttachmentItem {
  id?: string;
  revisitRecordId?: string;
}

/** A task to contact a patient again. */
export class RevisitRecordDetail {
  id?: string;
  @JsonProperty({ type: Patient })
  patient?: Patient;
  status?: RevisitStatus;
  type?: RevisitEnum;
  /** the sheet of the visit that it follows */
  outpatientSheetId?: string;
  /** the visit by which the preceding hospital stay is identified */
  patientOrderId?: string;
  /** the purpose */
  target?: string;
  executorName?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  scheduleTime?: Date;
  createdByName?: string;
  /** a `value` of `methodOptions` */
  revisitMode?: number;
  /** the day when it was done */
  @JsonProperty({ fromJson: fromJsonToDate })
  executeTime?: Date;
  result?: string;
  @JsonProperty({ type: Array, clazz: RevisitAttachmentItem })
  attachments?: RevisitAttachmentItem[];
  notifyEmployeeList?: { id?: string; name?: string }[];

  get isWaiting(): boolean {
    return (this.status ?? RevisitStatus.waitVisit) === RevisitStatus.waitVisit;
  }

  get getRevisitModeDisplay(): string {
    return methodOptions.find(({ value }) => value === this.revisitMode)?.label ?? "";
  }
}

export class GetRevisitRecordListRsp {
  @JsonProperty({ type: Array, clazz: RevisitRecordDetail })
  result?: RevisitRecordDetail[];
  keyword?: string;
  offset?: number;
  limit?: number;
  totalCount?: number;
  todayTotalCount?: number;
  expireTotalCount?: number;
  /** the number of others */
  retailTotalCount?: number;
}

/** A text that can be inserted as a result. */
export class RevisitTemplateDetail {
  id?: string;
  name?: string;
  content?: string;
  type?: RevisitTemplateType;
  /** 1: provided by the system, not by the clinic */
  isSysTemplate?: number;
  createdByName?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  created?: Date;
}

export class GetRevisitTemplateListRsp {
  @JsonProperty({ type: Array, clazz: RevisitTemplateDetail })
  result?: RevisitTemplateDetail[];
  limit?: number;
  totalCount?: number;
}
