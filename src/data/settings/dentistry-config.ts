import { GENERATE_ORDER_NO_TIME_TYPE, RegistrationModeType, RegistrationTimeType } from "./booking-codes";

/** The settings for booking doctors, in a form that is the same for all clinics. */
export interface BookingRules {
  /** patients can be booked at any free time instead of numbered places */
  readonly isFlexibleMode: boolean;
  /** places have an exact time instead of a part of the day */
  readonly isAccuratePart: boolean;
  /** patients get their number when they arrive */
  readonly isSignInGetOrderNo: boolean;
}

/** The settings of the upgraded registration for one `RegistrationType`. Switches are 1 for on. */
export class DentistryConfig implements BookingRules {
  modeType?: RegistrationModeType;
  fixedOrderDisplayServiceType?: RegistrationTimeType;
  generateOrderNoTime?: GENERATE_ORDER_NO_TIME_TYPE;
  /** services can be chosen for appointments */
  isOpenReserveProduct?: number;
  /** 0: patients can only be registered with doctors who have a schedule */
  isEnableNoneScheduleRegistration?: number;
  /** a patient can see the doctor again on the same day without a new registration */
  isOpenContinueDiagnoseWithoutReg?: number;

  get isFlexibleMode(): boolean {
    return this.modeType === RegistrationModeType.flexibleMode;
  }
  get isAccuratePart(): boolean {
    return this.fixedOrderDisplayServiceType === RegistrationTimeType.ACCURATE;
  }
  /** Never true for places with an exact time, which have their number from the start. */
  get isSignInGetOrderNo(): boolean {
    return (
      this.generateOrderNoTime === GENERATE_ORDER_NO_TIME_TYPE.SIGN_IN && !this.isFlexibleMode && !this.isAccuratePart
    );
  }
}
