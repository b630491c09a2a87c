import { ModuleIds } from "@/user-center/clinic-codes";
import { userCenter } from "@/user-center/user-center";

/**
 * Whether the employee can add goods. All clinics of a chain share them, so in a branch only employees with all modules
 * can, and in a drugstore nobody.
 */
export function canCreateGoods(): boolean {
  const { clinic } = userCenter;
  if (!clinic) return false;
  const ownsCatalogue = clinic.isChainAdminClinic || clinic.isNormalClinic;
  if (clinic.isDrumelo) return ownsCatalogue;
  if (clinic.isAssigned(ModuleIds.MODULE_ID_NONE)) return true;
  return ownsCatalogue && clinic.can([ModuleIds.MODULE_ID_INVENTORY, ModuleIds.MODULE_ID_INVENTORY_MEDICINE]);
}
