import { showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import type { InventoryClinicConfig } from "@/inventory/data/inventory-clinic-config";
import { userCenter } from "@/user-center/user-center";

/** Those in which the employee may begin a check; none where the clinic has but one. */
export function roomsToCount(config: InventoryClinicConfig | undefined): PharmacyListItem[] {
  if (!config?.isOpenMultiplePharmacy) return [];
  return config
    .visiblePharmacyList(userCenter.clinic, userCenter.employee?.id)
    .filter((room) => !room.enableCheckInOnlyView);
}

export async function choosePharmacy(
  rooms: readonly PharmacyListItem[],
  current: PharmacyListItem | undefined,
): Promise<PharmacyListItem | undefined> {
  const chosen = await showOptionsBottomSheet({
    title: "盘点库房",
    options: rooms.map(({ name = "" }) => name),
    initialSelectIndexes: [rooms.findIndex(({ no }) => no === current?.no)],
  });
  return rooms[chosen?.[0] ?? -1];
}
