import { AirPharmacyVendor, type BusinessScopeConfig } from "@/charge/data/air-pharmacy/air-pharmacy-records";
import { ChargeFormStatus, type ChargeSourceFormType } from "@/charge/data/charge-codes";
import { JsonProperty } from "@/common-base-module/json-mapper";
import { needsAgentIdentity, type PsychotropicNarcoticTypeEnum } from "@/data/clinical-codes";
import { type ChineseMedicineSpecType, PharmacyType } from "@/data/goods/goods-types";
import { PharmacyListItem } from "@/data/goods/pharmacy";
import { add, multiply } from "@/data/goods/quantities";
import { ExternalPRUsageTypeEnum, TieFuUsageSubTypeEnum } from "@/data/medicine/external-treatment";
import { amountOf } from "@/data/medicine/herb-amount";
import { PrescriptionDefaultUsage } from "@/data/medicine/usage-records";
import { DeliveryInfo } from "@/data/patient/delivery-info";
import { joinTexts } from "../medicine/usage-text";
import { PrescriptionFormItem } from "./prescription-form-item";
import { _localTotalPrice } from "./prescription-totals";

export { AcuPointsItem } from "./acupoints";
export { PrescriptionFormItem } from "./prescription-form-item";
export { _localTotalCount, _localTotalPrice } from "./prescription-totals";
export { AirPharmacyKeLiConfig, ChinesePrescriptionUsage, InfusionPrescriptionUsage } from "./prescription-usage";

interface Charged {
  receivableFee?: number;
  receivedPrice?: number;
  refundedFee?: number;
}

/** Whether a part of the amount has been neither paid nor refunded. */
function isPartCharged(status: ChargeFormStatus | undefined, charged: Charged | undefined): boolean {
  if (status !== ChargeFormStatus.charged) return false;
  return !charged || (charged.receivableFee ?? 0) !== add(charged.receivedPrice, charged.refundedFee);
}

const isFullyCharged = ({
  chargeStatus,
  isPartChargeFee,
}: PrescriptionWesternForm | PrescriptionProductForm): boolean =>
  (chargeStatus ?? ChargeFormStatus.unCharged) >= ChargeFormStatus.charged && !isPartChargeFee;

/** A prescription of western medicines or infusions, and the base of the other types. */
export class PrescriptionWesternForm {
  id?: string;
  keyId?: string;
  sort?: number;
  @JsonProperty({ type: Array, clazz: PrescriptionFormItem })
  prescriptionFormItems?: PrescriptionFormItem[];
  psychotropicNarcoticType?: PsychotropicNarcoticTypeEnum;
  specification?: string;
  /** their meaning depends on the type of form */
  usageType?: number;
  usageSubType?: number;

  pharmacyType?: PharmacyType;
  pharmacyNo?: number;
  pharmacyName?: string;
  @JsonProperty({ type: PharmacyListItem })
  pharmacyInfo?: PharmacyListItem;

  chargeStatus?: ChargeFormStatus;
  totalPrice?: number;
  receivableFee?: number;
  receivedPrice?: number;
  refundedFee?: number;
  /** the requested total price */
  expectedTotalPrice?: number;
  /** the lowest total price that can be requested */
  canAdjustmentMinFee?: number;
  isTotalPriceChanged?: number;
  /** the form's share of a price change for the whole sheet */
  sheetFlatPrice?: number;

  /** Whether the medicine is handed out only to a person who shows his identity card. */
  get isNeedPsychotropicNarcoticEmployee(): boolean {
    return needsAgentIdentity(this.psychotropicNarcoticType);
  }

  get isPartChargeFee(): boolean {
    return isPartCharged(this.chargeStatus, this);
  }

  /** The paid amount, or the price while it isn't paid. */
  get displayTotalPrice(): number | undefined {
    return (this.isPaid ? this.receivedPrice : this.totalPrice) ?? this.localTotalPrice;
  }

  /** The service's total, or the sum of the lines until there is one. */
  get localTotalPrice(): number | undefined {
    return this.totalPrice ?? _localTotalPrice(this.prescriptionFormItems);
  }

  protected get isPaid(): boolean {
    return isFullyCharged(this);
  }
}

/** The price of a herbal prescription's medicines, without processing and delivery. */
interface MedicinePriceInfo extends Charged {
  totalPrice?: number;
}

/** A herbal prescription. */
export class PrescriptionChineseForm extends PrescriptionWesternForm {
  doseCount?: number;
  // the names of the options that the doctor has chosen
  usage?: string;
  dailyDosage?: string;
  freq?: string;
  usageLevel?: string;
  usageDays?: string;
  requirement?: string;
  /** whether the amount of granules is given by the weight of the raw herb or their own */
  eqConversionRule?: ChineseMedicineSpecType;

  // how the herbs are processed; `usageType` and `usageSubType` have the type
  isDecoction?: boolean;
  processName?: string;
  /** bags for one dose */
  processBagUnitCount?: number;
  /** "袋" or "格" */
  processBagUnit?: string;
  /** total number of bags */
  totalProcessCount?: number;
  processRemark?: string;
  /** the number to call with questions about the processing */
  contactMobile?: string;

  // set for an outside pharmacy
  vendorId?: string;
  vendorName?: string;
  /** together with `vendorId`, identifies the pharmacy's offer */
  vendorUsageScopeId?: string;
  /** a `UsageScopeId` */
  usageScopeId?: string;
  /** a `MedicineScopeId` */
  medicineStateScopeId?: string;
  processPrice?: number;
  processUsage?: string;
  ingredientPrice?: number;
  @JsonProperty({ type: AirPharmacyVendor })
  vendor?: AirPharmacyVendor;
  @JsonProperty({ type: DeliveryInfo })
  deliveryInfo?: DeliveryInfo;

  medicinePriceInfo?: MedicinePriceInfo;

  get isAirPharmacy(): boolean {
    return this.pharmacyType === PharmacyType.air;
  }

  override get isPartChargeFee(): boolean {
    return isPartCharged(this.chargeStatus, this.medicinePriceInfo);
  }

  override get localTotalPrice(): number | undefined {
    const items = this.prescriptionFormItems ?? [];
    const medicines = this.medicinePriceInfo;
    if (medicines && !items.some(({ isSelfProvided }) => isSelfProvided)) {
      return this.isPaid ? medicines.receivedPrice : medicines.totalPrice;
    }
    if (this.totalPrice != null) return this.totalPrice;
    // the service's totals are for all doses, those computed here for one
    const isForOneDose = items.every(({ totalPrice }) => totalPrice == null);
    return multiply(_localTotalPrice(items), isForOneDose ? (this.doseCount ?? 1) : 1);
  }

  get vendorInfo(): VendorInfo {
    const { pharmacyType, pharmacyNo, pharmacyName, vendorId, vendorName, vendorUsageScopeId } = this;
    const { processPrice, processUsage, usageScopeId, medicineStateScopeId } = this;
    return Object.assign(new VendorInfo(), {
      pharmacyType,
      pharmacyNo,
      pharmacyName,
      vendorId,
      vendorName,
      vendorUsageScopeId,
      processPrice,
      processUsage,
      usageScopeId,
      medicineStateScopeId,
      vendorAvailableMedicalStates: this.vendor?.vendorAvailableMedicalStates,
      businessScopeConfig: this.vendor?.businessScopeConfig,
    });
  }

  get processInfo(): ChinesePrescriptionProcessingInfoRsp {
    const { usageType, usageSubType, contactMobile, processRemark, totalProcessCount } = this;
    const isLocal = (this.pharmacyType ?? PharmacyType.normal) === PharmacyType.normal;
    return Object.assign(new ChinesePrescriptionProcessingInfoRsp(), {
      isDecoction: this.isDecoction ?? !!usageType,
      usageType,
      usageSubType,
      processBagUnitCount: isLocal ? this.processBagUnitCount : undefined,
      contactMobile,
      processName: this.processName ?? this.processUsage,
      totalProcessCount,
      processRemark,
    });
  }

  get usageInfoDisplay(): string | undefined {
    const { doseCount, usage, dailyDosage, freq, usageLevel, usageDays } = this;
    const doses = !!doseCount && `共${doseCount}剂`;
    return joinTexts([doses, usage, dailyDosage, freq, usageLevel, usageDays]) || undefined;
  }

  /** The usage to start the next new prescription with. */
  get prescriptionInputUsageInfo(): PrescriptionDefaultUsage {
    const { usage, dailyDosage, freq, usageLevel } = this;
    return Object.assign(new PrescriptionDefaultUsage(), { usage, dailyDosage, freq, usageLevel });
  }

  /** The weight of one dose in grams, as prescribed. */
  computePrescriptionDosageWeight(): number {
    const weighed = (this.prescriptionFormItems ?? []).filter(({ unit }) => unit === "g");
    return add(...weighed.map((line) => amountOf(line)?.grams));
  }
}

/**
 * An external treatment, such as a plaster, acupuncture or moxibustion. `usageType` is an `ExternalPRUsageTypeEnum`.
 */
export class PrescriptionExternalForm extends PrescriptionWesternForm {
  get isTieFu(): boolean {
    return this.usageType === ExternalPRUsageTypeEnum.tieFu;
  }
  /** whether it is a plaster freshly made from herbs */
  get isSelfPrepared(): boolean {
    return this.isTieFu && this.usageSubType === TieFuUsageSubTypeEnum.xianPeiTie;
  }
}

/** A form with treatments, examinations, materials or other goods. Each type has its own form. */
export class PrescriptionProductForm {
  id?: string;
  keyId?: string;
  sort?: number;
  sourceFormType?: ChargeSourceFormType;
  @JsonProperty({ type: Array, clazz: PrescriptionFormItem })
  productFormItems?: PrescriptionFormItem[];
  chargeStatus?: ChargeFormStatus;
  totalPrice?: number;
  receivableFee?: number;
  receivedPrice?: number;
  refundedFee?: number;
  expectedTotalPrice?: number;
  isTotalPriceChanged?: number;
  sheetFlatPrice?: number;

  get isPartChargeFee(): boolean {
    return isPartCharged(this.chargeStatus, this);
  }

  /** The paid amount, or the price while it isn't completely paid. */
  get displayTotalPrice(): number | undefined {
    return (isFullyCharged(this) ? this.receivedPrice : undefined) ?? this.localTotalPrice;
  }

  get localTotalPrice(): number {
    return this.totalPrice ?? _localTotalPrice(this.productFormItems);
  }
}

/** The outside pharmacy chosen for a herbal prescription. */
export class VendorInfo {
  pharmacyType?: PharmacyType;
  pharmacyNo?: number;
  pharmacyName?: string;
  vendorId?: string;
  vendorName?: string;
  vendorUsageScopeId?: string;
  processPrice?: number;
  processUsage?: string;
  usageScopeId?: string;
  medicineStateScopeId?: string;
  /** the states in which it supplies the medicine */
  vendorAvailableMedicalStates?: string[];
  /** the share of the herbs' weight that remains after processing: highest and lowest value */
  finishedRate?: number;
  finishedRateMin?: number;
  /** the smallest quantity that it processes */
  minimum?: number;
  ingredientPrice?: number;
  businessScopeConfig?: BusinessScopeConfig;
}

/** How a herbal prescription is processed. */
export class ChinesePrescriptionProcessingInfoRsp {
  isDecoction?: boolean;
  usageType?: number;
  usageSubType?: number;
  /** bags for one dose */
  processBagUnitCount?: number;
  contactMobile?: string;
  processName?: string;
  /** total number of bags */
  totalProcessCount?: number;
  processRemark?: string;
}
