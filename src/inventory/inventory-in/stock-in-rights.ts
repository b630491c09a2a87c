import { isOn } from "@/data/settings/switches";
import type { OrdersOfRoom, StoreRooms } from "@/inventory/data/store-rooms";
import { ModuleIds } from "@/user-center/clinic-codes";
import { mayEnter } from "@/user-center/module-access";
import { userCenter } from "@/user-center/user-center";

const { MODULE_ID_INVENTORY, MODULE_ID_INVENTORY_STOCK, pharmacyInventory } = ModuleIds;

export const isStockKeeper = (): boolean =>
  mayEnter(userCenter.clinic, [MODULE_ID_INVENTORY, MODULE_ID_INVENTORY_STOCK, pharmacyInventory]);

/** Whether only the head office may deal with suppliers. */
export const disableSubClinicStockInReturnOut = (): boolean =>
  !!userCenter.clinic?.isChainSubClinic &&
  isOn(userCenter.clinicChainConfig?.chainBasic?.disableSubClinicStockInReturnOut);

export const purchases: OrdersOfRoom = "enablePurchaseInOnlyView";

/**
 * Whether the employee may receive goods, and send them back: for what is shown, or for the store room `no`. A head
 * office also writes such orders for its clinics.
 */
export const mayWriteOrders = (rooms: StoreRooms, no?: number): boolean =>
  isStockKeeper() &&
  !disableSubClinicStockInReturnOut() &&
  (rooms.mayWrite(purchases, no) || (rooms.scope === "all" && !!userCenter.clinic?.isChainAdminClinic));
