// Shared with the service, so this file imports nothing.

/** The daily reports, as `type` of the performance page's URL. */
export enum StatSummaryCardType {
  clinicDailyReport = "1",
  outpatientDailyReport = "2",
  treatmentAndPhysiotherapy = "3",
  chargeDailyReport = "4",
  dispensingDailyReport = "5",
}

/** Whose performance a bill counts for. */
export enum EmployeeTypeEnum {
  /** who has ordered or sold it */
  SELLER = "SELLER",
  /** who has entered it in his name */
  AGENT = "AGENT",
  /** who has taken the money */
  CASHIER = "CASHIER",
}
