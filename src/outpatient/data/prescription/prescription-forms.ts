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

/** Something of what was to be paid is neither paid nor refunded. */
function isPartCharged(status: ChargeFormStatus | undefined, charged: Charged | undefined): boolean {
  if (status !== ChargeFormStatus.charged) return false;
  return !charged || (charged.receivableFee ?? 0) !== add(charged.receivedPrice, charged.refundedFee);
}

const isFullyCharged = ({
  chargeStatus,
  isPartChargeFee,
}: PrescriptionWesternForm | PrescriptionProductForm): boolean =>
  (chargeStatus ?? ChargeFormStatus.unCharged) >= ChargeFormStatus.charged && !isPartChargeFee;

/** A prescription of western medicines or infusions; the other kinds add to it. */
export class PrescriptionWesternForm {
  id?: string;
  keyId?: string;
  sort?: number;
  @JsonProperty({ type: Array, clazz: PrescriptionFormItem })
  prescriptionFormItems?: PrescriptionFormItem[];
  psychotropicNarcoticType?: PsychotropicNarcoticTypeEnum;
  specification?: string;
  /** what they mean depends on the kind of the form */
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
  /** the total that was bargained */
  expectedTotalPrice?: number;
  /** the lowest total that can be bargained for */
  canAdjustmentMinFee?: number;
  isTotalPriceChanged?: number;
  /** the form's share of what was bargained on the sheet */
  sheetFlatPrice?: number;

  /** The medicine is handed out only against the identity of whoever fetches it. */
  get isNeedPsychotropicNarcoticEmployee(): boolean {
    return needsAgentIdentity(this.psychotropicNarcoticType);
  }

  get isPartChargeFee(): boolean {
    return isPartCharged(this.chargeStatus, this);
  }

  /** What was paid, once it is; before that, what the form costs. */
  get displayTotalPrice(): number | undefined {
    return (this.isPaid ? this.receivedPrice : this.totalPrice) ?? this.localTotalPrice;
  }

  /** The service's total, or what the lines come to while it has none. */
  get localTotalPrice(): number | undefined {
    return this.totalPrice ?? _localTotalPrice(this.prescriptionFormItems);
  }

  protected get isPaid(): boolean {
    return isFullyCharged(this);
  }
}

/** What the medicines of a herbal prescription cost, without processing and delivery. */
interface MedicinePriceInfo extends Charged {
  totalPrice?: number;
}

/** A herbal prescription. */
export class PrescriptionChineseForm extends PrescriptionWesternForm {
  doseCount?: number;
  // as the doctor chose them from the lists
  usage?: string;
  dailyDosage?: string;
  freq?: string;
  usageLevel?: string;
  usageDays?: string;
  requirement?: string;
  /** how granules are counted */
  eqConversionRule?: ChineseMedicineSpecType;

  // processing, of the kind `usageType` and `usageSubType`
  isDecoction?: boolean;
  processName?: string;
  /** for one dose */
  processBagUnitCount?: number;
  /** 袋 or 格 */
  processBagUnit?: string;
  /** bags in all */
  totalProcessCount?: number;
  processRemark?: string;
  /** for questions about the processing */
  contactMobile?: string;

  // an outside pharmacy
  vendorId?: string;
  vendorName?: string;
  /** with `vendorId` it names one offer */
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
    // the service's totals are for all doses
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

  /** The usage that the next new prescription starts with. */
  get prescriptionInputUsageInfo(): PrescriptionDefaultUsage {
    const { usage, dailyDosage, freq, usageLevel } = this;
    return Object.assign(new PrescriptionDefaultUsage(), { usage, dailyDosage, freq, usageLevel });
  }

  /** Grams of one dose, as they are written. */
  computePrescriptionDosageWeight(): number {
    const weighed = (this.prescriptionFormItems ?? []).filter(({ unit }) => unit === "g");
    return add(...weighed.map((line) => amountOf(line)?.grams));
  }
}

/** Plasters, acupuncture, moxibustion and the like: `usageType` is an `ExternalPRUsageTypeEnum`. */
export class PrescriptionExternalForm extends PrescriptionWesternForm {
  get isTieFu(): boolean {
    return this.usageType === ExternalPRUsageTypeEnum.tieFu;
  }
  /** a plaster that is freshly prepared from herbs */
  get isSelfPrepared(): boolean {
    return this.isTieFu && this.usageSubType === TieFuUsageSubTypeEnum.xianPeiTie;
  }
}

/** Treatments, examinations, materials or other goods, each kind in a form of its own. */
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

  /** As of a prescription. */
  get displayTotalPrice(): number | undefined {
    return (isFullyCharged(this) ? this.receivedPrice : undefined) ?? this.localTotalPrice;
  }

  get localTotalPrice(): number {
    return this.totalPrice ?? _localTotalPrice(this.productFormItems);
  }
}

/** The outside pharmacy that was chosen for a herbal prescription. */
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
  /** in which states it hands the medicine over */
  vendorAvailableMedicalStates?: string[];
  /** the share of the herbs' weight that is left after processing, at most and at least */
  finishedRate?: number;
  finishedRateMin?: number;
  /** the least that it processes */
  minimum?: number;
  ingredientPrice?: number;
  businessScopeConfig?: BusinessScopeConfig;
}

/** How a herbal prescription is processed. */
export class ChinesePrescriptionProcessingInfoRsp {
  isDecoction?: boolean;
  usageType?: number;
  usageSubType?: number;
  /** for one dose */
  processBagUnitCount?: number;
  contactMobile?: string;
  processName?: string;
  /** bags in all */
  totalProcessCount?: number;
  processRemark?: string;
}
