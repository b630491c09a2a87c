// The service imports this file too, so it must not import anything but codes.

export {
  GENERATE_ORDER_NO_TIME_TYPE,
  RegistrationModeType,
  RegistrationTimeType,
  RegistrationType,
} from "@/data/settings/booking-codes";

/** The id for "any free doctor", because the service requires one. */
export const DEFAULT_DOCTOR_ID = "00000000000000000000000000000000";

/** The name shown for "any free doctor". */
export const NO_DOCTOR_NAME = "不指定医生";

/** The values are in the order of a visit, since pages compare them ("this or later"). */
export enum RegistrationStatusV2 {
  unknown = 0,
  waitingPay = 10,
  reserved = 12,
  waitPay = 13,
  waitingSignIn = 20,
  signed = 21,
  /** the front desk has already called the patient about it */
  waitingSignInContacted = 22,
  waitingDiagnose = 30,
  diagnosing = 31,
  diagnosed = 40,
  /** seeing the doctor again on the same registration */
  continueDiagnose = 41,
  /** the fee was refunded, which cancels the registration */
  refunded = 90,
  expired = 91,
  canceled = 92,
}

/** Whether the fee is paid. */
export enum PayStatusV2 {
  notPaid = 0,
  partedPaid = 10,
  paid = 20,
  partedRefunded = 30,
  refunded = 40,
}

/** The status filter of lists (`displayStatus`). */
export enum RegistrationStatus {
  all = 0,
  waitSign = 1,
  wait = 2,
  visited = 3,
  expired = 4,
  refunded = 5,
  signed = 6,
  waitPay = 9,
}

/** `revisitStatus` of registrations and consultation sheets. */
export enum RegistrationRevisitStatus {
  first = 1,
  again = 2,
}

/** Why a visit didn't take place at the planned time. */
export enum RegistrationMoveReason {
  signedInEarlier = 1,
  signedInLater = 2,
  earlier = 3,
  later = 4,
}

/** The page from which a registration sheet was opened. */
export enum RegistrationPageSourceType {
  normal = 0,
  patientChat = 1,
  /** the doctor is booking the next visit */
  again = 3,
}

/** Whether a doctor's fee is different for revisits. */
export enum RegistrationDiffForRevisitedType {
  feesUniform = 0,
  feesDifferByVisit = 1,
  /** another fee for patients who return within a number of days */
  shortRevisitsDifferent = 2,
}

export enum RegistrationCategory {
  ordinary = 0,
  expert = 1,
  convenience = 2,
}

export function registrationCategoryName(category: RegistrationCategory | undefined): string {
  if (category === RegistrationCategory.convenience) return "便民门诊";
  return category === RegistrationCategory.expert ? "专家门诊" : "普通门诊";
}

/** For whom places in a schedule are reserved. */
export enum DoctorShiftsType {
  normal = 0,
  /** patients who come to the clinic instead of booking online */
  forPatient = 1,
  forMember = 2,
}

/** How a doctor's day is divided. */
export enum RegistrationsAppointmentServiceType {
  /** morning, afternoon and evening */
  defaultPart = 0,
  accurate = 1,
  /** parts of the day defined by the clinic */
  customPart = 2,
}

/** The status of a day in the calendar. */
export enum RegistrationReserveStatus {
  canAppointment = 0,
  full = 3,
  finishedDiagnosis = 4,
  notScheduling = 5,
}

/** `scheduleSelfStatus` of a place. */
export enum ScheduleSelfStatusEnum {
  NORMAL = 0,
  STOP_DIAGNOSE = 1,
}

/** `orderNoType` of a place on the board. */
export enum OrderNoType {
  NORMAL = 0,
  /** reserved for patients who come to the clinic */
  OCCUPY = 1,
  /** reserved for members */
  VIP = 2,
}

/** The tabs of the registration board, by index. */
export enum RegistrationTabType {
  registration = 0,
  appointment = 1,
}

/** Where the state of a registration sheet is used, if not on the sheet itself. */
export enum RegistrationInvoiceType {
  dialog = 1,
}

/** The clinic's answer to a patient's request for an appointment. */
export enum PatientRegAuditStatus {
  ignore = 0,
  pending = 1,
  processed = 2,
  refuse = 3,
}
