import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";

/**
 * The details of an entry that are known without loading its sheet. Which ones there are depends on the type of entry.
 */
export interface PatientTraceActionAbstract {
  outpatientId?: string;
  revisitId?: string;
  chargeSheetId?: string;
  registrationSheetId?: string;
  /** the visit by which a whole hospital stay is identified */
  id?: string;

  departmentName?: string;
  doctorName?: string;
  diagnosis?: string;
  totalFee?: number;
  statusName?: string;
  /** the time of the appointment */
  reserveTime?: string;
  /** set for a follow-up */
  target?: string;
  executorName?: string;
}

/** An entry in a patient's history. */
export class PatientTrace {
  id?: string;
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
