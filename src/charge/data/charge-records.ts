import { PatientOrderLockDetail, PatientOrderLockType } from "@/base-business/online-message/patient-order-lock";
import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import { UUIDGen } from "@/common-base-module/uuid";
import { GoodsType, PharmacyType } from "@/data/goods/goods-types";
import type { DiagnosisInfo } from "@/data/medical-record/record-parts";
import { DeliveryInfo } from "@/data/patient/delivery-info";
import { Patient } from "@/data/patient/patient";
import {
  ChargeInvoiceType,
  ChargeLockStatus,
  ChargeSourceFormType,
  ChargeStatus,
  QueryExceptionType,
} from "./charge-codes";
import { ChargeForm } from "./charge-form";
import { ChargeFormItem } from "./charge-form-item";
import * as rules from "./charge-rules";
import { ProcessInfo } from "./charge-settings";
import { ChangePayModeRecord, ChargeAction, ChargeTransaction, PaymentSummaryInfo } from "./payment/payment-records";
import * as promotions from "./promotion-records";
import { ChargeUsageInfo } from "./usage-info";

export { ChargeForm, ChargeFormMedicalRecord } from "./charge-form";
export { ChargeFormItem, type ChargeProductInfo, toProductionInfo } from "./charge-form-item";

/** The sums of a sheet. The service calculates all but the last member. */
export class ChargeSheetSummary {
  /** before discounts, and without lines that were removed */
  totalFee?: number;
  /** a negative number */
  discountFee?: number;
  needPayFee?: number;
  receivedFee?: number;
  refundedFee?: number;
  /** the part of `receivedFee` that the patient hasn't paid yet */
  oweFee?: number;
  /** the total after discounts and rounding */
  afterRoundingDiscountedTotalFee?: number;
  /** the change of the total price while the sheet is unpaid */
  draftAdjustmentFee?: number;
  /** the change of the total price of a paid sheet; above 0 it became more expensive */
  netAdjustmentFee?: number;
  /** already refunded but not paid out yet */
  owedRefundFee?: number;
  /** the total price that the cashier has requested; only used on this device. Any other price change clears it. */
  expectedTotalPrice__?: number;
}

/** The nurses' data of a sheet that was created at the nurse station. */
export class TherapySheet {
  doctorId?: string;
  doctorName?: string;
  departmentId?: string;
  departmentName?: string;
  diagnosis?: string;
  diagnosisInfos?: DiagnosisInfo[];
}

/**
 * A charge sheet: everything to pay for a visit, sale or treatment. The service calculates all prices: this device
 * changes a copy, has it calculated and sends it back. A page and its dialogs share one record and change it in place.
 * To try something out, make a copy with `JsonMapper`, which includes all forms and lines.
 */
export class ChargeInvoiceDetailData {
  /** absent while the sheet is only on this device */
  id?: string;
  localDraftId?: string;
  patientOrderId?: string;
  status?: ChargeStatus;
  statusName?: string;
  type?: ChargeInvoiceType;
  retailType?: number;
  source?: number;
  /** 1: belongs to an online consultation */
  isOnline?: number;
  isClosed?: boolean;
  /** Whether the patient has a debt on it. */
  isFromOweList?: boolean;
  /** a sale on hold, which may contain lines without a quantity */
  isNetworkDraft?: boolean;
  /** whether it is charged again after a refund */
  reCharge__?: boolean;
  clinicId?: string;
  clinicName?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  created?: Date;
  /** a short summary for lists */
  abstractInfo?: string;
  /** Identifies the version of the sheet. The service refuses payments for an outdated version. */
  dataSignature?: string;

  @JsonProperty({ type: Patient })
  patient?: Patient;
  patientId?: string;
  /** the member whose card is used */
  memberId?: string;
  useMemberFlag?: number | boolean;
  /** the level of a member chosen on this device, because the service only sends it together with a discount */
  memberType__?: string;
  doctorId?: string;
  doctorName?: string;
  departmentId?: string;
  departmentName?: string;
  consultantId?: string;
  consultantName?: string;
  sellerId?: string;
  sellerName?: string;
  sellerDepartmentId?: string;
  sellerDepartmentName?: string;
  diagnosis?: string;
  diagnosisInfos?: DiagnosisInfo[];
  chiefComplaint?: string;

  @JsonProperty({ type: Array, clazz: ChargeForm })
  chargeForms?: ChargeForm[];
  @JsonProperty({ type: ChargeSheetSummary })
  chargeSheetSummary?: ChargeSheetSummary;
  @JsonProperty({ type: Array, clazz: ChargeTransaction })
  chargeTransactions?: ChargeTransaction[];
  /** only loaded for refunds: the payment methods to which money can be refunded */
  @JsonProperty({ type: Array, clazz: PaymentSummaryInfo })
  paymentSummaryInfos?: PaymentSummaryInfo[];
  @JsonProperty({ type: Array, clazz: ChargeAction })
  chargeActions?: ChargeAction[];
  /** corrections of the payment methods */
  @JsonProperty({ type: Array, clazz: ChangePayModeRecord })
  changePayModeRecords?: ChangePayModeRecord[];

  /** the number to call with questions about the processing of herbs */
  contactMobile?: string;
  /** 1: the medicines are sent to the patient */
  deliveryType__?: number;
  @JsonProperty({ type: DeliveryInfo })
  deliveryInfo?: DeliveryInfo;
  deliveryFee?: number;

  // available discounts, with the cashier's choices
  @JsonProperty({ type: Array, clazz: promotions.Promotion })
  promotions?: promotions.Promotion[];
  @JsonProperty({ type: Array, clazz: promotions.GiftPromotion })
  giftRulePromotions?: promotions.GiftPromotion[];
  @JsonProperty({ type: Array, clazz: promotions.CouponPromotion })
  couponPromotions?: promotions.CouponPromotion[];
  @JsonProperty({ type: promotions.PatientPointsInfo })
  patientPointsInfo?: promotions.PatientPointsInfo;
  @JsonProperty({ type: Array, clazz: promotions.PatientCardPromotion })
  patientCardPromotions?: promotions.PatientCardPromotion[];
  @JsonProperty({ type: Array, clazz: promotions.PatientPointDeductProductPromotions })
  patientPointDeductProductPromotions?: promotions.PatientPointDeductProductPromotions[];

  /** a sum of `ChargeLockStatus` values */
  lockStatus?: number;
  /** payments still waiting for the payer */
  chargePayTransactionIds?: string[];
  /** the locks of the patient's visit */
  @JsonProperty({ type: Array, clazz: PatientOrderLockDetail })
  copyPatientOrderLocks?: PatientOrderLockDetail[];
  /** whether the service refuses changes; the reason is in `disabledOperateReason` */
  isDisabledOperate?: boolean;
  disabledOperateReason?: string;
  /** a sum of `QueryExceptionType` values: failed payments */
  queryExceptionType?: number;

  // data of the nurse station
  @JsonProperty({ type: TherapySheet })
  therapySheet?: TherapySheet;
  executeStatus?: number;
  onlyExecuteAfterPaid?: boolean;
  /** Whether the patient is in long-term care. */
  isHospitalizationSheet?: boolean;
  registrationId__?: string;

  get isLocalDraft(): boolean {
    return this.status === ChargeStatus.draft;
  }

  /** Whether it is a sale, made without a doctor's order at the counter or by the nurse station. */
  get isSale(): boolean {
    return this.type === ChargeInvoiceType.retail || this.type === ChargeInvoiceType.therapy;
  }

  /** Whether a new draft contains anything worth saving. */
  hasContent(): boolean {
    const { chargeForms, patient, sellerId } = this;
    return !!(chargeForms?.length || patient?.name || sellerId || patient?.mobile || patient?.age?.displayAge);
  }

  /** Only possible for a sale on hold that nobody is paying. */
  canDelete(): boolean {
    const isUnpaid = this.status === ChargeStatus.unCharged || this.status === ChargeStatus.draft;
    const isHeldSale = this.type === ChargeInvoiceType.retail && !!this.isNetworkDraft;
    return isUnpaid && isHeldSale && !this.lockStatus && !this.reCharge__;
  }

  // who is working on the sheet

  /** Whether the patient is paying. */
  get quorinOrSelfServiceMachines(): boolean {
    return this.isLockedBy(ChargeLockStatus.patientQuorin | ChargeLockStatus.patientDevice);
  }
  get chargeLockOrder(): boolean {
    return this.isLockedBy(ChargeLockStatus.chargeStation);
  }
  get chargebackLockSlip(): boolean {
    return this.isLockedBy(ChargeLockStatus.chargeRefund);
  }
  get orderIsLocking(): boolean {
    return this.chargeLocks.length > 0 || this.chargeLockOrder || this.chargebackLockSlip;
  }
  get isRefundLocking(): boolean {
    return this.chargeLocks.some(({ value }) => value?.chargeRefundOrder) || this.chargebackLockSlip;
  }
  get canEditChargeSheet(): boolean {
    return !this.isDisabledOperate && !this.orderIsLocking && !this.quorinOrSelfServiceMachines;
  }

  private isLockedBy(holders: number): boolean {
    return ((this.lockStatus ?? 0) & holders) !== 0;
  }
  /** The active locks on charging; a lock on the consultation doesn't prevent charging. */
  get chargeLocks(): PatientOrderLockDetail[] {
    const locks = this.copyPatientOrderLocks ?? [];
    return locks.filter(({ businessKey, status }) => businessKey === PatientOrderLockType.chargeSheet && !!status);
  }

  /** Whether a payment by the social insurance has failed. */
  get isSheBaoAbnormal(): boolean {
    return ((this.queryExceptionType ?? 0) & QueryExceptionType.shebaoPay) !== 0;
  }
  /** Whether a payment by another channel has failed. */
  get isNotSheBaoAbnormal(): boolean {
    return ((this.queryExceptionType ?? 0) & ~QueryExceptionType.shebaoPay) !== 0;
  }

  // forms and lines

  /** Gives a key to each form and line that has none. */
  fillKeyIds(): void {
    for (const form of this.chargeForms ?? []) {
      form.keyId ||= UUIDGen.generate();
      for (const item of form.chargeFormItems ?? []) item.keyId ||= UUIDGen.generate();
    }
  }

  getChargeForm(sourceFormType: ChargeSourceFormType): ChargeForm | undefined {
    return this.chargeForms?.find((form) => isFrom(form, sourceFormType));
  }

  getFilterChargeForm(sourceFormType: ChargeSourceFormType): ChargeForm[] | undefined {
    return this.chargeForms?.filter((form) => isFrom(form, sourceFormType));
  }

  /** Only searches the first form with this source. */
  getChargeFormItem(sourceFormType: ChargeSourceFormType, productType: GoodsType): ChargeFormItem | undefined {
    return this.chargeForms?.find((form) => form.sourceFormType === sourceFormType)?.getFormItem(productType);
  }

  /**
   * The form for the processing fees of a herbal form; created if missing. A sheet that the service doesn't know has no
   * form ids yet: then leave out `chargeFormId` to get the first one.
   */
  createDecoctionForm(chargeFormId?: string): ChargeForm {
    const existing = this.chargeForms?.find(
      (form) => form.isDecoction && (!chargeFormId || form.processInfo?.chargeFormId === chargeFormId),
    );
    if (existing) return existing;

    const fee = new ChargeFormItem();
    fee.keyId = UUIDGen.generate();
    fee.productType = GoodsType.decoctionFee;
    fee.name = "加工费";
    fee.unitCount = 1;
    fee.checked = true;

    const form = new ChargeForm();
    form.keyId = UUIDGen.generate();
    form.chargeSheetId = chargeFormId;
    form.sourceFormType = ChargeSourceFormType.decoction;
    form.chargeFormItems = [fee];
    form.processInfo = new ProcessInfo();
    form.processInfo.chargeFormId = chargeFormId;
    this.chargeForms?.push(form);
    return form;
  }

  /** How a herbal form is processed. Change the record in place. */
  getProcessInfo(chargeFormId?: string): ProcessInfo {
    const form = this.createDecoctionForm(chargeFormId);
    form.processInfo ??= new ProcessInfo();
    return form.processInfo;
  }

  /**
   * Restores details of outside pharmacies' orders that only this device has, since the service doesn't send them for a
   * sale on hold.
   */
  fixAirPharmacyPrescriptionInfo(): void {
    for (const form of this.getFilterChargeForm(ChargeSourceFormType.airPharmacy) ?? []) {
      form.pharmacyType ??= PharmacyType.air;
      form.usageInfo ??= new ChargeUsageInfo();
      form.doseCount__ ??= form.doseCount;
    }
  }

  get decoctionFee(): number {
    return rules.decoctionFee(this);
  }

  // discounts

  /** Set it to false after each change of the sheet's content, because the chosen points may not fit any more. */
  markPatientPointsInfoChecked(checked: boolean): void {
    if (this.patientPointsInfo) this.patientPointsInfo.checked = checked;
  }
  get promotionsTotalPrice(): number {
    return promotions.promotionsTotalPrice(this);
  }
  computedDiscountPricce(list?: { checked?: boolean; discountPrice?: number }[]): number {
    return promotions.computedDiscountPricce(list);
  }
  get computedTotalDeductPrice(): ReturnType<typeof promotions.computedTotalDeductPrice> {
    return promotions.computedTotalDeductPrice(this);
  }
  get computedPointDeductProductInfo(): ReturnType<typeof promotions.computedPointDeductProductInfo> {
    return promotions.computedPointDeductProductInfo(this);
  }
}

function isFrom(form: ChargeForm, sourceFormType: ChargeSourceFormType): boolean {
  if (sourceFormType !== ChargeSourceFormType.airPharmacyAndVirtual) return form.sourceFormType === sourceFormType;
  return form.isAirPharmacy || (form.isChinesePrescription && form.isVirtualPharmacy);
}
