// The service imports this file too, so it must not import anything.

/** `status` of a charge sheet. */
export enum ChargeStatus {
  unCharged = 0,
  partCharged = 1,
  charged = 2,
  partRefunded = 3,
  refunded = 4,
  /** only used on this device */
  draft = 1000,
}

/** `status` of a form. From `charged` on, something was paid. Lines have other codes. */
export enum ChargeFormStatus {
  unCharged = 0,
  charged = 1,
  refunded = 4,
  /** removed from the sheet */
  chargeBack = 3,
  /** only used on this device */
  partCharged = 1001,
}

/** `status` of a line. Forms have other codes. */
export enum ChargeFormItemStatus {
  unCharged = 0,
  charged = 1,
  refunded = 2,
  /** removed from the sheet */
  chargeBack = 3,
  partRefund = 4,
  /** only used on this device */
  partCharged = 1001,
}

/** `type` of a charge sheet. */
export enum ChargeInvoiceType {
  outpatient = 2,
  retail = 3,
  /** created at the nurse station */
  therapy = 6,
  onlineConsultation = 7,
  /** a prescription that was renewed online */
  clonePrescription = 8,
  consultationScheme = 15,
}

/** Where a charge sheet was created. */
export enum ChargeInvoiceSource {
  registration = 1,
  outpatient = 2,
  retail = 3,
  memberRecharge = 5,
  therapy = 6,
  onlineOutpatient = 7,
  clonePrescription = 8,
  familyDoctorSign = 9,
  examinationInspection = 12,
}

/** The bits of a charge sheet's `lockStatus`, which tell who has locked it against changes. */
export enum ChargeLockStatus {
  unlock = 0,
  /** the patient is paying online */
  patientQuorin = 2,
  /** the patient is paying at a self-service machine */
  patientDevice = 4,
  chargeStation = 8,
  chargeRefund = 16,
}

/** The source of a form. Product forms of consultation sheets use the same codes. */
export enum ChargeSourceFormType {
  registration = 1,
  /** the fee of an online consultation */
  consultation = 2,
  westernPrescription = 3,
  infusionPrescription = 4,
  chinesePrescription = 5,
  externalPrescription = 6,
  /** laboratory tests and examinations */
  examination = 7,
  treatment = 8,
  material = 9,
  goods = 10,
  package = 11,
  nurseProductFee = 12,
  glasses = 13,
  surgery = 14,
  othersFee = 15,
  /** additional fees */
  additional = 16,
  decoction = 17,
  delivery = 18,
  /** ordered from an outside pharmacy */
  airPharmacy = 19,
  /** Only for queries: finds air-pharmacy forms as well as herbal ones of a virtual pharmacy. */
  airPharmacyAndVirtual = 1019,
}

/** Bits that tell by which channels payments have failed. */
export enum QueryExceptionType {
  shebaoPay = 1,
  kivPay = 2,
  wechatPay = 4,
  promotionCardPay = 8,
  memberCardPay = 16,
}

/** How the service rounds the total. A jiao is 0.1 yuan. */
export enum ChargeRoundingType {
  keep = 0,
  upToJiao = 1,
  upToYuan = 2,
  downToJiao = 3,
  downToYuan = 4,
  roundToJiao = 5,
  roundToYuan = 6,
}

/** `payMode` of a payment. */
export enum PayMethod {
  payCash = 1,
  payWechat = 2,
  payAli = 3,
  payBankCard = 4,
  /** social insurance */
  payHealthCard = 5,
  payMemberCard = 6,
  /** the service's own channel for payments by code; `KIVScanPayMethod` has the details */
  payKIVPay = 7,
  /** a prepaid card of the patient */
  payThirdCardPay = 8,
  /** not paid yet: a debt of the patient */
  payOwe = 9,
}

/**
 * Whether money paid this way can only be refunded the same way. The payment method of a charged sheet can't be
 * corrected to or from these, since they can't have been recorded by mistake.
 */
export const isBoundPayMethod = (method: PayMethod | undefined): boolean =>
  method === PayMethod.payHealthCard ||
  method === PayMethod.payMemberCard ||
  method === PayMethod.payThirdCardPay ||
  method === PayMethod.payKIVPay ||
  method === PayMethod.payOwe;

/** `paySubMode` of `payKIVPay`. */
export enum KIVScanPayMethod {
  wechatNative = 5,
  wechatJs = 6,
  wechatMini = 7,
  aliNative = 8,
  qqNative = 9,
  unionNative = 10,
  /** the cashier scans the payer's code */
  scanQrCode = 11,
}

/** Bits that tell the state of a sheet's invoice. */
export enum InvoiceStatusFlag {
  toBeInvoiced = 1,
  invoiceHasBeenIssued = 2,
  invoiceAmountAbnormal = 4,
}

/** The pharmacy's step after which a line can't simply be refunded any more. */
export enum RefundRestrictionStatus {
  /** dispensing */
  drugs = 0,
  audit = 1,
  /** compounding */
  deployment = 2,
}

/** The skin test of an infusion line. */
export enum ExecuteInfusionSkinTestStatus {
  needSkin = 1,
  continuedUse = 2,
  /** exempt */
  noSkin = 3,
}

/** `chargeType` of a prescription line. */
export enum DispensingFormItemsSourceItemType {
  default = 0,
  /** the patient brings the medicine himself */
  noCharge = 1,
}

/** What a bargaining rule applies to. */
export enum MatchType {
  GOODS_TYPE = 1,
  GOODS = 2,
  EMPLOYEE = 3,
}

/** `businessKey` of bargaining rules that list employees. */
export enum BargainingBusinessKey {
  /** for charging */
  adjustEmployeeMatch = "charge.adjust.employee",
  /** for the consultation sheet */
  outpatientAdjustEmployeeMatch = "outpatient.adjust.employee",
}

/** Why a line can't be refunded. */
export enum PreCheckItemType {
  /** not yet returned to the pharmacy */
  UNRETURNED = 1,
  /** must be refunded too, because the social insurance has paid it */
  UNSELECTED = 2,
  /** can only be refunded completely */
  UNSELECTED_ALL = 3,
}

/** Why a payment can't be refunded the same way. */
export enum DisableRefundCode {
  /** already refunded completely */
  refunded = 0,
  /** the prepaid card has expired or was cancelled */
  patientCard = 10,
  /** the member's card is no longer valid */
  memberCard = 20,
}

/** Whether a promotion, gift, coupon or points offer can be used. */
export enum ChargePromotionUseType {
  cannotUsed = 0,
  canUsed = 1,
}

/** How a bill is sent to the patient. */
export enum SendOrderInfoModes {
  manualPush = 0,
  systemAutomaticPush = 1,
  patientScan = 2,
}

/** `isFixedData` of a line: whether a calculation keeps its chosen batches. */
export enum CalculateLockFlag {
  unlock = 0,
  lock = 1,
}

/** The group number of ungrouped lines during editing. It is higher than any real one, so that they come last. */
export const maxGroupId = 9999;

/** How the clinic pays its own orders, or tops up its wallet. */
export enum WalletPayMode {
  wallet = 1,
  wechat = 2,
  alipay = 3,
  otherPay = 4,
  /** transfer to the company's bank account */
  transferPublic = 10000,
}

/** How the clinic's own payment is made. */
export enum WalletPaySubMode {
  /** in an app on this device */
  app = 1,
  /** by scanning a code */
  qrScan = 2,
}

export enum WalletPayStatus {
  waiting = 0,
  success = 1,
}

/** The tabs of charging, sent as `tab`. */
export enum ChargeListViewTabId {
  tabNormal = 0,
  /** sales on hold */
  tabPending = 1,
  /** sheets with a debt of the patient */
  tabOwe = 2,
}

/** `payStatus`. While a payment is waiting, ask for its state with its `chargePayTransactionId`. */
export enum ChargePayStatus {
  waiting = 1,
  paid = 2,
  failed = 3,
}

/** `payType` of a calculation. */
export enum ChargeCalculatePayType {
  /** the amount to pay */
  charge = 0,
  /** the amount to pay for a refunded sheet that is charged again */
  renew = 1,
  /** the amount to refund for the chosen lines */
  refund = 2,
}
