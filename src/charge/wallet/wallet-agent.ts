/*
 * Sends the wallet's requests to the server. Two kinds of order exist, payments and recharges,
 * each with one call that starts the payment and one that asks for its status by id. Nothing is
 * kept between calls.
 */
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { type WalletPayMode, type WalletPayStatus, WalletPaySubMode } from "../data/charge-codes";

/**
 * Every field is optional, and the whole reply may be undefined, so callers must cope with a
 * missing id or code.
 */
export interface PayOrderRsp {
  id?: string;
  thirdPartyPayInfo?: {
    /** the text of the code for the payer */
    codeUrl?: string;
  };
}

export type ReChargeRsp = PayOrderRsp;

export interface ReChargeParams {
  totalFee: number;
  payMode: WalletPayMode;
  paySubMode: WalletPaySubMode;
}

interface WalletOrderStatus {
  status?: WalletPayStatus;
}

/** Requests about the clinic's wallet, from which it pays for services. */
export class WalletAgent {
  /**
   * The order exists already and is named in the path; the body says only how it is paid.
   */
  static payOrder(
    id: string,
    payMode: WalletPayMode,
    paySubMode = WalletPaySubMode.app,
  ): Promise<PayOrderRsp | undefined> {
    return KIVApiNetwork.put(`wallet/pay-order/${id}/pay`, { body: { payMode, paySubMode } });
  }

  static reCharge(params: ReChargeParams): Promise<ReChargeRsp | undefined> {
    return KIVApiNetwork.post("wallet/recharge-order", { body: params });
  }

  static getPayOrderStatus(id: string): Promise<WalletOrderStatus | undefined> {
    return KIVApiNetwork.get(`wallet/pay-order/${id}/status`);
  }

  static getRechargeOrderStatus(id: string): Promise<WalletOrderStatus | undefined> {
    return KIVApiNetwork.get(`wallet/recharge-order/${id}/status`);
  }
}
