// Shared with the service, so this file imports nothing.

/** `status` of a charge sheet. */
export enum ChargeStatus {
  unCharged = 0,
  partCharged = 1,
  charged = 2,
  partRefunded = 3,
  refunded = 4,
  /** on this device only */
  draft = 1000,
}

/** `status` of a form. From `charged` on something was paid. The codes are not those of the lines. */
export enum ChargeFormStatus {
  unCharged = 0,
  charged = 1,
  refunded = 4,
  /** taken back from the sheet */
  chargeBack = 3,
  /** on this device only */
  partCharged = 1001,
}

/** `status` of a line. The codes are not those of the forms. */
export enum ChargeFormItemStatus {
  unCharged = 0,
  charged = 1,
  refunded = 2,
  /** taken back from the sheet */
  chargeBack = 3,
  partRefund = 4,
  /** on this device only */
  partCharged = 1001,
}

/** `type` of a charge sheet. */
export enum ChargeInvoiceType {
  outpatient = 2,
  retail = 3,
  /** opened at the nurse station */
  therapy = 6,
  onlineConsultation = 7,
  /** a renewed prescription, ordered online */
  clonePrescription = 8,
  consultationScheme = 15,
}

/** Where a charge sheet was started. */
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

/** Bits of a charge sheet's `lockStatus`: who keeps others from changing it. */
export enum ChargeLockStatus {
  unlock = 0,
  /** the patient pays online */
  patientQuorin = 2,
  /** the patient pays at a self-service machine */
  patientDevice = 4,
  chargeStation = 8,
  chargeRefund = 16,
}

/** What a form came from. The consultation sheet's product forms use the same codes. */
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
  /** fees beside what was ordered */
  additional = 16,
  decoction = 17,
  delivery = 18,
  /** ordered from an outside pharmacy */
  airPharmacy = 19,
  /** No form has it: asks for air-pharmacy forms together with the herbal ones of a virtual pharmacy. */
  airPharmacyAndVirtual = 1019,
}

/** Bits: the channels by which payments went wrong. */
export enum QueryExceptionType {
  shebaoPay = 1,
  kivPay = 2,
  wechatPay = 4,
  promotionCardPay = 8,
  memberCardPay = 16,
}

/** How the service rounds the amount to pay. A jiao is 0.1 yuan. */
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
  /** the service's own scan-pay channel; `KIVScanPayMethod` says how */
  payKIVPay = 7,
  /** a prepaid card of the patient */
  payThirdCardPay = 8,
  /** the patient owes it */
  payOwe = 9,
}

/** Money from these goes back to where it came from, or not at all, and nobody can have noted them by mistake. */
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

/** Bits of a sheet's invoice state. */
export enum InvoiceStatusFlag {
  toBeInvoiced = 1,
  invoiceHasBeenIssued = 2,
  invoiceAmountAbnormal = 4,
}

/** The pharmacy's step after which a refund is no longer free. */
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
  /** the patient brings the medicine */
  noCharge = 1,
}

/** What a bargaining rule names. */
export enum MatchType {
  GOODS_TYPE = 1,
  GOODS = 2,
  EMPLOYEE = 3,
}

/** `businessKey` of the bargaining rules that name employees. */
export enum BargainingBusinessKey {
  /** at the cashier desk */
  adjustEmployeeMatch = "charge.adjust.employee",
  /** in the consultation sheet */
  outpatientAdjustEmployeeMatch = "outpatient.adjust.employee",
}

/** Why a line can't be refunded. */
export enum PreCheckItemType {
  /** not yet returned to the pharmacy */
  UNRETURNED = 1,
  /** paid by the social insurance, so it has to be refunded too */
  UNSELECTED = 2,
  /** only in its whole quantity */
  UNSELECTED_ALL = 3,
}

/** Why a pay mode takes no money back the way it came. */
export enum DisableRefundCode {
  /** all of it went back already */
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

/** How a bill reaches the patient. */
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

/** The group of lines that belong to none, while they are edited: above every real one, so that they come last. */
export const maxGroupId = 9999;

/** How the clinic pays for orders of its own, or fills its wallet. */
export enum WalletPayMode {
  wallet = 1,
  wechat = 2,
  alipay = 3,
  otherPay = 4,
  /** to the company's bank account */
  transferPublic = 10000,
}

/** How a payer of an order of the clinic's is reached. */
export enum WalletPaySubMode {
  /** at once, on this device */
  app = 1,
  /** by a code that he scans */
  qrScan = 2,
}

export enum WalletPayStatus {
  waiting = 0,
  success = 1,
}

/** The lists of the charge tab: `tab` of their query. */
export enum ChargeListViewTabId {
  tabNormal = 0,
  /** sales on hold */
  tabPending = 1,
  /** on which the patient owes money */
  tabOwe = 2,
}

/** `payStatus`. A waiting payment is asked for by its `chargePayTransactionId` until it is one of the others. */
export enum ChargePayStatus {
  waiting = 1,
  paid = 2,
  failed = 3,
}

/** `payType` of a calculation. */
export enum ChargeCalculatePayType {
  /** what there is to pay */
  charge = 0,
  /** the same for a refunded sheet that is charged anew */
  renew = 1,
  /** what comes back for the chosen lines */
  refund = 2,
}
