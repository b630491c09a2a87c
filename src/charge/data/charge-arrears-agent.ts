import { KIVApiNetwork } from "@/net/kiv-api-network";
import {
  type ChargeOweCombinePaidRsp,
  ChargeOweInfo,
  type ChargeOweSinglePaidRsp,
  type PayChargeOweSheetReq,
} from "./arrears-records";
import { ChargeOweSinglePaid, chargeStatusPublisher } from "./charge-events";
import type { ChargePayStatusRsp } from "./payment/payment-replies";

/** What patients owe the clinic. Call it as `ChargeAgent.x`. */
export class ChargeArrearsAgent {
  static getOweStayPaidList(patientId: string): Promise<ChargeOweInfo | undefined> {
    return KIVApiNetwork.get<ChargeOweInfo | undefined>(`charge/owe/patient/${patientId}`, { clazz: ChargeOweInfo });
  }

  /** On how many sheets beside these the patient owes something. */
  static queryPatientOwingCount(
    patientId: string,
    excludeChargeSheetIds: readonly string[],
  ): Promise<{ owingCount?: number } | undefined> {
    return KIVApiNetwork.post(`charge/patient/${patientId}/owing-count`, { body: { excludeChargeSheetIds } });
  }

  /** Repays one sheet, all of it or a part. The sheet goes along as it was listed, so that nothing is repaid twice. */
  static async putChargeOwePaid(body: PayChargeOweSheetReq): Promise<ChargeOweSinglePaidRsp> {
    const rsp = await KIVApiNetwork.put<ChargeOweSinglePaidRsp>(`charge/owe/${body.oweSheetItems?.[0]?.id}/paid`, {
      body: { chargeComment: "", ...body },
    });
    chargeStatusPublisher.next(new ChargeOweSinglePaid(rsp));
    return rsp;
  }

  /** Repays several sheets of a patient with one payment. */
  static postChargeOweCombinePaid(body: PayChargeOweSheetReq): Promise<ChargeOweCombinePaidRsp> {
    return KIVApiNetwork.post("charge/owe/combine-paid", { body: { chargeComment: "", ...body } });
  }

  /** Of a repayment that waits for its payer. */
  static queryCombineOrderPayStatus(combineOrderPayTransactionId: string): Promise<ChargePayStatusRsp | undefined> {
    return KIVApiNetwork.get(`charge/combine-order/pay-status/${combineOrderPayTransactionId}`);
  }
}
