/** What a clinic allows at its cashier desk and in the doctors' fee preview. Unless told otherwise 1 is on, all else off. */
export class ChargeConfig {
  /** bargaining over a whole sheet */
  bargainSwitch?: number;
  /** bargaining over single lines */
  singleBargainSwitch?: number;
  /** only employees named by a bargaining rule may bargain */
  assignEmployeeBargain?: number;
  /** for doctors, in the fee preview; only 0 is off */
  doctorBargainSwitch?: number;
  /** single lines, for doctors */
  doctorSingleBargainSwitch?: number;
  /** the registration fee, for doctors; only 0 is off */
  doctorRegisteredBargainSwitch?: number;
  /** only doctors named by a bargaining rule may bargain */
  doctorAssignEmployeeBargain?: number;
  /** the registration fee of an appointment */
  reservationRegisteredBargainSwitch?: number;
  /** sheets are charged and refunded as a whole */
  openWholeSheetOperateEnable?: number;
}
