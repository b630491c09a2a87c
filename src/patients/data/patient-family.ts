import { JsonProperty } from "@/common-base-module/json-mapper";
import { Patient } from "@/data/patient/patient";
import { FamilyRoleEnum, WxBindStatus } from "@/data/patient/patient-codes";

/** A patient linked to a WeChat account. */
export class BindWxList extends Patient {
  familyRole?: FamilyRoleEnum;
}

export class WxStatusList {
  patientId?: string;
  /** 1: receives the clinic's messages */
  isPush?: number;
  isWxUser?: number;
  wxStatus?: WxBindStatus;
  @JsonProperty({ type: Array, clazz: BindWxList })
  bindWxList?: BindWxList[];
}

export class PatientFamilyWxStatus {
  @JsonProperty({ type: Array, clazz: WxStatusList })
  wxStatusList?: WxStatusList[];
}

export class FamilyPatient extends Patient {
  patientId?: string;
  wxBindStatus?: WxBindStatus;
}

export class PatientFamilyRelevanceDetail {
  patientId?: string;
  familyRole?: FamilyRoleEnum;
  /** the holder of the family's main card */
  parentPatientId?: string;
  @JsonProperty({ type: Array, clazz: FamilyPatient })
  familyPatients?: FamilyPatient[];

  /** The holder of the family's main card, if the patient can be reached through his WeChat account. */
  get isPatientSubscribeAndBind(): FamilyPatient | false {
    const { parentPatientId, patientId, familyRole, familyPatients = [] } = this;
    if (!parentPatientId || parentPatientId === patientId || familyRole !== FamilyRoleEnum.FAMILY_MEMBER) return false;
    const isBoundHolder = (one: FamilyPatient) =>
      one.patientId === parentPatientId && one.wxBindStatus === WxBindStatus.SUBSCRIBE_AND_BIND;
    return familyPatients.find(isBoundHolder) ?? false;
  }
}
