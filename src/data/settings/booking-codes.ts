// How patients are booked. The service imports these codes too, so this file must not import anything.

/** The types of registrations. Settings, counts and lists are separate for each. */
export enum RegistrationType {
  outpatientRegistration = 0,
  therapyAppointment = 1,
}

export enum RegistrationModeType {
  /** patients take numbered places in the doctor's schedule */
  fixedMode = 0,
  /** patients are booked at any free time of the day */
  flexibleMode = 1,
}

/** How the times of numbered places are shown. */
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
