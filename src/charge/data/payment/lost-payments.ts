import { add } from "@/data/goods/quantities";
import { userCenter } from "@/user-center/user-center";
import type { PayMethod } from "../charge-codes";
import type { ChargeInvoiceDetailData } from "../charge-records";

type History = Pick<ChargeInvoiceDetailData, "chargeTransactions" | "chargeActions">;

const newOnes = <Entry extends { id?: string }>(before: readonly Entry[] = [], now: readonly Entry[] = []): Entry[] =>
  now.filter(({ id }) => !before.some((known) => known.id === id));

/** Whether a sheet has changed, but only by colleagues. */
export function isChangedByOthers(before: History, now: History): boolean {
  const isByOthers = ({ createdByName: name }: { createdByName?: string }) =>
    !!name && name !== userCenter.employee?.name;
  const actions = newOnes(before.chargeActions, now.chargeActions);
  return actions.length > 0 && actions.every(isByOthers);
}

/**
 * Whether a payment has arrived whose answer was lost, or a refund, with a negative amount. Meanwhile colleagues may
 * have moved money, too, or changed something else.
 */
export function hasArrived(before: History, now: History, method: PayMethod | undefined, amount: number): boolean {
  if (isChangedByOthers(before, now)) return false;
  const moved = newOnes(before.chargeTransactions, now.chargeTransactions)
    .filter(({ payMode, amount: one = 0 }) => payMode === method && one < 0 === amount < 0)
    .map((one) => one.amount);
  return Math.abs(add(...moved)) >= Math.abs(amount);
}
