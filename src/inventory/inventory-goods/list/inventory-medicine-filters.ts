/*
 * Builds the filter groups and sort orders of the goods list and turns a selection back into a
 * query. The tables hold titles with the part of the query they stand for; `choices` gives them
 * ids and marks the selected ones, and the sort orders bring ids of their own. The page's filters
 * can start from a warning, which then also decides the first sort order. `goodsQueryOf` goes the
 * other way and merges the `info` of the selected items.
 */
import { CommonFilterId, type FilterGroupFields, Filters } from "@/base-ui/widgets/filter/filters";
import type { GoodsInventoryQuery } from "@/data/goods/goods-inventory-info";
import { GoodsTypeId } from "@/data/goods/goods-types";
import { OrderByType, WarnType } from "@/data/goods/stock-codes";
import { herbalPieces } from "../goods-word";

/** The ids of the sort orders. */
export enum OrderTypeAndByType {
  /**
   * Has no entry in `orders`. Its filter is added separately and carries no `info`, so the query
   * then contains no sort order.
   */
  notType = 0,
  nameAsc = 1,
  nameDesc = 2,
  stockAsc = 3,
  stockDesc = 4,
  profitRatAsc = 5,
  profitRatDesc = 6,
  /**
   * Expiry can be sorted in one direction alone, so it has no descending partner.
   */
  expiredAsc = 7,
  turnoverDaysAsc = 8,
  turnoverDaysDesc = 9,
  daySalesVolumeAsc = 10,
  daySalesVolumeDesc = 11,
  recentPurchasePriceAsc = 12,
  recentPurchasePriceDesc = 13,
}

/**
 * The sequence here is the one on the screen and is independent of the ids: expiry has id 7 but
 * comes last.
 */
const orders: [id: OrderTypeAndByType, title: string, orderBy: OrderByType, orderType: "asc" | "desc"][] = [
  [OrderTypeAndByType.nameAsc, "名称升序", OrderByType.name, "asc"],
  [OrderTypeAndByType.nameDesc, "名称降序", OrderByType.name, "desc"],
  [OrderTypeAndByType.stockAsc, "库存从少到多", OrderByType.stock, "asc"],
  [OrderTypeAndByType.stockDesc, "库存从多到少", OrderByType.stock, "desc"],
  [OrderTypeAndByType.profitRatAsc, "毛利率从低到高", OrderByType.profitRat, "asc"],
  [OrderTypeAndByType.profitRatDesc, "毛利率从高到低", OrderByType.profitRat, "desc"],
  [OrderTypeAndByType.turnoverDaysAsc, "周转天数从少到多", OrderByType.turnoverDays, "asc"],
  [OrderTypeAndByType.turnoverDaysDesc, "周转天数从多到少", OrderByType.turnoverDays, "desc"],
  [OrderTypeAndByType.daySalesVolumeAsc, "近30天销量从低到高", OrderByType.unmarketableGoods, "asc"],
  [OrderTypeAndByType.daySalesVolumeDesc, "近30天销量从高到低", OrderByType.unmarketableGoods, "desc"],
  [OrderTypeAndByType.recentPurchasePriceAsc, "最近进价从低到高", OrderByType.purchasePriceChange, "asc"],
  [OrderTypeAndByType.recentPurchasePriceDesc, "最近进价从高到低", OrderByType.purchasePriceChange, "desc"],
  [OrderTypeAndByType.expiredAsc, "效期从近到远", OrderByType.expired, "asc"],
];

/**
 * A function, not a constant, because `herbalPieces` depends on the clinic signed in when the
 * filters are built. One title may cover several types: "物资" stands for four.
 */
const goodsTypes = (): [title: string, typeId: GoodsTypeId[]][] => [
  ["西药", [GoodsTypeId.medicineWest]],
  ["中成药", [GoodsTypeId.medicineChinesePatent]],
  ...herbalPieces(),
  ["中药颗粒", [GoodsTypeId.medicineChineseGranule]],
  [
    "物资",
    [
      GoodsTypeId.materialMedical,
      GoodsTypeId.materialLogistics,
      GoodsTypeId.materialFixedAssets,
      GoodsTypeId.materialDisinfectant,
    ],
  ],
  [
    "商品",
    [
      GoodsTypeId.goodsHomemade,
      GoodsTypeId.goodsHealthMedicine,
      GoodsTypeId.goodsHealthFood,
      GoodsTypeId.goodsOther,
      GoodsTypeId.glasses,
    ],
  ],
];

const states: [title: string, query: GoodsInventoryQuery][] = [
  ["有库存", { onlyStock: 1 }],
  ["已停用", { disable: 1 }],
];

/**
 * The position in this list matters, since the filters look up a preselected warning by its index.
 */
const warnings: [title: string, warningType: WarnType][] = [
  ["库存预警", WarnType.stock],
  ["效期预警", WarnType.expired],
  ["毛利异常", WarnType.profitRat],
  ["滞销", WarnType.unmarketableGoods],
  ["进价变动", WarnType.purchasePriceChange],
];

/** For a warning, the worst goods come first. */
function selectOrderType(warnType: WarnType | undefined): OrderTypeAndByType {
  // The goods that expire soonest come first.
  if (warnType === WarnType.expired) return OrderTypeAndByType.expiredAsc;
  // The lowest margin comes first.
  if (warnType === WarnType.profitRat) return OrderTypeAndByType.profitRatAsc;
  return OrderTypeAndByType.notType;
}

/** Creates a group of filters. `place` makes its ids different from those of other groups. */
function choices(
  place: number,
  name: string,
  all: string,
  items: [title: string, info: GoodsInventoryQuery][],
  chosen = -1,
  exclusive = true,
): FilterGroupFields {
  // Leaves each group a range of 100 ids. Group 2 has its default at `others` + 200 and its items
  // from + 201 on, so a group can hold 99 items before it runs into the next.
  const firstId = CommonFilterId.others + place * 100;
  // With `chosen` at -1 no item matches and the default is selected. An index of 0 or more selects
  // that item instead, so exactly one entry starts selected if the index is within the list.
  return {
    name,
    filters: [
      { id: firstId, title: all, isDefault: true, exclusive: true, select: chosen < 0 },
      ...items.map(([title, info], index) => ({
        id: firstId + index + 1,
        title,
        info,
        exclusive,
        select: index === chosen,
      })),
    ],
  };
}

/** The filters and sort orders of the goods list. Each item's `info` is its part of the query. */
export class InventoryMedicineListPageFilters extends Filters {
  constructor(selectWarnType?: WarnType) {
    const order = selectOrderType(selectWarnType);
    // For `WarnType.expired` the lookup gives index 1, so the filter with id `others` + 302 is
    // selected, and the sort order with id 7 along with it. Without a warning the lookup gives -1,
    // which selects "不限" and the default order. The types are the one group whose items don't
    // exclude each other.
    super([
      choices(
        1,
        "类型（可多选）",
        "全部类型",
        goodsTypes().map(([title, typeId]) => [title, { typeId }]),
        -1,
        false,
      ),
      choices(2, "状态", "全部状态", states),
      choices(
        3,
        "预警",
        "不限",
        warnings.map(([title, warningType]) => [title, { warningType, isSkipWarn: false }]),
        warnings.findIndex(([, type]) => type === selectWarnType),
      ),
      {
        id: "orderType",
        name: "排序",
        rowCount: 2,
        filters: [
          { id: OrderTypeAndByType.notType, title: "默认排序", isDefault: true },
          ...orders.map(([id, title, orderBy, orderType]) => ({ id, title, info: { orderBy, orderType } })),
        ].map((item) => ({ ...item, exclusive: true, select: item.id === order })),
      },
    ]);
  }
}

/** The query for the selected filters. */
export function goodsQueryOf(selection: Filters): GoodsInventoryQuery {
  // Default entries such as "全部类型" have no `info` and add nothing to the query.
  const parts: GoodsInventoryQuery[] = selection.getCurrentItems().map(({ info }) => info ?? {});
  // Types are gathered separately because several can be selected, and merging the parts would
  // keep just the last one's list.
  const typeId = parts.flatMap((part) => part.typeId ?? []);
  // With "西药" and "中药颗粒" selected, the merge ends with the type of the latter, and the gathered
  // list then replaces it with both. If no type is selected, the `false` is ignored and the query
  // has no `typeId`, instead of an empty list.
  return Object.assign({}, ...parts, typeId.length > 0 && { typeId });
}
