// The service imports this file too, so it must not import anything.

/** The state of a payment code. */
export enum PushScanStatus {
  expired = -1,
  notScan = 0,
  scanned = 1,
  inThePayment = 2,
  paySuccess = 3,
  payFailure = 4,
}

/** Where the payment code is shown. */
export enum PushScanSceneType {
  outpatient = 1,
  /** the nurse station */
  performStaion = 2,
}
