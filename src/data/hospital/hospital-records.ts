import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import { MedicalRecord } from "@/data/medical-record/medical-record";
import type { AdvicesStatusEnum, DiagnosisTreatmentTypeEnum, HospitalDoctorDiagnosisTypeEnum } from "./hospital-codes";

/** A patient's registration for a stay or for long-term care. */
export class HospitalRegisterDetail {
  /** Empty while the visit counts as an ordinary one. */
  @JsonProperty({ fromJson: keepId })
  id?: string;
  /** the id as it came, to restore `id` from */
  __id?: string;
  /** the sheet on which the stay's fees add up */
  hospitalSheetId?: string;
  statusDisplayName?: string;
  dischargeReason?: string;
  inpatientDays?: number;
  @JsonProperty({ fromJson: fromJsonToDate })
  registerTime?: Date;
  @JsonProperty({ fromJson: fromJsonToDate })
  dischargeTime?: Date;
}

function keepId(id: string, record: HospitalRegisterDetail): string {
  // a record that was stored on the device has both
  record.__id ??= id;
  return id;
}

/** What a stay has cost so far. */
export class HospitalCumulativePreview {
  id?: string;
  hospitalSheetSummary?: { needPayFee?: number };
  rows: { name?: string; totalPrice?: number }[] = [];
  settleStatusName?: string;
  statusName?: string;
}

/** What the history tells of a stay. */
export class HospitalizationInformationDetail extends HospitalRegisterDetail {
  doctorName?: string;
  departmentName?: string;
}

export class HospitalDoctorDiagnosisDetail {
  id?: string;
  type?: HospitalDoctorDiagnosisTypeEnum;
  typeName?: string;
  diseaseName?: string;
  /** 10 for the main diagnosis */
  isPrimary?: number;
}

/** One order of a doctor during a stay, as the service sends it. */
export interface HospitalAdvice {
  id?: string;
  diagnosisTreatmentType?: DiagnosisTreatmentTypeEnum;
  status?: AdvicesStatusEnum;
  /** what is ordered, and how it is given or done */
  name?: string;
  usage?: string;
  doctorName?: string;
  /** date-time text */
  startTime?: string;
}

/** One outpatient visit, in short. */
export class OutpatientControllerInformationDetail {
  id?: string;
  patientOrderId?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  diagnosedDate?: Date;
  doctorName?: string;
  departmentName?: string;
  @JsonProperty({ type: MedicalRecord })
  medicalRecord?: MedicalRecord;
}
