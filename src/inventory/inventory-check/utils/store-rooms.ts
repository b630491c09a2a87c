import { showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import type { InventoryClinicConfig } from "@/inventory/data/inventory-clinic-config";
import { roomsToWriteFor } from "@/inventory/orders/store-rooms";

export const roomsToCount = (config: InventoryClinicConfig | undefined): PharmacyListItem[] =>
  roomsToWriteFor(config, (room) => room.enableCheckInOnlyView);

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
