// The service imports this file too, so it must not import anything.

/** `status` of a consultation sheet. */
export enum OutpatientInvoiceStatus {
  /** the patient is waiting for the doctor */
  waitVisit = 0,
  visited = 1,
}

/** The tabs with consultation sheets, sent as `tab`. */
export enum OutpatientTabId {
  normal = 0,
  online = 1,
}

export enum DoctorOrConsultantType {
  doctor = 0,
  consultant = 1,
}

/** `status` of an online consultation. From `finish` on it is over. */
export enum OutpatientConsultationStatus {
  waiting = 20,
  consulting = 30,
  visited = 40,
  finish = 50,
  refunded = 60,
}

/** How long the medical record or prescriptions of a completed visit can still be changed. */
export enum OutpatientLimitType {
  anyTime = 0,
  withTheLastOneMonth = 1,
  withTheLastSevenDays = 3,
  withTheLastThreeDays = 4,
  withTheDay = 5,
  withTheLastTwoDays = 6,
  withTheLastFourteenDays = 7,
  withTheLastThreeWeeks = 8,
  withTheLastTwoMonths = 9,
  withTheLastThreeMonths = 10,
}

/** The limits in calendar days, including the day of the visit. */
export const limitDays: Partial<Record<OutpatientLimitType, number>> = {
  [OutpatientLimitType.withTheLastOneMonth]: 30,
  [OutpatientLimitType.withTheLastSevenDays]: 7,
  [OutpatientLimitType.withTheLastThreeDays]: 3,
  [OutpatientLimitType.withTheDay]: 1,
  [OutpatientLimitType.withTheLastTwoDays]: 2,
  [OutpatientLimitType.withTheLastFourteenDays]: 14,
  [OutpatientLimitType.withTheLastThreeWeeks]: 21,
  [OutpatientLimitType.withTheLastTwoMonths]: 60,
  [OutpatientLimitType.withTheLastThreeMonths]: 90,
};

/** The remark of a line for which the patient brings the medicine himself. It is never charged. */
export const selfProvidedRemark = "【自备】";
