/*
 * Builds the period and shop filters of the order cloud page, and turns a shop selection back into
 * query fields. A choice carries its query value in `info`, and `shopQueryOf` reads the groups by
 * position: platform first, then shop.
 */
import { CommonFilterId, FilterGroupId, Filters } from "@/base-ui/widgets/filter/filters";
import { TimeFilterGroupConfig } from "@/base-ui/widgets/filter/time-filters";
import type { EcAuthBindListRsp } from "@/data/settings/ec-auth-bind";
import type { OrderCloudReq } from "../data/order-cloud-records";

export function periodFilters(): Filters {
  const filters = TimeFilterGroupConfig(CommonFilterId.timeToday).filter(
    ({ id }) => id !== CommonFilterId.timeYesterday,
  );
  // `PeriodFilterView` shows `defaultTitle` before `title`, so both get the new text.
  const custom = filters.find(({ id }) => id === CommonFilterId.asyncFilter)!;
  custom.title = custom.defaultTitle = "选择时间";
  return Filters.createFilters([{ id: FilterGroupId.time, name: "时间", filters }]);
}

/** Filters for the platform and the shop. Both begin with "all". */
export function shopFilters(bindings: EcAuthBindListRsp | undefined): Filters {
  // Counts across both groups, so that no id occurs twice. With two platforms, the first group is
  // 1, its items are 2 to 4, and the shop group is 5.
  let lastId = 0;
  const group = (all: string, choices: { title: string | undefined; info: unknown }[] = []) => ({
    id: ++lastId,
    rowCount: 2,
    filters: [{ title: all, isDefault: true, select: true }, ...choices].map((item) => ({
      ...item,
      id: ++lastId,
      exclusive: true,
    })),
  });
  const platforms = bindings?.uniqueEcTypeList.map((shop) => ({ title: shop._platform, info: Number(shop.ecType) }));
  const shops = bindings?.uniqueEcMallList.map((shop) => ({ title: shop.mallName, info: shop.ecMallId }));
  return new Filters([group("全部平台", platforms), group("全部店铺", shops)]);
}

/** Converts a selection of `shopFilters` to a query. */
export function shopQueryOf(selection: Filters): Pick<OrderCloudReq, "ecTypeId" | "mallId"> {
  // "All" has no `info` and thus gives undefined.
  const [ecTypeId, mallId] = selection.filters.map((group) => group.getCurrentItems()[0]?.info);
  return { ecTypeId, mallId };
}
