/*
 * Gathers what the clinic has configured and what the employee may do, and writes it into the
 * given state in one go. The requests run side by side, and the state stays untouched until they
 * have come back. Nothing is published here; that is left to the caller.
 */
import { OnlinePropertyConfigProvider } from "@/data/settings/online-property-config-provider";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { ModuleIds } from "@/user-center/clinic-codes";
import { isCashier, mayEnter } from "@/user-center/module-access";
import { userCenter } from "@/user-center/user-center";
import { canBargainItems, canBargainSheet } from "../../data/bargaining";
import { ChargeAgent } from "../../data/charge-agent";
import { currentBargainer } from "../../data/current-bargainer";
import type { State } from "./sheet-state";

/** Loads the settings. One that can't be loaded keeps its value, so that the patient doesn't have to wait. */
export async function loadPageConfig(state: State): Promise<void> {
  const provider = OnlinePropertyConfigProvider.instance;
  // The last two calls have no variable: they are awaited only to be done before the state is
  // filled. A new call whose answer is needed goes before them, in the same place in both lists.
  const [chargeConfig, employeesMeConfig, dataPermission, canSendToPatient, bargainer] = await Promise.all([
    provider.getChargeConfig().catchIgnore(),
    ClinicAgent.getEmployeesMeConfig(true).catchIgnore(),
    provider.getClinicDataPermission().catchIgnore(),
    ChargeAgent.canShowChargePush().catchIgnore(),
    currentBargainer().catchIgnore(),
    // from which pharmacies goods can come, and whether granules are counted as herbs
    userCenter.getInventoryChainConfig().catchIgnore(),
    userCenter.getClinicChainBasicConfig(),
  ]);
  const { clinic } = userCenter;
  const isAtFrontDesk = mayEnter(clinic, [ModuleIds.MODULE_ID_REGISTER]);
  // The cashier's right wins over the front desk's. Someone who may bargain only on the whole
  // sheet gets canBargain true and canBargainLines false.
  Object.assign(state, {
    settles: isCashier(clinic) ? "bills" : isAtFrontDesk ? "registration fees" : "nothing",
    chargeConfig,
    employeesMeConfig,
    dataPermission,
    canSendToPatient: !!canSendToPatient,
    canBargain: !!bargainer && (canBargainItems(bargainer) || canBargainSheet(bargainer)),
    canBargainLines: !!bargainer && canBargainItems(bargainer),
  });
}
