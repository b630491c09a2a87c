import { GENERATE_ORDER_NO_TIME_TYPE, RegistrationModeType, RegistrationTimeType } from "./registration-codes";

export { RegistrationModeType, RegistrationType } from "./registration-codes";

/** How doctors are booked, by whichever settings the clinic has. */
export interface BookingRules {
  /** any free time, in place of numbered places */
  readonly isFlexibleMode: boolean;
  /** places are kept by the minute, not by parts of the day */
  readonly isAccuratePart: boolean;
  /** patients get their numbers when they come */
  readonly isSignInGetOrderNo: boolean;
}

/** The settings of the upgraded registration for one `RegistrationType`. Switches are 1 when on. */
export class DentistryConfig implements BookingRules {
  modeType?: RegistrationModeType;
  fixedOrderDisplayServiceType?: RegistrationTimeType;
  generateOrderNoTime?: GENERATE_ORDER_NO_TIME_TYPE;
  /** appointments may name what will be done */
  isOpenReserveProduct?: number;
  /** 0: patients are registered with doctors who have a schedule, and with nobody else */
  isEnableNoneScheduleRegistration?: number;
  /** a patient seen today may go back to the doctor on the same registration */
  isOpenContinueDiagnoseWithoutReg?: number;

  get isFlexibleMode(): boolean {
    return this.modeType === RegistrationModeType.flexibleMode;
  }
  get isAccuratePart(): boolean {
    return this.fixedOrderDisplayServiceType === RegistrationTimeType.ACCURATE;
  }
  /** A place that is booked by the minute has its number from the start. */
  get isSignInGetOrderNo(): boolean {
    return (
      this.generateOrderNoTime === GENERATE_ORDER_NO_TIME_TYPE.SIGN_IN && !this.isFlexibleMode && !this.isAccuratePart
    );
  }
}
