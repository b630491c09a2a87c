import { GENERATE_ORDER_NO_TIME_TYPE, RegistrationModeType, RegistrationTimeType } from "./registration-codes";

export { RegistrationModeType, RegistrationType } from "./registration-codes";

/** The clinic's appointment settings for one `RegistrationType`. Switches are 1 when on. */
export class DentistryConfig {
  modeType?: RegistrationModeType;
  fixedOrderDisplayServiceType?: RegistrationTimeType;
  generateOrderNoTime?: GENERATE_ORDER_NO_TIME_TYPE;
  /** appointments may name what will be done */
  isOpenReserveProduct?: number;
  /** patients may be registered with doctors who have no schedule */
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
