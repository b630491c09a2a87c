import type { ChargeConfig } from "@/data/settings/charge-config";
import { isNotZero, isOn } from "@/data/settings/switches";
import { BargainingBusinessKey, MatchType } from "./charge-codes";
import type { ChargeBargainingRule } from "./charge-settings";

/** The employee who wants to change prices, and the clinic's rules for that. */
export interface Bargainer {
  employeeId?: string;
  isManager?: boolean;
  chargeConfig?: ChargeConfig;
  bargainingRules?: ChargeBargainingRule[];
}

// when charging

export const canBargainItems = (who: Bargainer): boolean =>
  isOn(who.chargeConfig?.singleBargainSwitch) && isCashierChosen(who);

export const canBargainSheet = (who: Bargainer): boolean =>
  isOn(who.chargeConfig?.bargainSwitch) && isCashierChosen(who);

// in the doctors' fee preview, where a missing switch means on

export const canDoctorBargain = (who: Bargainer): boolean =>
  isNotZero(who.chargeConfig?.doctorBargainSwitch, 1) && isDoctorChosen(who);

export const canDoctorBargainRegistration = (who: Bargainer): boolean =>
  isNotZero(who.chargeConfig?.doctorRegisteredBargainSwitch, 1) && isDoctorChosen(who);

/** For the prices of single lines, a missing switch means off. */
export const canDoctorBargainItems = (who: Bargainer): boolean =>
  isOn(who.chargeConfig?.doctorSingleBargainSwitch) && isDoctorChosen(who);

const isCashierChosen = (who: Bargainer): boolean =>
  isChosen(who, who.chargeConfig?.assignEmployeeBargain, BargainingBusinessKey.adjustEmployeeMatch);

export const isDoctorChosen = (who: Bargainer): boolean =>
  isChosen(who, who.chargeConfig?.doctorAssignEmployeeBargain, BargainingBusinessKey.outpatientAdjustEmployeeMatch);

/**
 * Whether the employee is permitted by the rules: managers always are; others must be listed if the clinic requires it.
 */
function isChosen(who: Bargainer, onlyNamed: number | undefined, businessKey: BargainingBusinessKey): boolean {
  if (who.isManager || !isOn(onlyNamed)) return true;
  const rule = who.bargainingRules?.find((candidate) => candidate.businessKey === businessKey);
  const names = rule?.productTypeMatches ?? [];
  return names.some(
    ({ type, typeRefId }) => type === MatchType.EMPLOYEE && !!typeRefId && typeRefId === who.employeeId,
  );
}
