import { ModuleIds } from "@/user-center/clinic";
import { userCenter } from "@/user-center/user-center";

/** The catalogue is the chain's: a branch adds nothing to it. */
export function canCreateGoods(): boolean {
  const { clinic } = userCenter;
  if (!clinic?.isChainAdminClinic && !clinic?.isNormalClinic) return false;
  return clinic.can([ModuleIds.MODULE_ID_INVENTORY, ModuleIds.MODULE_ID_INVENTORY_MEDICINE]);
}
