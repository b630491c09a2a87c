import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import { TimeUtils } from "@/common-base-module/time-utils";
import { PatientRegAuditStatus, type RegistrationStatusV2, type RegistrationType } from "./registration-codes";

const auditStatusTexts: Partial<Record<PatientRegAuditStatus, string>> = {
  [PatientRegAuditStatus.pending]: "待处理",
  [PatientRegAuditStatus.processed]: "已通过",
  [PatientRegAuditStatus.refuse]: "已拒绝",
};

/** A patient's own request for an appointment. */
export class RegistrationsPatientApplyAuditItem {
  id?: string;
  registrationType?: RegistrationType;
  patientOrderId?: string;
  /** created with the request, and valid once the clinic has agreed */
  registrationSheetId?: string;
  reserveDate?: string;
  /** "HH:mm" */
  reserveStart?: string;
  reserveEnd?: string;
  statusV2?: RegistrationStatusV2;
  departmentId?: string;
  departmentName?: string;
  doctorId?: string;
  doctorName?: string;
  patientId?: string;
  patientName?: string;
  orderNo?: number;
  isReserved?: number;
  applyAuditStatus?: PatientRegAuditStatus;
  @JsonProperty({ fromJson: fromJsonToDate })
  created?: Date;
  /** belongs to the patient's WeChat account */
  wxUserPatientId?: string;

  /** the requested time and doctor */
  get wishText(): string {
    const day = TimeUtils.formatDatetimeAsRecent(this.reserveDate, { year: false, time: false });
    return [`${day} ${this.reserveStart ?? ""}`.trim(), this.doctorName].filter(Boolean).join("，");
  }

  get applyAuditStatusText(): string {
    return auditStatusTexts[this.applyAuditStatus!] ?? "";
  }
}

export class GetRegistrationQueryApplyAuditRsp {
  @JsonProperty({ type: Array, clazz: RegistrationsPatientApplyAuditItem })
  rows?: RegistrationsPatientApplyAuditItem[];
}

/** The latest request of a patient that is waiting for an answer. */
export class RegistrationNearestCreated extends RegistrationsPatientApplyAuditItem {
  /** the requested services */
  registrationProducts?: { id?: string; displayName?: string }[];
}
