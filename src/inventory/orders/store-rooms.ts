import type { PharmacyListItem } from "@/data/goods/pharmacy";
import type { InventoryClinicConfig } from "../data/inventory-clinic-config";

/** The store rooms in use that can be the other side of an order which `own` writes. */
export const otherRooms = (
  config: InventoryClinicConfig | undefined,
  own: PharmacyListItem | undefined,
): PharmacyListItem[] =>
  config?.isOpenMultiplePharmacy
    ? config.localPharmacyList.filter(({ no, status }) => status === 1 && no !== own?.no)
    : [];
