import { JsonProperty } from "@/common-base-module/json-mapper";
import type { ClinicDoctorInfo, Employee } from "@/data/employee";
import { FormItemBatchInfos } from "@/data/goods/goods-records";
import type { RegistrationRevisitStatus } from "@/registration/data/registration-codes";

// Small records that belong to a consultation sheet.

/** A picture on the sheet. */
export class Attachment {
  id?: string;
  url?: string;
  filename?: string;
  /** its position, from 0 */
  sort?: number;
  /** pixels */
  imageWidth?: number;
  imageHeight?: number;

  display(): string | undefined {
    return this.url;
  }
}

/** The registration by which the patient came into the queue. */
export interface VisitRegistration {
  registrationSheetId?: string;
  orderNo?: number;
}

/** Another visit for which the patient still has to pay. */
export class UnchargedChargeSheet {
  id?: string;
  receivableFee?: number;
  totalFee?: number;
  sendToPatientStatus?: number;
  checkStatus?: number;
}

/** The doctor and consultant for a patient who comes without an appointment. */
export class DoctorAndConsultantInfo {
  doctorInfo?: ClinicDoctorInfo;
  consultantInfo?: Employee;
  /** the fee for a visit to this doctor */
  pay?: { fee: number };
  reserveTime?: { start?: string; end?: string };
  revisitStatus?: RegistrationRevisitStatus;
  reserveDate?: Date;
}

/** A medicine with the batches from which it is taken. */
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
