import { fromJsonToDate, JsonMapper, JsonProperty } from "@/common-base-module/json-mapper";
import { PharmacyListItem } from "@/data/goods/pharmacy";
import { GoodsCheckOrdersItem } from "@/inventory/data/check-orders";
import type { Organ } from "@/inventory/orders/data/organ-name";
import { SheetOrder } from "@/inventory/orders/data/sheet-order";
import type { CheckScope } from "./check-codes";
import { CheckTaskGoodItem, kindsIn, type PostStockCheckTaskReqItemsItemBatch } from "./check-task-good-item";

/** A scope as it travels. */
export interface StockCheckScope {
  typeIdList?: string[] | undefined;
  customTypeIdList?: string[] | undefined;
}

export interface InventoryCheckReq {
  list: PostStockCheckTaskReqItemsItemBatch[];
  pharmacyNo: number | undefined;
  comment: string;
  stockCheckScope?: StockCheckScope | undefined;
  lastModifiedDate?: Date;
  /** What is sent twice with the same key makes one sheet. */
  orderClientUniqKey?: string | undefined;
}

export class InventoryCheckDetailLogs {
  action?: string;
  comment?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  createdDate?: Date;
  createdUser?: { id?: string; name?: string };
}

/** One sheet of a stock check. */
export class InventoryCheckDetail extends SheetOrder {
  orderNo?: string;
  organ?: Organ;
  @JsonProperty({ type: PharmacyListItem })
  pharmacy?: PharmacyListItem | undefined;
  createdUser?: { id?: string; name?: string };
  @JsonProperty({ fromJson: fromJsonToDate })
  createdDate?: Date;
  /** The remark is the first one. */
  comment?: { content?: string }[];
  /** absent: some goods, as they come */
  __searchParams?: CheckScope | undefined;
  @JsonProperty({ fromJson: CheckTaskGoodItem.perBatch })
  list: CheckTaskGoodItem[] = [];
  totalCostPriceChange?: number;
  totalPriceChange?: number;
  @JsonProperty({ type: Array, clazz: InventoryCheckDetailLogs })
  logs?: InventoryCheckDetailLogs[];
  /** a drugstore's approval of it */
  gspInstId?: string;
  /** Another one with each edit: a sheet that was changed after an answer got lost is not taken for the same. */
  orderClientUniqKey?: string;

  get remark(): string {
    return this.comment?.[0]?.content ?? "";
  }

  /** The scope as the service has it. */
  get stockCheckScope(): StockCheckScope | undefined {
    const scope = this.__searchParams;
    return scope && { typeIdList: scope.typeId, customTypeIdList: scope.customTypeId };
  }
  set stockCheckScope(scope: StockCheckScope | undefined | null) {
    if (scope) this.__searchParams = { typeId: scope.typeIdList, customTypeId: scope.customTypeIdList };
  }

  static PostCheckOrdersRep(detail: InventoryCheckDetail, lines = detail.list): InventoryCheckReq {
    return {
      list: lines.map((line) => line.toRequest()),
      pharmacyNo: detail.pharmacy?.no,
      comment: detail.remark,
      stockCheckScope: detail.stockCheckScope,
      orderClientUniqKey: detail.orderClientUniqKey,
    };
  }

  /** A draft of this device as a row of the list. */
  toListRow(): GoodsCheckOrdersItem {
    const { __draftId, status, organ, pharmacy, lastModifiedDate } = this;
    const row = { __draftId, status, organ, pharmacy, comment: this.remark, kindCount: kindsIn(this.list) };
    return Object.assign(JsonMapper.deserialize(GoodsCheckOrdersItem, row), { lastModifiedDate });
  }
}
