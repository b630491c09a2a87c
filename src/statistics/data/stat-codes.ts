// Shared with the service, so this file imports nothing.

/** The daily reports, as `type` of the performance page's URL. */
export enum StatSummaryCardType {
  clinicDailyReport = "1",
  outpatientDailyReport = "2",
  treatmentAndPhysiotherapy = "3",
  chargeDailyReport = "4",
  dispensingDailyReport = "5",
}
