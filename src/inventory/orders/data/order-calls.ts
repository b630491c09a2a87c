import type { Subject } from "rxjs";
import { TimeUtils } from "@/common-base-module/time-utils";
import { InventoryAgent } from "@/inventory/data/inventory-agent";
import { InventoryApiErrorCode } from "@/inventory/data/inventory-codes";
import { KIVApiError } from "@/net/api-errors";

export interface OrdersQuery {
  begDate?: Date | undefined;
  endDate?: Date | undefined;
  offset?: number;
  limit?: number;
  pharmacyNo?: number | undefined;
  /** only orders that hold this goods */
  withGoodsId?: string | undefined;
  goodsName?: string | undefined;
}

/** A query as it travels: its period in days. */
export const withDays = <Query extends OrdersQuery>({ begDate, endDate, ...others }: Query) => ({
  begDate: TimeUtils.formatDate(begDate),
  endDate: TimeUtils.formatDate(endDate),
  ...others,
});

/** The code with which the service refused. */
export const refusalCode = (error: unknown): number | undefined =>
  error instanceof KIVApiError ? error.detail?.error?.code : undefined;

/** For calls about a draft of the service: if a colleague has deleted or submitted it, the lists are told. */
export const tellingIfGone = <T>(request: Promise<T>, draftChanges: Subject<void>): Promise<T> =>
  request.catch((error) => {
    if (refusalCode(error) === InventoryApiErrorCode.deleted) draftChanges.next();
    throw error;
  });

const overtaken = [
  InventoryApiErrorCode.submitted,
  InventoryApiErrorCode.alreadyUpdate,
  InventoryApiErrorCode.deleted,
] as number[];

/**
 * For calls that make or change an order: its list, the goods in stock and the figures of what waits load again. So they
 * do when the step turns out to be done already, by a colleague or by an attempt whose answer was lost.
 */
export async function announced<T>(request: Promise<T>, orderChanges: Subject<void>): Promise<T> {
  const announce = () => {
    orderChanges.next();
    InventoryAgent.tellGoodsChange();
  };
  const reply = await request.catch((error) => {
    if (overtaken.includes(refusalCode(error)!)) announce();
    throw error;
  });
  announce();
  return reply;
}
