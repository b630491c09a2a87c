import { ChargeInvoiceDetailData } from "@/charge/data/charge-records";
import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import { Patient } from "@/data/patient/patient";
import { RegistrationFormItem } from "@/registration/data/registration-records";
import type { TherapyRegistrationSignStatus, TherapyRegistrationStatus } from "./nurse-codes";

/** A page of the nurses' list. */
export class PatientOrderSearchResult {
  keyword?: string;
  @JsonProperty({ type: Array, clazz: ChargeInvoiceDetailData })
  result?: ChargeInvoiceDetailData[];
  offset?: number;
  limit?: number;
  totalCount?: number;
  countInOtherClinics?: number;
  countInSelfClinic?: number;
  /** only used on this device: whether the page consists of local drafts, and the tab it belongs to */
  fromDraft?: boolean;
  tabIndex?: number;
}

export interface MyExecuteListRspSummary {
  allCount?: number;
  draftCount?: number;
  normalCount?: number;
  onlineCount?: number;
  owedCount?: number;
  unchargedCount?: number;
}

/** A page of sheets of which the employee has executed items. */
export class MyExecuteListRsp extends PatientOrderSearchResult {
  summary?: MyExecuteListRspSummary;
  tab?: number;
}

/** A therapy appointment in clinics with the older version of registration. */
export class NormalTherapyRegistration {
  id?: string;
  chainId?: string;
  clinicId?: string;
  patientId?: string;
  /** the therapist's id */
  doctorId?: string;
  doctorName?: string;
  orderNos?: number[];
  @JsonProperty({ fromJson: fromJsonToDate })
  reserveDate?: Date;
  /** "HH:mm" */
  reserveStart?: string;
  reserveEnd?: string;
  status?: TherapyRegistrationStatus;
  signInStatus?: TherapyRegistrationSignStatus;
  isExecuted?: boolean;
  displayOrderNo?: string;
}

export class TherapyRegistration extends NormalTherapyRegistration {
  registrationProducts?: { id?: string; name?: string; displayName?: string }[];
}

export class TherapyRegistrationItem {
  id?: string;
  @JsonProperty({ type: Patient })
  patient?: Patient;
  /** a sum of `QueryExceptionType` values */
  chargeSheetQueryExceptionType?: number;
  @JsonProperty({ type: RegistrationFormItem })
  registrationFormItem?: RegistrationFormItem;
}

/** The appointments of a therapist on one day. */
class TherapyDay {
  todayTotalCount?: number;
  tomorrowTotalCount?: number;
  dayAfterTomorrowTotalCount?: number;
  today?: string;
  totalCount?: number;
}

export class GetTherapyRegistrationsRsp extends TherapyDay {
  @JsonProperty({ type: Array, clazz: TherapyRegistrationItem })
  rows?: TherapyRegistrationItem[];
}

export class NormalTherapyRegistrationsRsp extends TherapyDay {
  @JsonProperty({ type: Array, clazz: NormalTherapyRegistration })
  rows?: NormalTherapyRegistration[];
}
