import type { PropertyScope } from "@service/world/clinic/properties";
import { Properties } from "@service/world/clinic/properties";
import { exampleClinics } from "@service/world/people/example-people";
import { ChargeRoundingType } from "@/charge/data/charge-codes";
import type { Clinic } from "./clinic";

const set =
  (scope: PropertyScope, key: string, value: unknown) =>
  ({ service }: Clinic): void => {
    for (const { clinicId, chainId } of Object.values(exampleClinics)) {
      service.world.store(Properties).write(scope, scope === "chain" ? chainId : clinicId, key, value);
    }
  };

/** Settings that a clinic may have and the examples don't. Each day has some of them. */
export const settings: Record<string, (clinic: Clinic) => void> = {
  "cashiers may not bargain": set("clinic", "chargeConfig.singleBargainSwitch", 0),
  "only whole bills are refunded": set("clinic", "chargeConfig.openWholeSheetOperateEnable", 1),
  "only whole sheets are handed out": set("clinic", "dispensing.showWholeSheetOperateEnable", 1),
  "totals are rounded to yuan": set("clinic", "chargeConfig.roundingType", ChargeRoundingType.roundToYuan),
  "treatments begin after the payment": set("clinic", "clinicNurseSettings.onlyExecuteAfterPaid", 1),
  "every sale needs a seller": set("chain", "chainBasic.chargeRequiredSeller", 1),
  "registrations go by time": set("chain", "chainBasic.isEnableRegUpgrade", 1),
  "somebody prepares herbs for the clinic": ({ replies }) =>
    replies.set("/goods/virtual-pharmacy/config", { isVirtualPharmacyOpen: 1 }),
};
