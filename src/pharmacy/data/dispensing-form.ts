import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { ChargeSourceFormType } from "@/charge/data/charge-codes";
import { ChargeUsageInfo } from "@/charge/data/usage-info";
import { getWithdrawalTimeStr } from "@/charge/data/withdrawal-time";
import { JsonProperty } from "@/common-base-module/json-mapper";
import { TimeUtils } from "@/common-base-module/time-utils";
import { add, multiply, subtract } from "@/data/goods/quantities";
import { isOn } from "@/data/settings/switches";
import { joinTexts, usageText } from "@/outpatient/data/medicine/usage-text";
import { DispensingFormItem } from "./dispensing-form-item";
import { type AuditedStatus, ProcessedStatus } from "./pharmacy-codes";

/** The lines of one prescription, or of one kind of goods, on a dispensing sheet. */
export class DispensingForm {
  id?: string;
  sourceFormType?: ChargeSourceFormType;
  /** "中药饮片" or "中药颗粒" */
  specification?: string;
  @JsonProperty({ type: Array, clazz: DispensingFormItem })
  dispensingFormItems?: DispensingFormItem[];
  /** the doses that will be dispensed next */
  doseCount?: number;
  /** all doses for the patient, except refunded ones */
  remainingDoseCount?: number;
  /** the number of different medicines */
  dispenseItemCount?: number;
  @JsonProperty({ type: ChargeUsageInfo })
  usageInfo?: ChargeUsageInfo;

  auditedStatus?: AuditedStatus;
  processedStatus?: ProcessedStatus;
  /** how the herbs are processed, such as "机器煎药" */
  processName?: string;
  /** when the patient will collect it */
  takeMedicationTime?: string;

  /** 1: can only be returned in whole doses */
  canFormUndispenseByDose?: number;
  /** Set after everything was returned: whether it can only be dispensed again in whole doses. */
  formSupportDispenseByDose?: number;

  get isChinesePrescription(): boolean {
    return this.sourceFormType === ChargeSourceFormType.chinesePrescription;
  }
  get isFormSupportUnDispenseByDose(): boolean {
    return isOn(this.canFormUndispenseByDose);
  }

  get canRefundDoseCount(): number {
    const remaining = this.remainingDoseCount ?? 0;
    if (!this.isFormSupportUnDispenseByDose) return remaining;
    const items = this.dispensingFormItems ?? [];
    if (items.length === 0) return 0;
    // all herbs of a prescription are dispensed and returned together, so any line has the right number
    const awaited = items.findLast(({ isSectional }) => isSectional)?.doseCount;
    const returned = items.findLast(({ isUnDispensed }) => isUnDispensed)?.doseCount;
    return subtract(remaining, add(awaited, returned));
  }

  displayUsageInfo({ noIvgtt = false, separator = "，" }: { noIvgtt?: boolean; separator?: string } = {}): string {
    return this.usageInfo ? usageText(this.usageInfo, { noIvgtt, separator }) : "";
  }

  /** The usage of a herbal prescription. */
  get __prescriptionUsageInfo(): string {
    if (!this.isChinesePrescription) return "";
    const { dailyDosage, freq, usageLevel, usage = "", requirement } = this.usageInfo ?? {};
    return joinTexts([dailyDosage, freq, !!usageLevel && usageLevel + usage, requirement]);
  }

  get formTotalPrice(): string {
    const items = this.dispensingFormItems?.filter(({ isCanceled }) => !isCanceled) ?? [];
    return KIVUtils.formatPrice(add(...items.map(({ totalPrice }) => totalPrice)));
  }

  get __formCompoundSummaryInfo(): string {
    if (!this.isChinesePrescription) return `${this.dispensingFormItems?.length ?? 0}种`;
    return `味数x剂数 ${multiply(this.remainingDoseCount, this.dispenseItemCount)}`;
  }

  get displayWithdrawalTimeStr(): string {
    const time = TimeUtils.formatTimeForDateParse(this.takeMedicationTime);
    return time ? `${getWithdrawalTimeStr(time)} ` : "";
  }

  get __ChinesePrescriptionDispensedUnit(): number {
    return this.dispensingFormItems?.filter(({ isDispensed }) => isDispensed).length ?? 0;
  }

  get needsProcessing(): boolean {
    return !!this.processedStatus;
  }
  get isProcessed(): boolean {
    return this.processedStatus === ProcessedStatus.finish;
  }
}
