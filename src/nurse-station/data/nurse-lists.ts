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
  /** both set on this device: made of local drafts; the list that it belongs to */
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

/** A page of the sheets of which the employee has executed something. */
export class MyExecuteListRsp extends PatientOrderSearchResult {
  summary?: MyExecuteListRspSummary;
  tab?: number;
}

/** A therapy appointment, as clinics with the older kind of registration have it. */
export class NormalTherapyRegistration {
  id?: string;
  chainId?: string;
  clinicId?: string;
  patientId?: string;
  /** the therapist */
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
  /** bits of `QueryExceptionType` */
  chargeSheetQueryExceptionType?: number;
  @JsonProperty({ type: RegistrationFormItem })
  registrationFormItem?: RegistrationFormItem;
}

/** A therapist's day. */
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
