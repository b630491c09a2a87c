import { JsonProperty } from "@/common-base-module/json-mapper";
import { DeliveryInfo } from "@/data/patient/delivery-info";
import { Patient } from "@/data/patient/patient";
import { DispensingForm } from "./dispensing-form";
import {
  type AuditedStatus,
  type CompoundedStatus,
  type DeliveredStatus,
  type DispensedCondition,
  DispensingStatus,
  type DrugDispensingDisabledStatus,
} from "./pharmacy-codes";

/** What one pharmacy hands over to a patient who has paid. A visit has a sheet for each pharmacy. */
export class DispensingSheet {
  id?: string;
  patientOrderId?: string;
  patientOrderNo?: string;
  @JsonProperty({ type: Patient })
  patient?: Patient;
  status?: DispensingStatus;
  dispensedCondition?: DispensedCondition;
  /** in words */
  statusName?: string;
  /** when it was paid */
  created?: string;
  doctorName?: string;
  departmentName?: string;
  diagnosis?: string;
  /** the lines in a few words, in lists */
  abstractInfo?: string;
  /** prescriptions among the forms */
  prescriptionsCount?: number;
  pharmacyNo?: number;
  pharmacyName?: string;
  @JsonProperty({ type: Array, clazz: DispensingForm })
  dispensingForms?: DispensingForm[];
  dispensedByEmployee?: { id?: string; name?: string }[];
  disabledStatus?: DrugDispensingDisabledStatus;
  auditedStatus?: AuditedStatus;
  compoundedStatus?: CompoundedStatus;
  deliveredStatus?: DeliveredStatus;
  /** 1 while it goes out again after everything had come back */
  isReDispense?: number;
  /** 0 and 2: herbs come back by whole doses */
  chineseMedicineUndispenseType?: number;
  /** An outside pharmacy prepares it: the clinic needs no stock. */
  isVirtualPharmacy?: boolean;
  /** 1: by express */
  deliveryType?: number;
  @JsonProperty({ type: DeliveryInfo })
  deliveryInfo?: DeliveryInfo;
  /** The parcel is still to be sent. */
  waitingDelivery?: boolean;
  doctorAdvice?: string;

  get isWaiting(): boolean {
    return this.status === DispensingStatus.waiting;
  }
  get isUnDispensed(): boolean {
    return this.status === DispensingStatus.unDispensed;
  }
  get isCanceled(): boolean {
    return this.status === DispensingStatus.canceled;
  }

  /** Makes a sheet whose medicines came back one that can go out again, as the lines that they came back from. */
  setReDispensingStatus(): void {
    this.isReDispense = 1;
    this.status = DispensingStatus.waiting;
    for (const form of this.dispensingForms ?? []) {
      form.formSupportDispenseByDose = form.canFormUndispenseByDose;
      for (const item of form.dispensingFormItems ?? []) {
        item.status = DispensingStatus.waiting;
        item.remainingUnitCount = item.supportReDispense;
        item.id = item.associateFormItemId ?? item.id;
      }
    }
  }

  /** How many herbal prescriptions are to be processed, and how many of them were. */
  get count(): { allUnfinishStatus: number; finishStatus: number } {
    const forms = this.dispensingForms?.filter((form) => form.isChinesePrescription && form.needsProcessing) ?? [];
    return { allUnfinishStatus: forms.length, finishStatus: forms.filter(({ isProcessed }) => isProcessed).length };
  }
}
