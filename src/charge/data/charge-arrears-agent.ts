import { KIVApiNetwork } from "@/net/kiv-api-network";
import {
  type ChargeOweCombinePaidRsp,
  ChargeOweInfo,
  type ChargeOweSinglePaidRsp,
  type PayChargeOweSheetReq,
} from "./arrears-records";
import { ChargeOweSinglePaid, chargeStatusPublisher } from "./charge-events";
import type { ChargePayStatusRsp } from "./payment/payment-replies";

/** The requests about patients' debts. Call them as `ChargeAgent.x`. */
export class ChargeArrearsAgent {
  static getOweStayPaidList(patientId: string): Promise<ChargeOweInfo | undefined> {
    return KIVApiNetwork.get<ChargeOweInfo | undefined>(`charge/owe/patient/${patientId}`, { clazz: ChargeOweInfo });
  }

  /** The number of other sheets on which the patient has a debt. */
  static queryPatientOwingCount(
    patientId: string,
    excludeChargeSheetIds: readonly string[],
  ): Promise<{ owingCount?: number } | undefined> {
    return KIVApiNetwork.post(`charge/patient/${patientId}/owing-count`, { body: { excludeChargeSheetIds } });
  }

  /**
   * Repays all or part of one sheet's debt. Sends the sheet as it was listed, so that the service notices if it was
   * repaid in the meantime.
   */
  static async putChargeOwePaid(body: PayChargeOweSheetReq): Promise<ChargeOweSinglePaidRsp> {
    const rsp = await KIVApiNetwork.put<ChargeOweSinglePaidRsp>(`charge/owe/${body.oweSheetItems?.[0]?.id}/paid`, {
      body: { chargeComment: "", ...body },
    });
    chargeStatusPublisher.next(new ChargeOweSinglePaid(rsp));
    return rsp;
  }

  /** Repays several sheets of a patient with a single payment. */
  static postChargeOweCombinePaid(body: PayChargeOweSheetReq): Promise<ChargeOweCombinePaidRsp> {
    return KIVApiNetwork.post("charge/owe/combine-paid", { body: { chargeComment: "", ...body } });
  }

  /** The state of a repayment that is still waiting for the payer. */
  static queryCombineOrderPayStatus(combineOrderPayTransactionId: string): Promise<ChargePayStatusRsp | undefined> {
    return KIVApiNetwork.get(`charge/combine-order/pay-status/${combineOrderPayTransactionId}`);
  }
}
