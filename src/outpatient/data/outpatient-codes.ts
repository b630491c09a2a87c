// Shared with the service, so this file imports nothing.

/** `status` of a consultation sheet. */
export enum OutpatientInvoiceStatus {
  /** the patient waits for the doctor */
  waitVisit = 0,
  visited = 1,
}

/** The lists of consultation sheets: `tab` of their query. */
export enum OutpatientTabId {
  normal = 0,
  online = 1,
}

export enum DoctorOrConsultantType {
  doctor = 0,
  consultant = 1,
}

/** `status` of an online consultation. From `finish` on it has ended. */
export enum OutpatientConsultationStatus {
  waiting = 20,
  consulting = 30,
  visited = 40,
  finish = 50,
  refunded = 60,
}

/** The remark of a line that the patient brings: it is never charged. */
export const selfProvidedRemark = "【自备】";
