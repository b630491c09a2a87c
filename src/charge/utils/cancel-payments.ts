import { ChargeAgent } from "../data/charge-agent";

async function pendingOf(chargeSheetId: string): Promise<string[]> {
  return (await ChargeAgent.getChargeInvoiceDetail(chargeSheetId)).chargePayTransactionIds ?? [];
}

/** Cancels all payments of the sheet that still wait for the payer. */
export async function cancelPayments(chargeSheetId: string): Promise<void> {
  const pending = await pendingOf(chargeSheetId);
  if (pending.length === 0) throw new Error("没有待付款的支付，请刷新后重试");
  await ChargeAgent.absoluteCancelCharge(chargeSheetId, pending);
}

/** Gives their payers more time. */
export async function renewPayments(chargeSheetId: string): Promise<void> {
  for (const id of await pendingOf(chargeSheetId)) await ChargeAgent.putChargeLockRenew(id);
}
