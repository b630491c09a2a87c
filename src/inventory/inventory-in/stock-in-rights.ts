import type { PharmacyListItem } from "@/data/goods/pharmacy";
import { isOn } from "@/data/settings/switches";
import type { InventoryClinicConfig } from "@/inventory/data/inventory-clinic-config";
import { ModuleIds } from "@/user-center/clinic";
import { mayEnter } from "@/user-center/module-access";
import { userCenter } from "@/user-center/user-center";

const { MODULE_ID_INVENTORY, MODULE_ID_INVENTORY_STOCK, pharmacyInventory } = ModuleIds;

export const isStockKeeper = (): boolean =>
  mayEnter(userCenter.clinic, [MODULE_ID_INVENTORY, MODULE_ID_INVENTORY_STOCK, pharmacyInventory]);

/** Whether only the head office may deal with suppliers. */
export const disableSubClinicStockInReturnOut = (): boolean =>
  !!userCenter.clinic?.isChainSubClinic &&
  isOn(userCenter.clinicChainConfig?.chainBasic?.disableSubClinicStockInReturnOut);

/** Whether the employee may receive goods into this store room, and send them back from it. */
export const mayWriteOrders = (room: PharmacyListItem | undefined): boolean =>
  isStockKeeper() && !room?.enablePurchaseInOnlyView && !disableSubClinicStockInReturnOut();

/** Whether the clinic still uses the store room, and receives goods into it with the phone. */
export const takesDeliveries = ({ status = 1, enablePurchaseInOnlyView }: PharmacyListItem): boolean =>
  status === 1 && !enablePurchaseInOnlyView;

/** The store rooms and virtual pharmacies to choose from; empty if the clinic has only one. */
export function receivingRooms(config: InventoryClinicConfig | undefined): PharmacyListItem[] {
  if (!config?.isOpenMultiplePharmacy) return [];
  return config
    .visiblePharmacyList(userCenter.clinic, userCenter.employee?.id, config.stockedPharmacyList)
    .filter(takesDeliveries);
}
