/*
 * Reads custom types, insurance codes and the distribution over clinics for the archive of a
 * goods. The calls keep no state and catch nothing, so a failed request reaches the caller. The
 * two list lookups turn a missing reply into an empty list, whereas the other two may give
 * undefined.
 */
import type { GoodsTypeId } from "@/data/goods/goods-types";
import { GoodsOptionsAgent } from "@/inventory/data/goods-options-agent";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import type { GetGoodsDistributionRsp, GoodsSecondaryClassificationCustomTypesItem } from "./archive-records";
import type {
  GetSheBaoCodeDetailParams,
  GetSheBaoCodeDetailRsp,
  SheBaoCodeScope,
  SheBaoCodeSearchGoodsListItem,
} from "./shebao-codes";

/** What is looked up for the archive of a goods. */
export class InventoryGoodsAgent extends GoodsOptionsAgent {
  static async getGoodsSecondaryClassificationCustomTypes(
    typeId: GoodsTypeId,
  ): Promise<GoodsSecondaryClassificationCustomTypesItem[]> {
    return (await KIVApiNetwork.get(`goods/sys/types/${typeId}/custom-types`)) ?? [];
  }

  /** `keyword`: part of a common name or of a code */
  static async searchSheBaoCodes(
    keyword: string | undefined,
    scope: SheBaoCodeScope,
  ): Promise<SheBaoCodeSearchGoodsListItem[]> {
    const queryParameters = { keyword, ...scope };
    return (await KIVApiNetwork.get("goods/shebao-codes", { queryParameters, clearUndefined: true })) ?? [];
  }

  static getSheBaoCodeDetail(params: GetSheBaoCodeDetailParams): Promise<GetSheBaoCodeDetailRsp | undefined> {
    return KIVApiNetwork.get("goods/shebao-codes/detail", { queryParameters: { ...params }, clearUndefined: true });
  }

  /**
   * Gives one page of clinics. `offset` is where the page starts, and the reply's `count` and
   * `limit` let the caller work out the next one.
   */
  static getGoodsDistribution(goodsId: string, offset = 0): Promise<GetGoodsDistributionRsp | undefined> {
    return KIVApiNetwork.get(`goods/${goodsId}/distribution`, { queryParameters: { offset } });
  }
}
