// Shared with the service, so this file imports nothing.

/** Stands for a registration with whichever doctor is free: the service wants an id there, too. */
export const DEFAULT_DOCTOR_ID = "00000000000000000000000000000000";

/** What is shown in place of such a doctor's name. */
export const NO_DOCTOR_NAME = "不指定医生";

/** Everything that the clinic sets, counts or lists, it does for each kind of its own. */
export enum RegistrationType {
  outpatientRegistration = 0,
  therapyAppointment = 1,
}

export enum RegistrationModeType {
  /** the doctor's schedule offers numbered places */
  fixedMode = 0,
  /** any free time of the day */
  flexibleMode = 1,
}

/** How numbered places are shown. */
export enum RegistrationTimeType {
  /** by parts of the day */
  OTHER = 0,
  ACCURATE = 1,
}

/** When a patient gets an order number. */
export enum GENERATE_ORDER_NO_TIME_TYPE {
  REGISTRATION = 0,
  SIGN_IN = 10,
}

/** In the order in which a visit goes on: pages ask for "that or later". */
export enum RegistrationStatusV2 {
  unknown = 0,
  waitingPay = 10,
  reserved = 12,
  waitPay = 13,
  waitingSignIn = 20,
  signed = 21,
  /** the front desk has called the patient about it */
  waitingSignInContacted = 22,
  waitingDiagnose = 30,
  diagnosing = 31,
  diagnosed = 40,
  /** back with the doctor on the same registration */
  continueDiagnose = 41,
  /** given back, with its fee */
  refunded = 90,
  expired = 91,
  canceled = 92,
}

/** How far the fee is paid. */
export enum PayStatusV2 {
  notPaid = 0,
  partedPaid = 10,
  paid = 20,
  partedRefunded = 30,
  refunded = 40,
}

/** What lists are filtered by (`displayStatus`). */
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

/** Why a visit doesn't take place when it was to. */
export enum RegistrationMoveReason {
  signedInEarlier = 1,
  signedInLater = 2,
  earlier = 3,
  later = 4,
}

/** From where a registration sheet was opened. */
export enum RegistrationPageSourceType {
  normal = 0,
  patientChat = 1,
  /** the doctor books the next visit */
  again = 3,
}

/** Whether a doctor's fee depends on the visit. */
export enum RegistrationDiffForRevisitedType {
  feesUniform = 0,
  feesDifferByVisit = 1,
  /** whoever comes back within a number of days pays another fee */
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

/** For whom places of a schedule are kept back. */
export enum DoctorShiftsType {
  normal = 0,
  /** who comes to the clinic, as opposed to who books from afar */
  forPatient = 1,
  forMember = 2,
}

/** How a doctor's day is divided. */
export enum RegistrationsAppointmentServiceType {
  /** morning, afternoon and evening */
  defaultPart = 0,
  accurate = 1,
  /** parts that the clinic has named */
  customPart = 2,
}

/** What a calendar says of a day. */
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
  /** kept for patients who come to the clinic */
  OCCUPY = 1,
  /** kept for members */
  VIP = 2,
}

/** Tabs of the registration board, by their place. */
export enum RegistrationTabType {
  registration = 0,
  appointment = 1,
}

/** What the state of a registration sheet serves, if not the sheet itself. */
export enum RegistrationInvoiceType {
  dialog = 1,
}

/** What the clinic has said to a patient's own request for an appointment. */
export enum PatientRegAuditStatus {
  ignore = 0,
  pending = 1,
  processed = 2,
  refuse = 3,
}
