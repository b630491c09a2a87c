import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import { GoodsInfo } from "@/data/goods/goods-info";
import { stockText } from "@/data/goods/goods-stock";
import { add, multiply } from "@/data/goods/quantities";
import { SheetOrder } from "./sheet-order";

export interface InventoryOutSheetComment {
  content?: string;
}

export interface Named {
  id?: string | undefined;
  name?: string | undefined;
}

/** What a line takes from one batch. */
export class InventoryOutBatch {
  batchId?: string;
  /** of the batch's entry in the stock */
  stockId?: string;
  goodsId?: string;
  batchNo?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  expiryDate?: Date;
  packageCostPrice?: number;
  packageCount?: number;
  pieceCount?: number;
}

/** One line of an order. */
export class InventoryOutSheetList {
  id?: string;
  orderId?: string;
  goodsId?: string;
  @JsonProperty({ type: GoodsInfo })
  goods?: GoodsInfo;
  /** absent: from whatever expires first */
  batchId?: string;
  batchNo?: string;
  /** of the batch's entry in the stock */
  stockId?: string;
  /** of a return: the line that came in */
  stockInId?: string;
  /** of the batch that the line names */
  @JsonProperty({ type: InventoryOutBatch })
  stock?: InventoryOutBatch;
  pieceNum?: number;
  packageCount?: number;
  pieceCount?: number;
  packagePrice?: number;
  piecePrice?: number;
  packageCostPrice?: number;
  totalCost?: number;
  totalCostE?: number;
  /** where the goods came from, once the order is booked */
  @JsonProperty({ type: Array, clazz: InventoryOutBatch })
  batchs?: InventoryOutBatch[];

  get outCountWithPackage(): number {
    return add(this.packageCount, (this.pieceCount ?? 0) / (this.goods?.pieceNum || 1));
  }

  /** What the line costs altogether. */
  get cost(): number {
    return this.totalCost ?? 0;
  }

  /** The count with its units. */
  get currentStockDisplay(): string {
    return this.goods ? stockText(this.goods, this) : "";
  }
}

export class InventoryOutSheetLogs {
  id?: string;
  action?: string;
  comment?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  createdDate?: Date;
  creator?: Named;
}

/** What stock-out orders and requisitions share. In a list they come without lines and history. */
export class TakeOutOrder extends SheetOrder {
  orderNo?: string;
  /** who picks the goods up */
  toUser?: Named;
  /** The first is the order's remark. */
  comment?: InventoryOutSheetComment[];
  @JsonProperty({ type: Array, clazz: InventoryOutSheetList })
  list?: InventoryOutSheetList[];
  @JsonProperty({ type: Array, clazz: InventoryOutSheetLogs })
  logs?: InventoryOutSheetLogs[];
  kindCount?: number;
  /** in packages */
  count?: number;
  /** at cost */
  amount?: number;

  override countSummary(): void {
    const lines = (this.list ?? []).filter(({ goods }) => goods?.id);
    this.kindCount = new Set(lines.map(({ goods }) => goods?.id)).size;
    this.count = add(...lines.map((line) => line.outCountWithPackage));
    this.amount = add(...lines.map((line) => multiply(line.outCountWithPackage, line.packageCostPrice)));
  }
}
