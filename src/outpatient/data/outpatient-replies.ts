import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import { MedicalRecord } from "@/data/medical-record/medical-record";
import { Patient } from "@/data/patient/patient";
import type { RegistrationRevisitStatus } from "@/registration/data/registration-codes";
import { OutpatientInvoiceDetail } from "./consultation-sheet";
import { OutpatientConsultationItem } from "./online/online-consultation";
import type { OutpatientInvoiceStatus } from "./outpatient-codes";
import type { PrescriptionTemplateInfo } from "./prescription/prescription-templates";
import type { VisitRegistration } from "./sheet-records";

/** Consultation sheets on the service have changed. */
export class OutpatientDataEvent {}

/** A row in the list of consultations. */
export class OutpatientListItem {
  id?: string;
  /** set if the row is a draft on this device */
  draftId?: string;
  patientOrderId?: string;
  @JsonProperty({ type: Patient })
  patient?: Patient;
  status?: OutpatientInvoiceStatus;
  statusName?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  statusLastModified?: Date;
  @JsonProperty({ fromJson: fromJsonToDate })
  created?: Date;
  doctorId?: string;
  doctorName?: string;
  departmentId?: string;
  departmentName?: string;
  revisitStatus?: RegistrationRevisitStatus;
  @JsonProperty({ type: MedicalRecord })
  medicalRecord?: MedicalRecord;
  registration?: VisitRegistration;
  /** set for an online consultation */
  @JsonProperty({ type: OutpatientConsultationItem })
  consultation?: OutpatientConsultationItem;
}

export class OutpatientOrderSearchResult {
  keyword?: string;
  @JsonProperty({ type: Array, clazz: OutpatientListItem })
  result?: OutpatientListItem[];
  offset?: number;
  limit?: number;
  totalCount?: number;
  /** the service's time */
  @JsonProperty({ fromJson: fromJsonToDate })
  currentTime?: Date;
  /** whether the page consists of drafts on this device */
  fromDraft?: boolean;
}

/** A patient's past visits, latest first. */
export class GetOutpatientHistoryListRsp {
  @JsonProperty({ type: Array, clazz: OutpatientInvoiceDetail })
  result?: OutpatientInvoiceDetail[];
  offset?: number;
  limit?: number;
  totalCount?: number;
}

export class PastHistoryQueryRsp {
  pastHistory?: string;
}

/** A draft without a patient. */
export class PostCreateOnlineDraftRsp {
  id?: string;
  chainId?: string;
  clinicId?: string;
  copywriterId?: string;
  doctorId?: string;
  departmentId?: string;
}

export class PutOutpatientInvoiceStatusRsp {
  id?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  currentTime?: Date;
  @JsonProperty({ fromJson: fromJsonToDate })
  statusLastModified?: Date;
  status?: OutpatientInvoiceStatus;
  statusName?: string;
}

/** A prescription or list of treatments to save as a template. */
export class SaveTemplateReq {
  name?: string;
  /** id of the folder */
  parentId?: string;
  category?: number;
  /** effect (功用) */
  effect?: string;
  /** what it is used for (主治) */
  majorDisease?: string;
  detail?: PrescriptionTemplateInfo;
}

export interface DoctorAdviseTemplate {
  id?: string;
  name?: string;
  content?: string;
}

export class DoctorAdviseListRsp {
  list?: DoctorAdviseTemplate[];
}
