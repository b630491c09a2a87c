/*
 * Lets the user pick a store room from a bottom sheet and maps the picked position back to the
 * room.
 */
import { showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import type { PharmacyListItem } from "@/data/goods/pharmacy";

/** Asks which store room is counted. */
export async function choosePharmacy(
  rooms: readonly PharmacyListItem[],
  current: PharmacyListItem | undefined,
): Promise<PharmacyListItem | undefined> {
  const chosen = await showOptionsBottomSheet({
    title: "盘点库房",
    options: rooms.map(({ name = "" }) => name),
    initialSelectIndexes: [rooms.findIndex(({ no }) => no === current?.no)],
  });
  // No answer or an empty one becomes index -1, and so undefined.
  return rooms[chosen?.[0] ?? -1];
}
