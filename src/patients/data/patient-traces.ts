import { fromJsonToDate, JsonProperty, withoutNulls } from "@/common-base-module/json-mapper";

/** What an entry tells without its sheet. Which members there are depends on what has happened. */
export interface PatientTraceActionAbstract {
  outpatientId?: string;
  revisitId?: string;
  chargeSheetId?: string;
  registrationSheetId?: string;
  /** the visit that stands for a whole stay */
  id?: string;

  departmentName?: string;
  doctorName?: string;
  diagnosis?: string;
  totalFee?: number;
  statusName?: string;
  /** when the patient is expected */
  reserveTime?: string;
  /** of a follow-up */
  target?: string;
  executorName?: string;
}

/** An entry in a patient's history. */
export class PatientTrace {
  id?: string;
  @JsonProperty({ fromJson: withoutNulls })
  actionAbstract?: PatientTraceActionAbstract;
  @JsonProperty({ fromJson: fromJsonToDate })
  recordHappened?: Date;
}

export class GetPatientTraceRsp {
  offset?: number;
  limit?: number;
  totalCount?: number;
  @JsonProperty({ type: Array, clazz: PatientTrace })
  result?: PatientTrace[];
}
