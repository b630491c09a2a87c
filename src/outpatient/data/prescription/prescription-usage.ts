import { ChineseMedicineSpecType, type PharmacyType } from "@/data/goods/goods-types";
import { ChineseUsageItemInfo } from "@/data/medicine/usage-records";
import type { DeliveryInfo } from "@/data/patient/delivery-info";
import type { PrescriptionFormItem } from "./prescription-form-item";
import type { PrescriptionChineseForm } from "./prescription-forms";

// The data of a whole prescription, or a whole infusion, in the editors.

/** How an outside pharmacy packs granules. */
export class AirPharmacyKeLiConfig {
  /** 1: the number of bags is fixed; 0: it is calculated from the amount */
  calculateProcessBagType?: number;
  processBagUnitCount?: number;
  /** "袋" or "格" */
  processBagUnit?: string;
  /** 1: only certain numbers of doses are possible */
  doseCountLimit?: number;
}

export class ChinesePrescriptionUsage {
  specificationType?: ChineseMedicineSpecType;
  /** the number of doses */
  count?: number;
  /** the number to call with questions about the decoction */
  boilServiceMobile?: string;
  usage?: ChineseUsageItemInfo;
  dailyDosage?: ChineseUsageItemInfo;
  freq?: ChineseUsageItemInfo;
  usageLevel?: ChineseUsageItemInfo;
  usageDays?: ChineseUsageItemInfo;
  requirement?: string;
  pharmacyType?: PharmacyType;
  pharmacyNo?: number;
  pharmacyName?: string;
  usageScopeId?: string;
  medicineStateScopeId?: string;
  vendorId?: string;
  vendorName?: string;
  vendorUsageScopeId?: string;
  vendorInfo?: AirPharmacyKeLiConfig;
  processBagUnitCount?: number;
  totalProcessCount?: number;
  processRemark?: string;
  prescriptionFormDelivery?: DeliveryInfo;

  get isFixedProcessBagUnitCount(): boolean {
    return this.vendorInfo?.calculateProcessBagType === 1;
  }
  get isDoseCountLimit(): boolean {
    return this.vendorInfo?.doseCountLimit === 1;
  }
  /** "饮片" or "颗粒" */
  get displaySpecification(): string | undefined {
    return nameAt(ChineseMedicineSpecType.displayNames(), this.specificationType);
  }

  /** Copies the usage to the form. Members missing here are removed there. */
  fillPrescriptionChineseForm(form: PrescriptionChineseForm): void {
    form.specification = nameAt(ChineseMedicineSpecType.fullNames(), this.specificationType);
    form.doseCount = this.count;
    form.contactMobile = this.boilServiceMobile;
    form.deliveryInfo = this.prescriptionFormDelivery;
    for (const field of chosenFields) form[field] = this[field]?.name;
    Object.assign(form, pick(this, sharedFields));
  }

  static fromPrescriptionForm(form: PrescriptionChineseForm): ChinesePrescriptionUsage {
    const usage = new ChinesePrescriptionUsage();
    usage.specificationType = ChineseMedicineSpecType.typeFromName(form.specification);
    usage.count = form.doseCount;
    usage.boilServiceMobile = form.contactMobile;
    usage.prescriptionFormDelivery = form.deliveryInfo;
    for (const field of chosenFields) {
      const name = form[field];
      usage[field] = name === undefined ? undefined : Object.assign(new ChineseUsageItemInfo(), { name });
    }
    return Object.assign(usage, pick(form, sharedFields));
  }
}

/** Members that are options here; the form has only their names. */
const chosenFields = ["usage", "dailyDosage", "freq", "usageLevel", "usageDays"] as const;

/** Members that are the same here and in the form. */
const sharedFields = [
  "requirement",
  "pharmacyType",
  "pharmacyNo",
  "pharmacyName",
  "usageScopeId",
  "medicineStateScopeId",
  "vendorId",
  "vendorName",
  "vendorUsageScopeId",
  "processBagUnitCount",
  "totalProcessCount",
  "processRemark",
] as const;

/** The usage that all lines of an infusion share. */
export class InfusionPrescriptionUsage {
  usage?: string;
  /** `en` of a `Freq` */
  freq?: string;
  days?: number;
  /** the speed of the infusion */
  ivgtt?: number;
  ivgttUnit?: string;

  get ivgttDisplay(): string | undefined {
    return this.ivgtt != null && this.ivgttUnit ? `${this.ivgtt} ${this.ivgttUnit}` : undefined;
  }

  fillPrescriptionInfusionFormItem(item: PrescriptionFormItem): void {
    Object.assign(item, pick(this, infusionFields));
  }

  static fromPrescriptionFormItem(item: PrescriptionFormItem): InfusionPrescriptionUsage {
    const usage = Object.assign(new InfusionPrescriptionUsage(), pick(item, infusionFields));
    // older sheets have this value as text
    if (usage.ivgtt) usage.ivgtt = Number(usage.ivgtt);
    return usage;
  }
}

const infusionFields = ["usage", "freq", "days", "ivgtt", "ivgttUnit"] as const;

function pick<T extends object, K extends keyof T>(record: T, fields: readonly K[]): Pick<T, K> {
  return Object.fromEntries(fields.map((field) => [field, record[field]])) as Pick<T, K>;
}

const nameAt = (names: readonly string[], type: ChineseMedicineSpecType | undefined): string | undefined =>
  type === undefined ? undefined : names[type];
