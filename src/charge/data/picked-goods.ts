import { KivMap } from "@/base-ui/utils/collections";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { countsForSale, HerbMeasure, typedForSale } from "@/data/medicine/herb-amount";

export class DirectChargeUsage {
  constructor(
    public unit?: string,
    /** undefined until entered; for herbs the quantity for one dose */
    public count?: number,
  ) {}
}

/** Goods chosen for a sale. If one belongs to a line of the sheet, its `keyId` is the line's key. */
export class DirectChargeMedicineAddInfo {
  /** in the order of choosing */
  goods: GoodsInfo[] = [];
  inputCounts = new KivMap<GoodsInfo, DirectChargeUsage>();
  /** the number of doses, for all herbs together */
  dosageCount?: number;
  /** The doses of herbs from formulas that differ in them, by `keyId`; empty once the cashier gives all the same. */
  ownDoses = new Map<string | undefined, number>();
  /** whether granules are given by their own weight or that of the raw herb */
  measure = HerbMeasure.goods;

  dosesOf({ keyId }: GoodsInfo): number {
    return this.ownDoses.get(keyId) ?? this.dosageCount ?? 1;
  }

  /** The members of a bill's line for this amount of the goods. */
  countsOf(goods: GoodsInfo | undefined, count: number): ReturnType<typeof countsForSale> {
    return this.measure === HerbMeasure.herb
      ? countsForSale(goods, count)
      : { unitCount: count, eqUnitCount: undefined };
  }

  /** The chosen quantity of a goods. The record may be another copy, such as from a new search. */
  usageOf(goods: GoodsInfo): DirectChargeUsage | undefined {
    const pick = this.goods.find((other) => other.equals(goods));
    return pick && this.inputCounts.get(pick);
  }

  /** Chooses a goods with its usage, or changes the usage if it is already chosen. */
  put(goods: GoodsInfo, usage: DirectChargeUsage): void {
    const pick = this.goods.find((other) => other.equals(goods)) ?? goods;
    if (!this.goods.includes(pick)) this.goods.push(pick);
    this.inputCounts.set(pick, usage);
  }

  /** An amount that was chosen elsewhere, in the measure of this choice. */
  usageFrom({ inputCounts, measure }: DirectChargeMedicineAddInfo, goods: GoodsInfo): DirectChargeUsage {
    const { unit, count } = inputCounts.get(goods) ?? {};
    if (count === undefined || measure === this.measure) return new DirectChargeUsage(unit, count);
    const isHerb = this.measure === HerbMeasure.herb;
    const grams = isHerb ? typedForSale({ goodsInfo: goods, unitCount: count }) : countsForSale(goods, count).unitCount;
    return new DirectChargeUsage(unit, grams);
  }
}
