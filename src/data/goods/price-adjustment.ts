import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import type { SubClinicPricePriceMode } from "@/data/goods/goods-codes";
import { GoodsInfo } from "@/data/goods/goods-info";
import { PriceAdjustmentItemStatus } from "@/data/goods/stock-codes";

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

/** A price that will become valid later. */
export class WaitingEffectPriceItem extends PriceChange {
  id?: string;
  itemId?: string;
  targetType?: number;
  beforeDiscountType?: number;
  afterDiscountType?: number;
}

/** An order to change the price of a goods. */
export class InventoryGoodsAdjustInfo extends PriceChange {
  orderNo?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  created?: Date;
  statusName?: string;
  opType?: number;
  sourceType?: number;
  @JsonProperty({ type: Array, clazz: WaitingEffectPriceItem })
  waitingEffectPriceList?: WaitingEffectPriceItem[];

  /** Whether the change is still in progress. Until it ends, the price can't be changed in any other way. */
  get isPending(): boolean {
    const { DRAFT, REVIEW, GOODS_IN } = PriceAdjustmentItemStatus;
    return this.status === DRAFT || this.status === REVIEW || this.status === GOODS_IN;
  }
}
