import { ChargeAgent } from "../data/charge-agent";

/** Gives up whatever payments the sheet waits for now. */
export async function cancelPayments(chargeSheetId: string): Promise<void> {
  const { chargePayTransactionIds = [] } = await ChargeAgent.getChargeInvoiceDetail(chargeSheetId);
  if (chargePayTransactionIds.length === 0) throw new Error("没有待付款的支付，请刷新后重试");
  await ChargeAgent.absoluteCancelCharge(chargeSheetId, chargePayTransactionIds);
}
