import { isNotZero, isOn } from "@/data/settings/switches";
import { BargainingBusinessKey, MatchType } from "./charge-codes";
import type { ChargeConfig } from "./charge-config";
import type { ChargeBargainingRule } from "./charge-settings";

/** Who bargains, and what the clinic has settled about it. */
export interface Bargainer {
  employeeId?: string;
  isManager?: boolean;
  chargeConfig?: ChargeConfig;
  bargainingRules?: ChargeBargainingRule[];
}

// at the cashier desk

export const canBargainItems = (who: Bargainer): boolean =>
  isOn(who.chargeConfig?.singleBargainSwitch) && isCashierChosen(who);

export const canBargainSheet = (who: Bargainer): boolean =>
  isOn(who.chargeConfig?.bargainSwitch) && isCashierChosen(who);

// in the doctors' fee preview, where a switch that nobody has set is on

export const canDoctorBargain = (who: Bargainer): boolean =>
  isNotZero(who.chargeConfig?.doctorBargainSwitch, 1) && isDoctorChosen(who);

export const canDoctorBargainRegistration = (who: Bargainer): boolean =>
  isNotZero(who.chargeConfig?.doctorRegisteredBargainSwitch, 1) && isDoctorChosen(who);

/** Prices of single lines: only where the clinic has switched it on. */
export const canDoctorBargainItems = (who: Bargainer): boolean =>
  isOn(who.chargeConfig?.doctorSingleBargainSwitch) && isDoctorChosen(who);

const isCashierChosen = (who: Bargainer): boolean =>
  isChosen(who, who.chargeConfig?.assignEmployeeBargain, BargainingBusinessKey.adjustEmployeeMatch);

export const isDoctorChosen = (who: Bargainer): boolean =>
  isChosen(who, who.chargeConfig?.doctorAssignEmployeeBargain, BargainingBusinessKey.outpatientAdjustEmployeeMatch);

/** Managers always are. The others have to be named when the clinic wants it so. */
function isChosen(who: Bargainer, onlyNamed: number | undefined, businessKey: BargainingBusinessKey): boolean {
  if (who.isManager || !isOn(onlyNamed)) return true;
  const rule = who.bargainingRules?.find((candidate) => candidate.businessKey === businessKey);
  const names = rule?.productTypeMatches ?? [];
  return names.some(
    ({ type, typeRefId }) => type === MatchType.EMPLOYEE && !!typeRefId && typeRefId === who.employeeId,
  );
}
