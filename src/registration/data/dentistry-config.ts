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

/** The clinic's appointment settings for one `RegistrationType`. */
export class DentistryConfig {
  modeType?: RegistrationModeType;
  fixedOrderDisplayServiceType?: number;
  generateOrderNoTime?: number;
  isOpenReserveProduct?: number;
}
