import { environment } from "@/base-business/environment";
import { JsonProperty } from "@/common-base-module/json-mapper";
import { KIVApiNetwork } from "@/net/kiv-api-network";

/** The mall's codes for the kinds of warning. */
export enum InventoryWarnTabType {
  inventoryWarning = 1,
  expirationWarning = 3,
  grossProfitAnomaly = 4,
}

/** An article in the mall. */
export interface MallItem {
  id?: string;
  name?: string;
  price?: number;
  unit?: string;
  /** the mall's text for the discount */
  discountText?: string;
}

/** A goods of the clinic with a warning, and what the mall offers for it, the best first. */
export class MallInventoryWarnGoods {
  goodsId?: string;
  name?: string;
  manufacturer?: string;
  skuList?: MallItem[];

  get id(): string | undefined {
    return this.goodsId;
  }
}

export class MallInventoryWarnRsp {
  @JsonProperty({ type: Array, clazz: MallInventoryWarnGoods })
  rows?: MallInventoryWarnGoods[];
  total?: number;
}

export interface InventoryWarnGoodsReq {
  /** ids of types of goods, separated by commas; empty means all */
  typeId?: string;
  offset?: number;
  limit?: number;
}

export class InventoryWarnAgent {
  static queryRecommendMallGoodsWarnByWarnType(
    warnType: InventoryWarnTabType,
    request: InventoryWarnGoodsReq,
  ): Promise<MallInventoryWarnRsp | undefined> {
    const url = `https://${environment.mallHostname}/api/mall/goods/sku/recommend/goods-warn/${warnType}`;
    const queryParameters = { ...request };
    const options = { queryParameters, clearUndefined: true, clazz: MallInventoryWarnRsp };
    return KIVApiNetwork.get(url, options);
  }
}
