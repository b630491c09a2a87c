/*
 * Offers two payments by code behind one interface, one for an existing order and one for a
 * recharge; `request` supplies the text of the code, and `isPaid` asks the service for the
 * outcome.
 */
import { type WalletPayMode, WalletPayStatus, WalletPaySubMode } from "../data/charge-codes";
import { WalletAgent } from "./wallet-agent";

/** A payment that is made by scanning a code. */
export interface CodePayment {
  /** Answers with the text for a new code. */
  request(): Promise<string | undefined>;
  isPaid(): Promise<boolean>;
}

const { qrScan } = WalletPaySubMode;

/**
 * No answer from the service counts as unpaid.
 */
export const isPayOrderPaid = async (orderId: string): Promise<boolean> =>
  (await WalletAgent.getPayOrderStatus(orderId))?.status === WalletPayStatus.success;

export const payOrderByCode = (orderId: string, payMode: WalletPayMode): CodePayment => ({
  request: async () => (await WalletAgent.payOrder(orderId, payMode, qrScan))?.thirdPartyPayInfo?.codeUrl,
  isPaid: () => isPayOrderPaid(orderId),
});

export function rechargeByCode(totalFee: number, payMode: WalletPayMode): CodePayment {
  // Shared by both closures: `request` creates an order and stores its id, so it must have
  // answered before `isPaid` is asked. Each further request replaces the id, and `isPaid` then
  // follows the newest order.
  let orderId = "";
  return {
    async request() {
      const order = await WalletAgent.reCharge({ totalFee, payMode, paySubMode: qrScan });
      orderId = order?.id ?? "";
      return order?.thirdPartyPayInfo?.codeUrl;
    },
    isPaid: async () => (await WalletAgent.getRechargeOrderStatus(orderId))?.status === WalletPayStatus.success,
  };
}
