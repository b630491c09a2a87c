// The service imports this file too, so it must not import anything.

/** The daily reports, as `type` of the performance page's URL. */
export enum StatSummaryCardType {
  clinicDailyReport = "1",
  outpatientDailyReport = "2",
  treatmentAndPhysiotherapy = "3",
  chargeDailyReport = "4",
  dispensingDailyReport = "5",
}

/** The columns for fees of a visit in tables of income. */
export enum FeeTypeId {
  regFee = "fee-5-1",
  consultingFee = "fee-12-0",
}

/** The role by which an employee's performance is counted. */
export enum EmployeeTypeEnum {
  /** who ordered or sold it */
  SELLER = "SELLER",
  /** who entered it in the seller's name */
  AGENT = "AGENT",
  /** who took the money */
  CASHIER = "CASHIER",
}
