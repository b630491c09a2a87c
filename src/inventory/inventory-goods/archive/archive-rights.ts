import { ModuleIds } from "@/user-center/clinic";
import { userCenter } from "@/user-center/user-center";

/** The catalogue is the chain's: in a branch only who holds every module adds to it, and nobody in a drugstore's. */
export function canCreateGoods(): boolean {
  const { clinic } = userCenter;
  if (!clinic) return false;
  const ownsCatalogue = clinic.isChainAdminClinic || clinic.isNormalClinic;
  if (clinic.isDrumelo) return ownsCatalogue;
  if (clinic.isAssigned(ModuleIds.MODULE_ID_NONE)) return true;
  return ownsCatalogue && clinic.can([ModuleIds.MODULE_ID_INVENTORY, ModuleIds.MODULE_ID_INVENTORY_MEDICINE]);
}
