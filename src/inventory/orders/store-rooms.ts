import type { PharmacyListItem } from "@/data/goods/pharmacy";
import type { InventoryClinicConfig } from "../data/inventory-clinic-config";

/** The store rooms in use that can be the other side of an order which `own` writes. */
export const otherRooms = (
  config: InventoryClinicConfig | undefined,
  own: PharmacyListItem | undefined,
  all = config?.localPharmacyList ?? [],
): PharmacyListItem[] =>
  config?.isOpenMultiplePharmacy ? all.filter(({ no, status, type }) => status === 1 && !type && no !== own?.no) : [];
