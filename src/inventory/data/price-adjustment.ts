/*
 * Holds price changes of goods as they are read from JSON: a shared base carries the values before
 * and after, one subclass adds what a change waiting to take effect needs, and the other describes
 * the order. The order nests its waiting changes, and the decorators name the class or converter
 * for values that plain JSON can't express.
 */
import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import type { SubClinicPricePriceMode } from "@/data/goods/goods-codes";
import { GoodsInfo } from "@/data/goods/goods-info";
import { PriceAdjustmentItemStatus } from "./inventory-codes";

class PriceChange {
  orderId?: string;
  status?: PriceAdjustmentItemStatus;
  @JsonProperty({ type: GoodsInfo })
  goods?: GoodsInfo;
  packageCostPrice?: number;
  avgPackageCostPrice?: number;
  beforeProfitRat?: number;
  profitRat?: number;
  beforePackagePrice?: number;
  beforePiecePrice?: number;
  packageOpType?: number;
  pieceOpType?: number;
  afterPackagePrice?: number;
  afterPiecePrice?: number;
  beforePriceType?: SubClinicPricePriceMode;
  afterPriceType?: SubClinicPricePriceMode;
}

/** A price that takes effect later. */
export class WaitingEffectPriceItem extends PriceChange {
  id?: string;
  itemId?: string;
  targetType?: number;
  beforeDiscountType?: number;
  afterDiscountType?: number;
}

/** An order that changes the price of a goods. */
export class InventoryGoodsAdjustInfo extends PriceChange {
  orderNo?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  created?: Date;
  statusName?: string;
  opType?: number;
  sourceType?: number;
  @JsonProperty({ type: Array, clazz: WaitingEffectPriceItem })
  waitingEffectPriceList?: WaitingEffectPriceItem[];

  /** Meanwhile the goods' price can't be changed otherwise. */
  get isPending(): boolean {
    const { DRAFT, REVIEW, GOODS_IN } = PriceAdjustmentItemStatus;
    // With no status yet, or with any other one, this yields false, so the order doesn't count as
    // blocking other changes.
    return this.status === DRAFT || this.status === REVIEW || this.status === GOODS_IN;
  }
}
