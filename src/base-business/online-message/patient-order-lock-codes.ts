// Shared with the service, so this file imports nothing.

/** `businessKey` of a lock. */
export enum PatientOrderLockType {
  outpatientSheet = "outpatient.sheet",
  /** held while the doctor changes what will be charged, and during a payment or a refund: its scene tells which */
  chargeSheet = "charge.sheet",
  /** Under these two a sheet keeps the charge lock apart by scene. The service doesn't know them. */
  chargeSheetPay = "chargeSheet.pay",
  chargeSheetRefund = "chargeSheet.refund",
}

/** Why a charge lock is held. */
export enum PatientOrderBusinessScene {
  OUTPATIENT_LOCK_CHARGE_SHEET = 0,
  CHARGE_SHEET_PAY = 1,
  CHARGE_SHEET_REFUND = 2,
}
