import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { JsonProperty } from "@/common-base-module/json-mapper";
import { DeliveryInfo } from "@/data/patient/delivery-info";
import { Patient } from "@/data/patient/patient";
import { DispensingForm } from "./dispensing-form";
import { formTypeDisplayName } from "./form-names";
import {
  type AuditedStatus,
  type CompoundedStatus,
  type DispensedCondition,
  DispensingStatus,
  type DrugDispensingDisabledStatus,
} from "./pharmacy-codes";

/** What one pharmacy dispenses for a visit that was paid. A visit has a sheet for each pharmacy. */
export class DispensingSheet {
  id?: string;
  patientOrderId?: string;
  patientOrderNo?: string;
  @JsonProperty({ type: Patient })
  patient?: Patient;
  status?: DispensingStatus;
  dispensedCondition?: DispensedCondition;
  /** the name of the status */
  statusName?: string;
  /** when it was paid */
  created?: string;
  doctorName?: string;
  departmentName?: string;
  diagnosis?: string;
  /** a short summary of the lines, for lists */
  abstractInfo?: string;
  /** the number of prescriptions among the forms */
  prescriptionsCount?: number;
  pharmacyNo?: number;
  pharmacyName?: string;
  @JsonProperty({ type: Array, clazz: DispensingForm })
  dispensingForms?: DispensingForm[];
  dispensedByEmployee?: { id?: string; name?: string }[];
  disabledStatus?: DrugDispensingDisabledStatus;
  auditedStatus?: AuditedStatus;
  compoundedStatus?: CompoundedStatus;
  /** 1: everything was returned and is being dispensed again */
  isReDispense?: number;
  /** 0 and 2: herbs can only be returned in whole doses */
  chineseMedicineUndispenseType?: number;
  /** Whether an outside pharmacy prepares the medicines, so that the clinic's stock doesn't matter. */
  isVirtualPharmacy?: boolean;
  /** 1: sent by courier */
  deliveryType?: number;
  @JsonProperty({ type: DeliveryInfo })
  deliveryInfo?: DeliveryInfo;
  /** Whether the parcel is still to be sent. */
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

  /** The title of a prescription, with a number if there are several of its kind. */
  titleOf(form: DispensingForm): string {
    const alike = this.dispensingForms?.filter(({ sourceFormType }) => sourceFormType === form.sourceFormType) ?? [];
    const index = alike.findIndex(({ id }) => id === form.id);
    return KIVUtils.numbered(formTypeDisplayName(form.sourceFormType), index, alike.length);
  }

  /**
   * Prepares a sheet whose medicines were returned for dispensing again: the returned quantities go back to the
   * original lines.
   */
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

  /** How many herbal prescriptions must be processed in all, and for how many that is done. */
  get count(): { allUnfinishStatus: number; finishStatus: number } {
    const forms = this.dispensingForms?.filter((form) => form.isChinesePrescription && form.needsProcessing) ?? [];
    return { allUnfinishStatus: forms.length, finishStatus: forms.filter(({ isProcessed }) => isProcessed).length };
  }
}
