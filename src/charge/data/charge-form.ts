import { JsonProperty } from "@/common-base-module/json-mapper";
import { UUIDGen } from "@/common-base-module/uuid";
import { type GoodsType, PharmacyType } from "@/data/goods/goods-types";
import { DeliveryInfo } from "@/data/patient/delivery-info";
import type { AirPharmacyVendor } from "./air-pharmacy/air-pharmacy-records";
import { type ChargeFormStatus, ChargeSourceFormType, type RefundRestrictionStatus } from "./charge-codes";
import { ChargeFormItem } from "./charge-form-item";
import * as rules from "./charge-rules";
import { ProcessInfo } from "./charge-settings";
import { ChargeUsageInfo } from "./usage-info";

/** The prescription's data for an outside pharmacy. */
export class ChargeFormMedicalRecord {
  doctorId?: string;
  doctorName?: string;
  chiefComplaint?: string;
  diagnosis?: string;
  /** the remark on the order */
  comment?: string;
}

/** The lines of a charge sheet that have the same source, such as a prescription or the registration. */
export class ChargeForm {
  /** absent for a form that was added on this device */
  id?: string;
  /** identifies the form on this device and in calculations */
  keyId?: string;
  chargeSheetId?: string;
  sourceFormType?: ChargeSourceFormType;
  status?: ChargeFormStatus;
  @JsonProperty({ type: Array, clazz: ChargeFormItem })
  chargeFormItems?: ChargeFormItem[];
  /** the pharmacy's step that must be undone before a refund */
  refundRestriction?: RefundRestrictionStatus;

  totalPrice?: number;
  /** a negative number */
  totalDiscountPrice?: number;
  /** the total that the cashier has requested; when setting it, clear the service's `expectedPriceFlag` */
  expectedTotalPrice?: number;
  expectedPriceFlag?: number;

  // for herbal prescriptions
  /** "中药饮片" or "中药颗粒" */
  specification?: string;
  @JsonProperty({ type: ChargeUsageInfo })
  usageInfo?: ChargeUsageInfo;
  /** the number of doses while no line has one; only used on this device */
  doseCount__?: number;
  pharmacyType?: PharmacyType;
  pharmacyNo?: number;
  pharmacyName?: string;
  /** for a form with processing fees: how the herbs are processed, and of which form */
  @JsonProperty({ type: ProcessInfo })
  processInfo?: ProcessInfo;

  // for orders from an outside pharmacy
  vendorId?: string;
  /** a `UsageScopeId` */
  usageScopeId?: string;
  /** a `MedicineScopeId` */
  medicineStateScopeId?: string;
  vendor__?: AirPharmacyVendor;
  usageScopeName__?: string;
  /** its number among the forms with the same pharmacy and product */
  sort?: number;
  @JsonProperty({ type: DeliveryInfo })
  deliveryInfo?: DeliveryInfo;
  @JsonProperty({ type: ChargeFormMedicalRecord })
  medicalRecord?: ChargeFormMedicalRecord;
  isCanBeRefund?: number;
  /** 1: the clinic hasn't paid the pharmacy yet for the order `airPharmacyOrderId` */
  isAirPharmacyNeedPaid?: number;
  airPharmacyOrderId?: string;

  /** Identifies the form while the sheet is edited. */
  compareKey(): string {
    const key = this.keyId || this.id;
    if (key) return key;
    this.keyId = UUIDGen.generate();
    return this.keyId;
  }

  getFormItem(productType: GoodsType): ChargeFormItem | undefined {
    return this.chargeFormItems?.find((item) => item.productType === productType);
  }

  get isWesternPrescription(): boolean {
    return this.sourceFormType === ChargeSourceFormType.westernPrescription;
  }
  get isInfusionPrescription(): boolean {
    return this.sourceFormType === ChargeSourceFormType.infusionPrescription;
  }
  /** whether it is a herbal prescription, from whichever of the clinic's pharmacies */
  get isChinesePrescription(): boolean {
    return this.sourceFormType === ChargeSourceFormType.chinesePrescription;
  }
  get isExternal(): boolean {
    return this.sourceFormType === ChargeSourceFormType.externalPrescription;
  }
  get isAirPharmacy(): boolean {
    return this.sourceFormType === ChargeSourceFormType.airPharmacy;
  }
  get isVirtualPharmacy(): boolean {
    return this.pharmacyType === PharmacyType.virtual;
  }
  get isLocalPharmacy(): boolean {
    return (this.pharmacyType ?? PharmacyType.normal) === PharmacyType.normal;
  }
  get isDecoction(): boolean {
    return this.sourceFormType === ChargeSourceFormType.decoction;
  }
  get isDelivery(): boolean {
    return this.sourceFormType === ChargeSourceFormType.delivery;
  }
  get isConsultation(): boolean {
    return this.sourceFormType === ChargeSourceFormType.consultation;
  }
  get isTreatment(): boolean {
    return this.sourceFormType === ChargeSourceFormType.treatment;
  }
  get isExamination(): boolean {
    return this.sourceFormType === ChargeSourceFormType.examination;
  }
  get isMaterial(): boolean {
    return this.sourceFormType === ChargeSourceFormType.material;
  }
  get isGoods(): boolean {
    return this.sourceFormType === ChargeSourceFormType.goods;
  }
  get isPackage(): boolean {
    return this.sourceFormType === ChargeSourceFormType.package;
  }
  get isNurseProductFee(): boolean {
    return this.sourceFormType === ChargeSourceFormType.nurseProductFee;
  }
  get isGlasses(): boolean {
    return this.sourceFormType === ChargeSourceFormType.glasses;
  }
  get isSurgery(): boolean {
    return this.sourceFormType === ChargeSourceFormType.surgery;
  }
  get isOthersFee(): boolean {
    return this.sourceFormType === ChargeSourceFormType.othersFee;
  }
  get isAdditional(): boolean {
    return this.sourceFormType === ChargeSourceFormType.additional;
  }

  displayUsageInfo(separator = "，"): string {
    return rules.formUsageInfo(this, separator);
  }
  getDeliveryInfo(): DeliveryInfo | undefined {
    return rules.getDeliveryInfo(this);
  }
  /** The price after discounts. */
  get totalRealPayPrice(): number {
    return rules.totalRealPayPrice(this);
  }
  get doseCount(): number | undefined {
    return rules.doseCount(this);
  }
  /** The number of lines that can be refunded. */
  get __ChinesePrescriptionDispensedUnit(): number {
    return rules.dispensedUnit(this);
  }
  get currentCanRefundDoseCount(): number {
    return rules.currentCanRefundDoseCount(this);
  }
  /** Changes the pharmacy of the form and all its lines. */
  handleChangePharmacy(pharmacy?: rules.PharmacyChoice): void {
    rules.handleChangePharmacy(this, pharmacy);
  }
}
