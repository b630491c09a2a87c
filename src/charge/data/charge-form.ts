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

/** What an outside pharmacy is told about the prescription. */
export class ChargeFormMedicalRecord {
  doctorId?: string;
  doctorName?: string;
  chiefComplaint?: string;
  diagnosis?: string;
  /** the note on the order */
  comment?: string;
}

/** The lines of a charge sheet that came from one source: a prescription, the treatments, the registration fee ... */
export class ChargeForm {
  /** absent on a form that was added on this device */
  id?: string;
  /** names the form on this device and in calculations */
  keyId?: string;
  chargeSheetId?: string;
  sourceFormType?: ChargeSourceFormType;
  status?: ChargeFormStatus;
  @JsonProperty({ type: Array, clazz: ChargeFormItem })
  chargeFormItems?: ChargeFormItem[];
  /** what the pharmacy has to take back before any of it is refunded */
  refundRestriction?: RefundRestrictionStatus;

  totalPrice?: number;
  /** negative */
  totalDiscountPrice?: number;
  /** the total that the cashier asked for; the service's `expectedPriceFlag` then no longer holds */
  expectedTotalPrice?: number;
  expectedPriceFlag?: number;

  // herbal prescriptions
  /** 中药饮片 or 中药颗粒 */
  specification?: string;
  @JsonProperty({ type: ChargeUsageInfo })
  usageInfo?: ChargeUsageInfo;
  /** set on this device, for as long as no line has a dose count */
  doseCount__?: number;
  pharmacyType?: PharmacyType;
  pharmacyNo?: number;
  pharmacyName?: string;
  /** on a processing form: how, and for which herbal form */
  @JsonProperty({ type: ProcessInfo })
  processInfo?: ProcessInfo;

  // orders from an outside pharmacy
  vendorId?: string;
  /** a `UsageScopeId` */
  usageScopeId?: string;
  /** a `MedicineScopeId` */
  medicineStateScopeId?: string;
  vendor__?: AirPharmacyVendor;
  usageScopeName__?: string;
  /** among the forms with the same vendor and usage scope */
  sort?: number;
  @JsonProperty({ type: DeliveryInfo })
  deliveryInfo?: DeliveryInfo;
  @JsonProperty({ type: ChargeFormMedicalRecord })
  medicalRecord?: ChargeFormMedicalRecord;
  isCanBeRefund?: number;
  /** 1: the clinic has yet to pay the pharmacy for the order `airPharmacyOrderId` */
  isAirPharmacyNeedPaid?: number;
  airPharmacyOrderId?: string;

  /** Tells the form from the sheet's others for as long as the sheet is edited. */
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
  /** herbal, whichever of the clinic's pharmacies dispenses it */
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
  /** With the discounts taken off. */
  get totalRealPayPrice(): number {
    return rules.totalRealPayPrice(this);
  }
  get doseCount(): number | undefined {
    return rules.doseCount(this);
  }
  /** How many lines can be refunded. */
  get __ChinesePrescriptionDispensedUnit(): number {
    return rules.dispensedUnit(this);
  }
  get currentCanRefundDoseCount(): number {
    return rules.currentCanRefundDoseCount(this);
  }
  /** Moves the form with all its lines to another pharmacy. */
  handleChangePharmacy(pharmacy?: rules.PharmacyChoice): void {
    rules.handleChangePharmacy(this, pharmacy);
  }
}
