// Shared with the service, so this file imports nothing.

/** How far the patient is with a pay code. */
export enum PushScanStatus {
  expired = -1,
  notScan = 0,
  scanned = 1,
  inThePayment = 2,
  paySuccess = 3,
  payFailure = 4,
}

/** Who shows the pay code. */
export enum PushScanSceneType {
  outpatient = 1,
  /** the nurse station */
  performStaion = 2,
}
