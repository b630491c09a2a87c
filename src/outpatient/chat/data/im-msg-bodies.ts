import type { ChargeStatus } from "@/charge/data/charge-codes";
import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import type { DoctorTimeStatus, QuestionStatus } from "@/outpatient/data/online/im-codes";

/** What a message holds, by its kind. */
export class IMMsgBody {}

export class IMMsgTextBody extends IMMsgBody {
  text?: string;
}

export class IMMsgImageBody extends IMMsgBody {
  imageUrl?: string;
  width?: number;
  height?: number;
}

export class IMMsgAudioBody extends IMMsgBody {
  audioUrl?: string;
  /** in seconds */
  duration?: number;
}

export class IMMsgQuestionFormBody extends IMMsgBody {
  consultationId?: string;
  questionSheetId?: string;
  /** of the form */
  name?: string;
  status?: QuestionStatus;
}

export class IMMsgChargeBody extends IMMsgBody {
  chargeSheetId?: string;
  /** when the message was sent */
  status?: ChargeStatus;
  /** The patient has agreed to what was ordered. */
  isConfirmed?: boolean;
}

export interface DoctorTimeRow {
  /** the day, and the time of day */
  date?: string;
  timeOfDay?: string;
  status?: DoctorTimeStatus;
}

export class IMMsgDoctorTimeBody extends IMMsgBody {
  doctorId?: string;
  title?: string;
  rows?: DoctorTimeRow[];
}

export class ReportListItem {
  clinicName?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  date?: Date;
  diagnosis?: string;
  doctorName?: string;
  patientOrderId?: string;
}

export class IMMsgRecentReportBody extends IMMsgBody {
  title?: string;
  @JsonProperty({ type: Array, clazz: ReportListItem })
  rows?: ReportListItem[];
}

/** A booking that a patient asks for, or that was confirmed or cancelled. */
export class IMMsgRegCardRequestBody extends IMMsgBody {
  /** 2 booked, 3 cancelled */
  applyAuditStatus?: number;
  applyAuditStatusName?: string;
  clinicName?: string;
  consultingRoomName?: string;
  departmentName?: string;
  doctorName?: string;
  formItemProducts?: string;
  orderNoStr?: string;
  patientName?: string;
  registrationFormItemId?: string;
  registrationSheetId?: string;
  reserveDate?: string;
  reserveEnd?: string;
  reserveStart?: string;
  revisitStatus?: number;
  revisitStatusName?: string;
  registrationType?: number;
}

export class RegRecordListItem {
  chainId?: string;
  clinicId?: string;
  clinicName?: string;
  departmentId?: string;
  departmentName?: string;
  doctorId?: string;
  doctorName?: string;
  /** The patient doesn't see the order number. */
  hideNoForPatient?: number;
  orderNoStr?: string;
  patientId?: string;
  patientOrderId?: string;
  registrationFormId?: string;
  registrationFormItemId?: string;
  registrationSheetId?: string;
  reserveDate?: string;
  reserveEnd?: string;
  reserveStart?: string;
  revisitStatus?: number;
}

export const reserveTimeText = ({ reserveDate, reserveStart, reserveEnd }: RegRecordListItem): string =>
  `${reserveDate ?? ""} ${reserveStart ?? ""}~${reserveEnd ?? ""}`;

export class IMMsgRegRecordBody extends IMMsgBody {
  title?: string;
  @JsonProperty({ type: Array, clazz: RegRecordListItem })
  rows?: RegRecordListItem[];
}

/** A service that the patient asks about. */
export class IMMsgRegProjectBody extends IMMsgBody {
  id?: string;
  price?: number;
  title?: string;
  type?: number;
  url?: string;
}
