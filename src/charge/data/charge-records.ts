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

/** What a sheet comes to. All of it is the service's but the last member. */
export class ChargeSheetSummary {
  /** before discounts; what was taken back doesn't count */
  totalFee?: number;
  /** negative */
  discountFee?: number;
  needPayFee?: number;
  receivedFee?: number;
  refundedFee?: number;
  /** what the patient still owes the clinic of what counts as received */
  oweFee?: number;
  /** after discounts and the clinic's rounding */
  afterRoundingDiscountedTotalFee?: number;
  /** the bargain over the whole sheet, while it is unpaid */
  draftAdjustmentFee?: number;
  /** the same of a paid sheet; above 0 it made the sheet dearer */
  netAdjustmentFee?: number;
  /** for lines already refunded, but not yet paid back */
  owedRefundFee?: number;
  /** set on this device: the price that the cashier asks for. Any other change of a price empties it. */
  expectedTotalPrice__?: number;
}

/** The nurse station's head of a sheet that it opened. */
export class TherapySheet {
  doctorId?: string;
  doctorName?: string;
  departmentId?: string;
  departmentName?: string;
  diagnosis?: string;
  diagnosisInfos?: DiagnosisInfo[];
}

/**
 * A charge sheet: all that one visit, sale or treatment costs. The service owns it and computes every price; this device
 * changes a copy, has it calculated and sends it back. Pages and their dialogs share one record and change it in place.
 * For a trial, map the record again: that copies it with all its forms and lines.
 */
export class ChargeInvoiceDetailData {
  /** absent while the sheet is on this device only */
  id?: string;
  localDraftId?: string;
  patientOrderId?: string;
  status?: ChargeStatus;
  statusName?: string;
  type?: ChargeInvoiceType;
  retailType?: number;
  source?: number;
  /** 1: of an online consultation */
  isOnline?: number;
  isClosed?: boolean;
  /** The patient owes money on it. */
  isFromOweList?: boolean;
  /** a sale that was put on hold; it may keep lines without a count */
  isNetworkDraft?: boolean;
  /** charged anew after a refund */
  reCharge__?: boolean;
  clinicId?: string;
  clinicName?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  created?: Date;
  /** in lists: what is on the sheet, in a few words */
  abstractInfo?: string;
  /** Names the state in which the sheet was sent. The service refuses money for one that has changed since. */
  dataSignature?: string;

  @JsonProperty({ type: Patient })
  patient?: Patient;
  patientId?: string;
  /** whose member card is used, if it is */
  memberId?: string;
  useMemberFlag?: number | boolean;
  /** of a member who was chosen here: the service names one only together with a discount */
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
  /** only with what can be refunded: by which modes money can go back */
  @JsonProperty({ type: Array, clazz: PaymentSummaryInfo })
  paymentSummaryInfos?: PaymentSummaryInfo[];
  @JsonProperty({ type: Array, clazz: ChargeAction })
  chargeActions?: ChargeAction[];
  /** who has corrected by which modes it was paid */
  @JsonProperty({ type: Array, clazz: ChangePayModeRecord })
  changePayModeRecords?: ChangePayModeRecord[];

  /** for questions about the processing of herbs */
  contactMobile?: string;
  /** 1: the medicines are sent to the patient */
  deliveryType__?: number;
  @JsonProperty({ type: DeliveryInfo })
  deliveryInfo?: DeliveryInfo;
  deliveryFee?: number;

  // what may lower the price, with the cashier's choices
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

  /** bits of `ChargeLockStatus` */
  lockStatus?: number;
  /** payments that still wait for their payer */
  chargePayTransactionIds?: string[];
  /** the locks on the patient's visit */
  @JsonProperty({ type: Array, clazz: PatientOrderLockDetail })
  copyPatientOrderLocks?: PatientOrderLockDetail[];
  /** the service refuses changes, for the reason given */
  isDisabledOperate?: boolean;
  disabledOperateReason?: string;
  /** bits of `QueryExceptionType`: payments that went wrong */
  queryExceptionType?: number;

  // the nurse station's side of the sheet
  @JsonProperty({ type: TherapySheet })
  therapySheet?: TherapySheet;
  executeStatus?: number;
  onlyExecuteAfterPaid?: boolean;
  /** The patient is in long-term care. */
  isHospitalizationSheet?: boolean;
  /** the visit as which the whole care counts */
  hospitalPatientOrderId?: string;
  registrationId__?: string;

  get isLocalDraft(): boolean {
    return this.status === ChargeStatus.draft;
  }

  /** Over the counter, or by the nurse station: no doctor has ordered anything. */
  get isSale(): boolean {
    return this.type === ChargeInvoiceType.retail || this.type === ChargeInvoiceType.therapy;
  }

  /** Whether a new draft is worth keeping. */
  hasContent(): boolean {
    const { chargeForms, patient, sellerId } = this;
    return !!(chargeForms?.length || patient?.name || sellerId || patient?.mobile || patient?.age?.displayAge);
  }

  /** Only a sale on hold that nobody is paying. */
  canDelete(): boolean {
    const isUnpaid = this.status === ChargeStatus.unCharged || this.status === ChargeStatus.draft;
    const isHeldSale = this.type === ChargeInvoiceType.retail && !!this.isNetworkDraft;
    return isUnpaid && isHeldSale && !this.lockStatus && !this.reCharge__;
  }

  // who is working on the sheet

  /** The patient is paying. */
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
  /** A lock on the consultation alone keeps nobody from charging it. */
  get chargeLocks(): PatientOrderLockDetail[] {
    const locks = this.copyPatientOrderLocks ?? [];
    return locks.filter(({ businessKey, status }) => businessKey === PatientOrderLockType.chargeSheet && !!status);
  }

  /** A payment by the social insurance went wrong. */
  get isSheBaoAbnormal(): boolean {
    return ((this.queryExceptionType ?? 0) & QueryExceptionType.shebaoPay) !== 0;
  }
  /** A payment by another channel did. */
  get isNotSheBaoAbnormal(): boolean {
    return ((this.queryExceptionType ?? 0) & ~QueryExceptionType.shebaoPay) !== 0;
  }

  // forms and lines

  /** Gives each form and line a key of its own; those that have one keep it. */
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

  /** Looks in the first form of that source only. */
  getChargeFormItem(sourceFormType: ChargeSourceFormType, productType: GoodsType): ChargeFormItem | undefined {
    return this.chargeForms?.find((form) => form.sourceFormType === sourceFormType)?.getFormItem(productType);
  }

  /**
   * The form that charges the processing of a herbal form, made when it is missing. A sheet that the service doesn't know
   * has no ids yet: without one it is the first processing form.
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

  /** How a herbal form is processed, to be changed in place. */
  getProcessInfo(chargeFormId?: string): ProcessInfo {
    const form = this.createDecoctionForm(chargeFormId);
    form.processInfo ??= new ProcessInfo();
    return form.processInfo;
  }

  /** A sale on hold comes back without what only this device knows of its orders from outside pharmacies. */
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

  // promotions

  /** To be unchecked after every change of what the sheet holds: the points that were chosen may no longer fit. */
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
