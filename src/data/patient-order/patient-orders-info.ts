import { Age } from "@/base-ui/utils/age";
import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";

/** A visit as found by its number. */
export class PatientOrdersInfo {
  id?: string;
  chainId?: string;
  clinicId?: string;
  patientId?: string;
  patientName?: string;
  patientNamePy?: string;
  patientNamePyFirst?: string;
  patientSex?: string;
  patientMobile?: string;
  patientBirthday?: string;
  @JsonProperty({ type: Age })
  patientAge?: Age;
  isMember?: number;
  /** the number shown to people and on bar codes */
  no?: string;
  type?: number;
  source?: number;
  sourceClientType?: number;
  revisitStatus?: number;
  importFlag?: number;
  isDeleted?: number;
  /** the hospital stay that the visit belongs to */
  hospitalPatientOrderId?: string;
  shebaoCardInfo?: unknown;
  shebaoChargeType?: number;
  referralFlag?: number;
  referralPatientOrder?: unknown;
  // how the patient came to the clinic
  visitSourceId?: string;
  visitSourceName?: string;
  visitSourceParentId?: string;
  visitSourceParentName?: string;
  visitSourceFrom?: string;
  visitSourceFromName?: string;
  visitSourceRelatedType?: number;
  visitSourceRemark?: string;

  createdBy?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  created?: Date;
  @JsonProperty({ fromJson: fromJsonToDate })
  reserveTime?: Date;
  @JsonProperty({ fromJson: fromJsonToDate })
  ageLockTime?: Date;
}
