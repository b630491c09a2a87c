import { JsonProperty } from "@/common-base-module/json-mapper";
import { InventoryAgent } from "@/inventory/data/inventory-agent";
import { CheckTaskDetails, type StockCheckTaskInfo } from "@/inventory/data/stock-check-task";
import { announced } from "@/inventory/orders/data/order-calls";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { InventoryCheckDetail, type InventoryCheckReq, type StockCheckScope } from "./check-detail";
import { onlineCheckDrafts } from "./check-drafts";
import { CheckTaskGoodItem } from "./check-task-good-item";

const orders = "goods/stocks/check/orders";
const task = "goods/stock/check/cowork/task";

class Books {
  @JsonProperty({ type: Array, clazz: CheckTaskGoodItem })
  list: CheckTaskGoodItem[] = [];
}

async function books(body: object): Promise<CheckTaskGoodItem[]> {
  return (await KIVApiNetwork.post<Books>("goods/stocks/check/books", { body, clazz: Books })).list;
}

/** For a call that changes a check: the lists, the stock and the figures of what waits load again. */
export const checkChanged = <T>(request: Promise<T>): Promise<T> =>
  announced(request, InventoryAgent.taskStatusPublisher);

/** The calls that only stock taking makes. */
export class InventoryCheckAgent {
  /** The lines as the books have them now, without their counts. */
  static getBooksOf(lines: readonly CheckTaskGoodItem[], pharmacyNo: number | undefined): Promise<CheckTaskGoodItem[]> {
    return books({ pharmacyNo, list: lines.map(({ goods, batchId }) => ({ goodsId: goods?.id, batchId })) });
  }

  /** A line for each batch of a scope that should hold something. */
  static getBooksIn(stockCheckScope: StockCheckScope, pharmacyNo: number | undefined): Promise<CheckTaskGoodItem[]> {
    return books({ pharmacyNo, stockCheckScope });
  }

  static postCheckOrders(body: InventoryCheckReq): Promise<unknown> {
    return checkChanged(KIVApiNetwork.post(orders, { body }));
  }

  static createCheckOrderDraft(req: InventoryCheckReq): Promise<void> {
    return onlineCheckDrafts.save(new InventoryCheckDetail(), req);
  }

  static putCheckOrderReview(id: string, pass: boolean, comment: string): Promise<unknown> {
    return checkChanged(KIVApiNetwork.put(`${orders}/${id}/review`, { body: { pass: Number(pass), comment } }));
  }

  static putCheckOrderRevoke(id: string): Promise<unknown> {
    return checkChanged(KIVApiNetwork.put(`${orders}/${id}/revoke`));
  }

  /** Answers the service's draft that holds the counts of a refused or revoked sheet. */
  static putCheckOrderEdit(body: { id: string }): Promise<{ draftId: string }> {
    return checkChanged(KIVApiNetwork.put(`${orders}/${body.id}/edit`, { body }));
  }

  static createCheckTask(body: CheckTaskDetails): Promise<unknown> {
    return checkChanged(KIVApiNetwork.post(task, { body }));
  }

  static addCheckSubTask(taskId: string, body: StockCheckTaskInfo): Promise<CheckTaskDetails> {
    return checkChanged(KIVApiNetwork.post(`${task}/${taskId}/sub-tasks`, { body, clazz: CheckTaskDetails }));
  }

  /** A part that was submitted can be counted again, as long as its check is under way. */
  static reopenCheckSubTask(taskId: string): Promise<unknown> {
    return checkChanged(KIVApiNetwork.post(`goods/stock/check/cowork/job/${taskId}/reopen`));
  }

  /** Deletes a part, or a full check with all its parts. What was counted for them is gone. */
  static deleteCheckSubTask(taskId: string): Promise<unknown> {
    return checkChanged(KIVApiNetwork.delete(`${task}/${taskId}`));
  }
}
