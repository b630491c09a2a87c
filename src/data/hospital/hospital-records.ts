import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import { MedicalRecord } from "@/data/medical-record/medical-record";
import type {
  AstResult,
  DeviceInfo,
  FreqInfo,
  GoodsSnapshotVersionShebao,
  HospitalPatientOrderDetailAdvicesPharmacyInfo,
  HospitalPatientOrderDetailAdvicesProcessInfo,
} from "./advice-parts";
import {
  type AdvicesStatusEnum,
  type DiagnosisTreatmentTypeEnum,
  type HospitalDoctorDiagnosisTypeEnum,
  HospitalRegisterDetailStatus,
} from "./hospital-codes";

/** A patient's registration for a hospital stay or for long-term care. */
export class HospitalRegisterDetail {
  /** Empty while the visit counts as an ordinary one. */
  @JsonProperty({ fromJson: keepId })
  id?: string;
  /** the original id, from which `id` can be restored */
  __id?: string;
  @JsonProperty({ fromJson: nameStatus })
  status?: HospitalRegisterDetailStatus;
  statusDisplayName?: string;
  dischargeReason?: string;
  inpatientDays?: number;
  @JsonProperty({ fromJson: fromJsonToDate })
  registerTime?: Date;
  @JsonProperty({ fromJson: fromJsonToDate })
  dischargeTime?: Date;
}

function keepId(id: string, record: HospitalRegisterDetail): string {
  // a record that was stored on this device has both
  record.__id ??= id;
  return id;
}

const statusNames: { [status in HospitalRegisterDetailStatus]?: string } = {
  [HospitalRegisterDetailStatus.inpatient]: "在院",
  [HospitalRegisterDetailStatus.discharge]: "已出院",
  [HospitalRegisterDetailStatus.cancel]: "已取消",
};

/** Adds the name of the status, which the service may leave out. */
function nameStatus(
  status: HospitalRegisterDetailStatus,
  record: HospitalRegisterDetail,
): HospitalRegisterDetailStatus {
  record.statusDisplayName ??= statusNames[status];
  return status;
}

/** The medical insurance's data of a registration. */
export class HospitalRegisterShebaoInfo {
  assessmentLevel?: string;
  doctorCode?: string;
  nurseCode?: string;
  inHospitalNo?: string;
  /** the number of the insured person */
  patientNo?: string;
  userCategory?: string;
}

/** The sheet with all fees of a stay. */
export class HospitalSheetDetail {
  id?: string;
  chainId?: string;
  clinicId?: string;
  patientId?: string;
  hospitalOrderId?: string;
  totalPrice?: number;
  receivedPrice?: number;
  refundedPrice?: number;
  settleStatus?: number;
  status?: number;
  createdBy?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  created?: Date;
  lastModifiedBy?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  lastModified?: Date;
}

/** The cost of a stay so far. */
export class HospitalCumulativePreview {
  id?: string;
  chainId?: string;
  clinicId?: string;
  patientId?: string;
  hospitalOrderId?: string;
  hospitalTransactions?: unknown;
  hospitalSheetSummary?: { needPayFee?: number };
  rows: { name?: string; totalPrice?: number }[] = [];
  total?: number;
  settleStatus?: number;
  settleStatusName?: string;
  status?: number;
  statusName?: string;
}

/** A stay as shown in the patient's history. */
export class HospitalizationInformationDetail extends HospitalRegisterDetail {
  doctorName?: string;
  departmentName?: string;
}

/** A transfer from one department to another. */
export class DepartmentTransferRecord {
  id?: string;
  departmentId?: string;
  departmentName?: string;
  wardId?: string;
  wardName?: string;
  executorId?: string;
  executorName?: string;
  isEscort?: number;
  escortEmployeeId?: string;
  escortEmployeeName?: string;
  escortWay?: number;
  status?: number;
  remark?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  transferTime?: Date;
}

export class HospitalDoctorDiagnosisDetail {
  id?: string;
  patientId?: string;
  patientOrderId?: string;
  outpatientOrderId?: string;
  departmentId?: string;
  doctorId?: string;
  doctorName?: string;
  type?: HospitalDoctorDiagnosisTypeEnum;
  typeName?: string;
  category?: number;
  diseaseName?: string;
  diseaseCode?: string;
  diseaseCategory?: string;
  tcmSyndromeType?: unknown;
  /** 10: the main diagnosis */
  isPrimary?: number;
  diagnosedStatus?: number;
  /** date-time texts */
  sickTime?: string;
  diagnosedTime?: string;
  sort?: number;
}

/** A doctor's order during a stay, as the service sends it. */
export interface HospitalAdvice {
  id?: string;
  diagnosisTreatmentType?: DiagnosisTreatmentTypeEnum;
  status?: AdvicesStatusEnum;
  /** what is ordered, and how it is given or carried out */
  name?: string;
  usage?: string;
  doctorName?: string;
  /** date-time text */
  startTime?: string;
  freqInfo?: FreqInfo;
  astResult?: AstResult;
  shebao?: GoodsSnapshotVersionShebao;
  deviceInfo?: DeviceInfo;
  pharmacyInfo?: HospitalPatientOrderDetailAdvicesPharmacyInfo;
  processInfo?: HospitalPatientOrderDetailAdvicesProcessInfo;
}

export class OutpatientControllerMedicalRecordAttachments {
  id?: string;
  url?: string;
  fileName?: string;
  fileSize?: number;
  sort?: number;
}

/** A short form of an outpatient visit. */
export class OutpatientControllerInformationDetail {
  id?: string;
  patientOrderId?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  diagnosedDate?: Date;
  chainId?: string;
  clinicId?: string;
  doctorId?: string;
  doctorName?: string;
  departmentId?: string;
  departmentName?: string;
  status?: number;
  /** 1: written after the visit */
  isCopyWrite?: number;
  @JsonProperty({ type: MedicalRecord })
  medicalRecord?: MedicalRecord;
}
