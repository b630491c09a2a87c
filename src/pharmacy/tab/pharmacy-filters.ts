import { CommonFilterId, type FilterGroupFields, Filters } from "@/base-ui/widgets/filter/filters";
import { DefaultFiltersWithRecent } from "@/base-ui/widgets/filter/time-filters";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import { DispensingStatus, PharmacyTabType } from "../data/pharmacy-codes";

const statuses = [
  { name: "待发", status: DispensingStatus.waiting },
  { name: "已发", status: DispensingStatus.dispensed },
  { name: "已退", status: DispensingStatus.unDispensed },
];

/** Filters dispensing sheets by the time of payment and by status. */
export class PharmacyListFilters extends Filters {
  constructor(tab = PharmacyTabType.tabNormal) {
    super();
    // the other tabs also include what was handed out, because it may still have to be decocted or sent
    const first = tab === PharmacyTabType.tabNormal ? [DispensingStatus.waiting] : statuses.map(({ status }) => status);
    const status: FilterGroupFields = {
      name: "发药状态",
      filters: statuses.map(({ name, status: info }) => ({
        id: CommonFilterId.allStatus + info,
        title: name,
        info,
        isDefault: first.includes(info),
        select: first.includes(info),
      })),
    };
    const [periods] = new DefaultFiltersWithRecent().filters;
    // and they have no default period, because old sheets may still be waiting
    if (tab !== PharmacyTabType.tabNormal)
      for (const period of periods!.filters) Object.assign(period, { isDefault: false, select: false });
    this.filters = [periods!, ...new Filters([status]).filters];
  }
}

/** A pharmacy whose sheets are listed. */
export type PharmacyChoice = Pick<PharmacyListItem, "no" | "name">;

/** Creates the filter for all pharmacies of the clinic or one of them. */
export function pharmacyFilters(pharmacies: readonly PharmacyChoice[], chosenNo: number | undefined): Filters {
  const isKnown = pharmacies.some(({ no }) => no === chosenNo);
  return new Filters([
    {
      filters: [
        { id: CommonFilterId.all, title: "本地", isDefault: true, exclusive: true, select: !isKnown },
        ...pharmacies.map((info, index) => ({
          id: CommonFilterId.others + index + 1,
          title: info.name ?? "",
          exclusive: true,
          select: isKnown && info.no === chosenNo,
          info,
        })),
      ],
    },
  ]);
}

/** The chosen pharmacy; undefined for all. */
export const chosenPharmacy = (filters: Filters): PharmacyChoice | undefined => filters.getCurrentItems()[0]?.info;
