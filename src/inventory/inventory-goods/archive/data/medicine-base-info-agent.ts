import { JsonProperty } from "@/common-base-module/json-mapper";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import type { CreateGoodsClientType } from "./inventory-goods-bean";

export interface CreateGoodsSearchOptions {
  client: CreateGoodsClientType;
  key_word?: string | undefined;
  /** what is known of the goods already narrows the search */
  cadn?: string | undefined;
  tradeName?: string | undefined;
}

export class CreateGoodsHitItem {
  /** holds the field that was searched */
  fields?: Record<string, string[] | undefined>;

  get displayText(): string {
    return Object.values(this.fields ?? {})[0]?.[0] ?? "";
  }
}

export class CreateGoodsListRsp {
  @JsonProperty({ type: Array, clazz: CreateGoodsHitItem })
  hits?: CreateGoodsHitItem[];
}

export class MedicineBaseInfoAgent {
  /** Names from the goods library. */
  static getCreateGoodsList(params: CreateGoodsSearchOptions): Promise<CreateGoodsListRsp | undefined> {
    return KIVApiNetwork.get("suggest/goods-library", {
      queryParameters: { ...params },
      clearUndefined: true,
      clazz: CreateGoodsListRsp,
    });
  }
}
