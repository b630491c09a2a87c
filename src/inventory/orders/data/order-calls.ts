import type { Subject } from "rxjs";
import { TimeUtils } from "@/common-base-module/time-utils";
import { InventoryAgent } from "@/inventory/data/inventory-agent";

export interface OrdersQuery {
  begDate?: Date | undefined;
  endDate?: Date | undefined;
  offset?: number;
  limit?: number;
  pharmacyNo?: number | undefined;
  withGoodsId?: string | undefined;
}

/** A query as it travels: its period in days. */
export const withDays = <Query extends OrdersQuery>({ begDate, endDate, ...others }: Query) => ({
  begDate: TimeUtils.formatDate(begDate),
  endDate: TimeUtils.formatDate(endDate),
  ...others,
});

/** For calls that make or change an order: its list, the goods in stock and the figures of what waits load again. */
export async function announced<T>(request: Promise<T>, orderChanges: Subject<void>): Promise<T> {
  const reply = await request;
  orderChanges.next();
  InventoryAgent.medicineRefreshPublisher.next();
  InventoryAgent.refreshDashboardTodoCount.next();
  return reply;
}
