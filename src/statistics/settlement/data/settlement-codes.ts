// Shared with the service, so this file imports nothing.

export enum SettlementStatus {
  /** the insurance hasn't paid yet */
  waiting = 0,
  settled = 1,
}
