import { JsonMapper } from "@/common-base-module/json-mapper";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import type { BargainingBusinessKey } from "./charge-codes";
import { ChargePayAgent } from "./charge-pay-agent";
import { ChargeBargainingRule } from "./charge-settings";

/** What stands around a sheet's lines. Call it as `ChargeAgent.x`. */
export class ChargeDeliveryAgent extends ChargePayAgent {
  /** Who may bargain, where the clinic names them. */
  static async queryChargeBargainingRules(params: {
    businessKeys: BargainingBusinessKey[];
  }): Promise<ChargeBargainingRule[]> {
    const answer = await KIVApiNetwork.post<{ rows?: object[] } | undefined>(
      "charge/product-type-match/business-keys",
      { body: params },
    );
    return (answer?.rows ?? []).map((row) => JsonMapper.deserialize(ChargeBargainingRule, row));
  }
}
