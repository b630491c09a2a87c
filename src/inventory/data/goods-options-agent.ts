import { KIVApiNetwork } from "@/net/kiv-api-network";
import type { GoodsTagTypesItemListItem, MedicineCategoryItem, PharmacologicSourceTypeEnum } from "./goods-options";

/** Loads the options for filling in a goods' record, such as categories. */
export class GoodsOptionsAgent {
  static async getMedicineCategories(type: PharmacologicSourceTypeEnum): Promise<MedicineCategoryItem[]> {
    return (await KIVApiNetwork.get("goods/medicine-categories", { queryParameters: { type } })) ?? [];
  }

  static async getGoodsTagTypes(): Promise<GoodsTagTypesItemListItem[]> {
    return (await KIVApiNetwork.get("goods/tag-types")) ?? [];
  }
}
