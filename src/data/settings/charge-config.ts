/**
 * Which price changes a clinic allows when charging and in the doctors' fee preview. Unless a comment says otherwise, 1
 * is on and everything else off.
 */
export class ChargeConfig {
  /** changing the total of a sheet */
  bargainSwitch?: number;
  /** changing prices of single lines */
  singleBargainSwitch?: number;
  /** only employees listed in a bargaining rule may change prices */
  assignEmployeeBargain?: number;
  /** for doctors, in the fee preview; only 0 means off */
  doctorBargainSwitch?: number;
  /** prices of single lines, for doctors */
  doctorSingleBargainSwitch?: number;
  /** the registration fee, for doctors; only 0 means off */
  doctorRegisteredBargainSwitch?: number;
  /** only doctors listed in a bargaining rule may change prices */
  doctorAssignEmployeeBargain?: number;
  /** the registration fee of an appointment */
  reservationRegisteredBargainSwitch?: number;
  /** sheets can only be charged and refunded completely */
  openWholeSheetOperateEnable?: number;
}
