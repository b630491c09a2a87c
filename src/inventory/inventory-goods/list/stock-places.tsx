/*
 * Builds the places whose stock can be shown and lets the user pick one of them in an options
 * sheet. Each place pairs a store room with an optional clinic, and the first place of a group
 * also carries the group's heading. The picker spreads those headings into lines of their own, so
 * the sheet's indexes count headings and places alike.
 */
import { OptionChooseBottomSheet, type SheetOption, showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import { KivText } from "@/base-ui/views/kiv-text";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import { TextStyles } from "@/theme/text-styles";
import type { ChainClinicRow } from "@/user-center/clinic-agent";
import { allStoreRooms } from "../../data/store-rooms";

/** A choice of whose stock is shown: a store room, or for a head office also a clinic or the whole chain. */
export interface StockPlace {
  name: string;
  pharmacy: PharmacyListItem;
  clinicId?: string | undefined;
  /** shown above the first one of a group */
  heading?: string | undefined;
}

/**
 * Without clinics the result is just the store rooms, with no heading and no filter. With clinics,
 * store rooms whose `no` is undefined are dropped.
 */
export function stockPlaces(pharmacies: readonly PharmacyListItem[], clinics: readonly ChainClinicRow[]): StockPlace[] {
  const rooms = pharmacies.map((pharmacy) => ({ name: pharmacy.name ?? "", pharmacy }));
  if (clinics.length === 0) return rooms;
  const headed = (heading: string, places: StockPlace[]) =>
    places.map((place, index) => (index === 0 ? { ...place, heading } : place));
  return [
    { name: "全部门店", pharmacy: allStoreRooms },
    ...headed(
      "门店",
      clinics.map(({ id, shortName, name = "" }) => ({
        name: shortName || name,
        pharmacy: allStoreRooms,
        clinicId: id,
      })),
    ),
    ...headed(
      "总部库房",
      rooms.filter(({ pharmacy }) => pharmacy.no !== undefined),
    ),
  ];
}

export async function pickStockPlace(
  title: string,
  places: readonly StockPlace[],
  isCurrent: (place: StockPlace) => boolean,
): Promise<StockPlace | undefined> {
  // Options must stay in step with these lines, because the sheet answers with an index. Places A,
  // B (with heading H) and C become A, H, B, C, so index 2 means B.
  const lines = places.flatMap((place) => (place.heading ? [place.heading, place] : [place]));
  const options = lines.map((line, index): SheetOption => {
    if (typeof line !== "string") return line.name;
    return (
      <KivText key={`${OptionChooseBottomSheet.onlyShowItem}${index}`} style={TextStyles.t12NT3}>
        {line}
      </KivText>
    );
  });
  const initialSelectIndexes = [lines.findIndex((line) => typeof line !== "string" && isCurrent(line))];
  const [index] = (await showOptionsBottomSheet({ title, options, initialSelectIndexes })) ?? [];
  // No answer and a heading both end as undefined, so the caller only ever gets a real place.
  const chosen = index === undefined ? undefined : lines[index];
  return typeof chosen === "string" ? undefined : chosen;
}
