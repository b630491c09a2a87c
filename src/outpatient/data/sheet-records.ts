import { JsonProperty } from "@/common-base-module/json-mapper";
import type { ClinicDoctorInfo, Employee } from "@/data/employee";
import { FormItemBatchInfos } from "@/data/goods/goods-records";
import type { RegistrationRevisitStatus } from "@/registration/data/registration-codes";

// Small records around a consultation sheet.

/** A picture on the sheet. */
export class Attachment {
  id?: string;
  url?: string;
  filename?: string;
  /** its place, numbered from 0 when the pictures are sent */
  sort?: number;
  /** pixels */
  imageWidth?: number;
  imageHeight?: number;

  display(): string | undefined {
    return this.url;
  }
}

/** How the patient came into the queue. */
export interface VisitRegistration {
  registrationSheetId?: string;
  orderNo?: number;
}

/** What the patient still has to pay for another visit. */
export class UnchargedChargeSheet {
  id?: string;
  receivableFee?: number;
  totalFee?: number;
  sendToPatientStatus?: number;
  checkStatus?: number;
}

/** Whom a patient is registered with who comes without an appointment. */
export class DoctorAndConsultantInfo {
  doctorInfo?: ClinicDoctorInfo;
  consultantInfo?: Employee;
  /** what the visit with this doctor costs */
  pay?: { fee: number };
  reserveTime?: { start?: string; end?: string };
  revisitStatus?: RegistrationRevisitStatus;
  reserveDate?: Date;
}

/** A medicine with the batches that it is taken from. */
export class MedicineBatchInfoList {
  displayName?: string;
  manufacturer?: string;
  unit?: string;
  count?: number;
  totalPrice?: number;
  specifications?: string;
  @JsonProperty({ type: Array, clazz: FormItemBatchInfos })
  goodsBatchInfoList?: FormItemBatchInfos[];
}
