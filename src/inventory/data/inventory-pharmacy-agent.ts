import { JsonMapper } from "@/common-base-module/json-mapper";
import { KIVApiNetwork } from "@/net/kiv-api-network";

/** One of the chain's approval settings. */
export class ApprovalSettingItem {
  approvalDesc?: string;
  approvalName?: string;
  business?: string;
  canClose?: number;
  id?: string;
  mode?: number;
  /** 1: switched on */
  status?: number;
  type?: number;
  typeName?: string;

  /** Changed prices need an approval. */
  get isOpenAdjustmentPrice(): boolean {
    return this.business === "marketingPriceAdjustment" && this.status === 1;
  }
}

export class InventoryPharmacyAgent {
  static async getApprovalSettingList(): Promise<ApprovalSettingItem[]> {
    const settings = await KIVApiNetwork.get<object[] | undefined>("goods/approval-settings");
    return (settings ?? []).map((setting) => JsonMapper.deserialize(ApprovalSettingItem, setting));
  }
}
