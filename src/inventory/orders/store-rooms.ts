import type { PharmacyListItem } from "@/data/goods/pharmacy";
import { userCenter } from "@/user-center/user-center";
import type { InventoryClinicConfig } from "../data/inventory-clinic-config";

/** The active store rooms that can be the other side of an order created by `own`. */
export const otherRooms = (
  config: InventoryClinicConfig | undefined,
  own: PharmacyListItem | undefined,
  all = config?.localPharmacyList ?? [],
): PharmacyListItem[] =>
  config?.isOpenMultiplePharmacy ? all.filter(({ no, status, type }) => status === 1 && !type && no !== own?.no) : [];

/** Whether the clinic no longer has the store room for which a draft was written. */
export const isGivenUp = (config: InventoryClinicConfig | undefined, no: number | undefined): boolean =>
  !!config &&
  no !== undefined &&
  !(config.isOpenMultiplePharmacy && config.pharmacyList?.some((room) => room.no === no));

/** The store rooms for which the employee may write an order; none where the clinic has but one. */
export function roomsToWriteFor(
  config: InventoryClinicConfig | undefined,
  isExcluded: (room: PharmacyListItem) => unknown,
): PharmacyListItem[] {
  if (!config?.isOpenMultiplePharmacy) return [];
  return config.visiblePharmacyList(userCenter.clinic, userCenter.employee?.id).filter((room) => !isExcluded(room));
}
