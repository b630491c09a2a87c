/*
 * Gathers what the permission checks need to know about the signed-in employee: identity, role,
 * the clinic's charge settings and, if required, its lists of names. The settings are loaded
 * first, because they decide whether the lists are requested at all.
 */
import { OnlinePropertyConfigProvider } from "@/data/settings/online-property-config-provider";
import { isOn } from "@/data/settings/switches";
import { userCenter } from "@/user-center/user-center";
import type { Bargainer } from "./bargaining";
import { ChargeAgent } from "./charge-agent";
import { BargainingBusinessKey } from "./charge-codes";

/** The current employee, with the clinic's rules for bargaining. */
export async function currentBargainer(): Promise<Bargainer> {
  const { clinic, employee } = userCenter;
  const chargeConfig = await OnlinePropertyConfigProvider.instance.getChargeConfig();
  // One restriction is enough to load the rules for all keys. Without any, the list is empty and
  // the second request is saved.
  const onlyNamed = isOn(chargeConfig?.assignEmployeeBargain) || isOn(chargeConfig?.doctorAssignEmployeeBargain);
  const businessKeys = Object.values(BargainingBusinessKey);
  return {
    employeeId: employee?.id ?? employee?.employeeId,
    isManager: clinic?.isManager,
    chargeConfig,
    bargainingRules: onlyNamed ? await ChargeAgent.queryChargeBargainingRules({ businessKeys }) : [],
  };
}
