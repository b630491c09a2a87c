import type { GENERATE_ORDER_NO_TIME_TYPE, RegistrationModeType, RegistrationTimeType } from "./registration-codes";

export { RegistrationModeType, RegistrationType } from "./registration-codes";

/** The clinic's appointment settings for one `RegistrationType`. The last three are switches: 1 on. */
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
}
