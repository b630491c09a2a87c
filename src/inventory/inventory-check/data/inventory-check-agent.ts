import type { CheckTaskDetails, StockCheckTaskInfo } from "@/data/goods/stock-check-task";
import { InventoryAgent } from "@/inventory/data/inventory-agent";
import { announced } from "@/inventory/orders/data/order-calls";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { InventoryCheckDetail, type InventoryCheckReq } from "./check-detail";
import { onlineCheckDrafts } from "./check-drafts";

const orders = "goods/stocks/check/orders";
const task = "goods/stock/check/cowork/task";

/** For a call that changes a check: the lists, the stock and the figures of what waits load again. */
export const checkChanged = <T>(request: Promise<T>): Promise<T> =>
  announced(request, InventoryAgent.taskStatusPublisher);

/** Only the device knows it. */
const withoutKey = ({ __taskId, ...info }: StockCheckTaskInfo) => info;

/** The calls that only stock taking makes. */
export class InventoryCheckAgent {
  static postCheckOrders(body: InventoryCheckReq): Promise<unknown> {
    return checkChanged(KIVApiNetwork.post(orders, { body }));
  }

  static createCheckOrderDraft(req: InventoryCheckReq): Promise<unknown> {
    return onlineCheckDrafts.save(new InventoryCheckDetail(), req);
  }

  static putCheckOrderReview(id: string, pass: boolean, comment: string): Promise<unknown> {
    return checkChanged(KIVApiNetwork.put(`${orders}/${id}/review`, { body: { pass: Number(pass), comment } }));
  }

  static putCheckOrderRevoke(id: string): Promise<unknown> {
    return checkChanged(KIVApiNetwork.put(`${orders}/${id}/revoke`));
  }

  /** The counts of a refused or revoked sheet are put right in a new one. */
  static putCheckOrderEdit(body: { id: string }): Promise<unknown> {
    return checkChanged(KIVApiNetwork.put(`${orders}/${body.id}/edit`, { body }));
  }

  static createCheckTask({ taskInfo, subTaskInfoItems }: CheckTaskDetails): Promise<unknown> {
    const body = { taskInfo: withoutKey(taskInfo), subTaskInfoItems: subTaskInfoItems.map(withoutKey) };
    return checkChanged(KIVApiNetwork.post(task, { body }));
  }

  static addCheckSubTask(taskId: string, part: StockCheckTaskInfo): Promise<unknown> {
    return checkChanged(KIVApiNetwork.post(`${task}/${taskId}/sub-tasks`, { body: withoutKey(part) }));
  }

  /** Deletes a part, or a full check with all its parts. What was counted for them is gone. */
  static deleteCheckSubTask(taskId: string): Promise<unknown> {
    return checkChanged(KIVApiNetwork.delete(`${task}/${taskId}`));
  }
}
