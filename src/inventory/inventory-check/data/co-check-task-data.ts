import { JsonProperty } from "@/common-base-module/json-mapper";
import { StockCheckTaskInfo } from "@/data/goods/stock-check-task";
import { CheckTaskGoodItem, type PostStockCheckTaskReqItemsItemBatch } from "./check-task-good-item";

export interface StockCheckTaskReq {
  sig: string;
  list: PostStockCheckTaskReqItemsItemBatch[];
}

/** The lines of one employee's part of a full check, or those of all parts together. */
export class CoCheckTaskData {
  @JsonProperty({ type: StockCheckTaskInfo })
  taskInfo?: StockCheckTaskInfo;
  @JsonProperty({ fromJson: CheckTaskGoodItem.fromJob })
  list: CheckTaskGoodItem[] = [];
  /** the version that the lines were made from */
  sig?: string | undefined;
  totalCostPriceChange?: number;
  totalPriceChange?: number;
  /** on this device: the id of the part */
  __draftId?: string | undefined;

  static CheckTaskGoodList2StockCheckTaskReq({
    sig = "",
    list,
  }: Pick<CoCheckTaskData, "sig" | "list">): StockCheckTaskReq {
    return { sig, list: list.map((line) => line.toRequest()) };
  }
}
