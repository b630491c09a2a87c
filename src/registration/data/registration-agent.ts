import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import type { RegistrationType } from "./dentistry-config";
import { PatientRegAuditStatus, type RegistrationRevisitStatus } from "./registration-codes";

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
  registrationSheetId?: string;
  reserveDate?: string;
  /** "HH:mm" */
  reserveStart?: string;
  reserveEnd?: string;
  departmentId?: string;
  departmentName?: string;
  doctorId?: string;
  doctorName?: string;
  patientId?: string;
  patientName?: string;
  orderNo?: number;
  applyAuditStatus?: PatientRegAuditStatus;
  @JsonProperty({ fromJson: fromJsonToDate })
  created?: Date;

  get applyAuditStatusText(): string {
    return auditStatusTexts[this.applyAuditStatus!] ?? "";
  }
}

export class GetRegistrationQueryApplyAuditRsp {
  @JsonProperty({ type: Array, clazz: RegistrationsPatientApplyAuditItem })
  rows?: RegistrationsPatientApplyAuditItem[];
}

/** A registration or therapy appointment of one visit. */
export interface PatientOrderRegistration {
  registrationType?: RegistrationType;
  doctorId?: string;
  registrationSheetId?: string;
  statusName?: string;
  statusV2Name?: string;
  [member: string]: any;
}

/** Whether a patient has been here before. */
export class GetOutpatientRevisitStatusRsp {
  patientId?: string;
  doctorId?: string;
  revisitStatus?: RegistrationRevisitStatus;
  @JsonProperty({ fromJson: fromJsonToDate })
  lastDiagnosedTime?: Date;
}

export class RegistrationAgent {
  static getOutpatientRevisitStatus(queryParameters: {
    patientId: string;
    doctorId: string;
  }): Promise<GetOutpatientRevisitStatusRsp> {
    const path = `outpatients/patients/${queryParameters.patientId}/revisit-status`;
    return KIVApiNetwork.get(path, { queryParameters, clazz: GetOutpatientRevisitStatusRsp });
  }

  static getRegistrationQueryApplyAudit(): Promise<GetRegistrationQueryApplyAuditRsp | undefined> {
    return KIVApiNetwork.get("registrations/query/apply-audit", { clazz: GetRegistrationQueryApplyAuditRsp });
  }

  /** Of every kind when none is named. */
  static async queryRegistrationListByPatientOrderId(
    patientOrderId: string,
    registrationType?: RegistrationType,
  ): Promise<PatientOrderRegistration[]> {
    const rsp = await KIVApiNetwork.get<{ rows?: PatientOrderRegistration[] } | undefined>(
      `registrations/query/list/patientOrder/${patientOrderId}`,
      { queryParameters: { registrationType }, clearUndefined: true },
    );
    return rsp?.rows ?? [];
  }
}
