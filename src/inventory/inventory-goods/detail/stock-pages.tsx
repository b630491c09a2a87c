import { Toast } from "@/base-ui/toast/toast";
import type { GoodsInfo } from "@/data/goods/goods-info";
import type { PharmacyListItem } from "@/data/goods/pharmacy";

/** The orders that begin at a goods' page. Each ends when its page is left. */
export const stockPages = {
  check: (_goodsInfo: GoodsInfo): Promise<unknown> => Toast.show("该功能尚未实现"),
  takeOut: (_goodsInfo: GoodsInfo, _pharmacy: PharmacyListItem | undefined): Promise<unknown> =>
    Toast.show("该功能尚未实现"),
};
