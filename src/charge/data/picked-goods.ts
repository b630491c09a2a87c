import { KivMap } from "@/base-ui/utils/collections";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { countsForSale, HerbMeasure } from "@/data/medicine/herb-amount";

export class DirectChargeUsage {
  constructor(
    public unit?: string,
    /** absent until it is entered; of herbs for one dose */
    public count?: number,
  ) {}
}

/** Goods that were picked for a sale. Those that stand for a line of the sheet have its key as `keyId`. */
export class DirectChargeMedicineAddInfo {
  /** in the order in which they were picked */
  goods: GoodsInfo[] = [];
  inputCounts = new KivMap<GoodsInfo, DirectChargeUsage>();
  /** doses of all herbs */
  dosageCount?: number;
  /** how granules are told */
  measure = HerbMeasure.goods;

  /** What a bill's line holds for an amount of the goods. */
  countsOf(goods: GoodsInfo | undefined, count: number): ReturnType<typeof countsForSale> {
    return this.measure === HerbMeasure.herb
      ? countsForSale(goods, count)
      : { unitCount: count, eqUnitCount: undefined };
  }

  /** How much of the goods is picked. They may come from another search. */
  usageOf(goods: GoodsInfo): DirectChargeUsage | undefined {
    const pick = this.goods.find((other) => other.equals(goods));
    return pick && this.inputCounts.get(pick);
  }

  /** Picks the goods. Those that are picked already take the usage. */
  put(goods: GoodsInfo, usage: DirectChargeUsage): void {
    const pick = this.goods.find((other) => other.equals(goods)) ?? goods;
    if (!this.goods.includes(pick)) this.goods.push(pick);
    this.inputCounts.set(pick, usage);
  }
}
