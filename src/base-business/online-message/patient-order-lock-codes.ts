// The service imports this file too, so it must not import anything.

/** `businessKey` of a lock. */
export enum PatientOrderLockType {
  outpatientSheet = "outpatient.sheet",
  /**
   * held while the doctor changes what will be charged, and during a payment or a refund; the lock's scene tells which
   */
  chargeSheet = "charge.sheet",
  /** The client's own names for the charge lock during a payment and a refund. The service doesn't know them. */
  chargeSheetPay = "chargeSheet.pay",
  chargeSheetRefund = "chargeSheet.refund",
}

/** Why a charge lock is held. */
export enum PatientOrderBusinessScene {
  OUTPATIENT_LOCK_CHARGE_SHEET = 0,
  CHARGE_SHEET_PAY = 1,
  CHARGE_SHEET_REFUND = 2,
}
