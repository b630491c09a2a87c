/*
 * Turns the numeric status of a check or of a counting task into a label with a colour, and
 * answers what the signed-in employee may do with it. The clinic and the employee are read from
 * `userCenter` at each call, so the same status can look different in another clinic. A part to
 * count is recognised in two steps: it has to belong to the employee, and it must not be done yet.
 */
import type { StockCheckTaskInfo } from "@/data/goods/stock-check-task";
import { ExecuteCountInventoryItemStatus, InventoryCheckDetailStatus } from "@/inventory/data/inventory-codes";
import type { OrderStatusTag } from "@/inventory/orders/list/order-row-view";
import { Colors } from "@/theme/colors";
import type { EmployeesMeConfig } from "@/user-center/employees-me-config";
import { userCenter } from "@/user-center/user-center";

const { onlineDraft, draft, create, waitVerify, refused, finish, revoke } = InventoryCheckDetailStatus;

export const statusNames: Record<number, string> = {
  [onlineDraft]: "草稿",
  [draft]: "本地草稿",
  [create]: "待提交",
  [waitVerify]: "待审核",
  [refused]: "已驳回",
  [finish]: "已完成",
  [revoke]: "已撤回",
};

/** Statuses in which the order is waiting for this clinic are amber. */
export function statusTag(status: number = create): OrderStatusTag {
  // A status without a name gets an empty label instead of failing.
  const text = statusNames[status] ?? "";
  // Compares by number, so the drafts need codes below `create` to get this colour.
  if (status < create) return { text, color: Colors.mainColor };
  if (status === refused) return { text, color: Colors.R2 };
  // While an order waits for approval, only the chain's admin clinic sees it in Y2; other clinics
  // see the same order in T2.
  return { text, color: status === waitVerify && userCenter.clinic?.isChainAdminClinic ? Colors.Y2 : Colors.T2 };
}

/**
 * Codes above `taskCompleted` count as done too, and a missing status is treated as 0.
 */
export const isTaskDone = ({ status = 0 }: StockCheckTaskInfo): boolean =>
  status >= ExecuteCountInventoryItemStatus.taskCompleted;

export const isMyPart = (task: StockCheckTaskInfo | undefined): task is StockCheckTaskInfo =>
  !!task?.parentTaskId && task.ownerId === userCenter.employee?.id;

/** Whether the employee still has to count this part. */
export const isMineToCount = (task: StockCheckTaskInfo | undefined): boolean => isMyPart(task) && !isTaskDone(task);

export const taskTag = (task: StockCheckTaskInfo): OrderStatusTag => ({
  text: task.statusName ?? "",
  color: isTaskDone(task) ? Colors.T2 : Colors.Y2,
});

/** Whether the employee may see what gains and losses have cost. */
export const canViewPrice = (employee: EmployeesMeConfig | undefined): boolean =>
  !!employee?.employeeDataPermission?.inventory?.isCanSeeCheckGoodsPrice;
