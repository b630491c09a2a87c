/*
 * Finds the store rooms that can be counted, picks the one a new check starts with, and lets the
 * user choose another.
 */
import { showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import { InventoryAgent } from "@/inventory/data/inventory-agent";
import type { InventoryClinicConfig } from "@/inventory/data/inventory-clinic-config";
import { roomsToWriteFor } from "@/inventory/orders/store-rooms";

export const roomsToCount = (config: InventoryClinicConfig | undefined): PharmacyListItem[] =>
  roomsToWriteFor(config, (room) => room.enableCheckInOnlyView);

/** The store room for a new check: the one in which the employee works, unless it may only be viewed. */
export function roomToCount(config: InventoryClinicConfig | undefined, chosen?: number): PharmacyListItem | undefined {
  const own = InventoryAgent.workingPharmacy(config, chosen);
  const rooms = roomsToCount(config);
  // The employee's own room wins if it is among the countable ones, else the first countable room
  // is taken. With no countable room at all, the own room is returned although it isn't in the
  // list.
  return rooms.find(({ no }) => no === own?.no) ?? rooms[0] ?? own;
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
  // The options have the order of `rooms`, so the picked index fits. Without a pick, index -1
  // gives undefined.
  return rooms[chosen?.[0] ?? -1];
}
