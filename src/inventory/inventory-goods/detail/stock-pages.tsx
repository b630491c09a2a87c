import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { openedOnce } from "@/base-ui/navigator/opened-once";
import type { GoodsInfo } from "@/data/goods/goods-info";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import { InventoryOutType } from "@/inventory/inventory-out/data/stock-out-codes";

/** Opens the orders that can be created from a goods' page. The promises end when the user leaves the order. */
export const stockPages = openedOnce({
  check: async (goodsInfo: GoodsInfo, pharmacy: PharmacyListItem | undefined): Promise<unknown> => {
    const { InventoryCheckCreatePage } = await import("@/inventory/inventory-check/sheet/inventory-check-create-page");
    return InventoryCheckCreatePage.show({ goodsInfo, pharmacy });
  },
  async takeOut(goodsInfo: GoodsInfo, pharmacy: PharmacyListItem | undefined): Promise<unknown> {
    const { InventoryOutSheetPage } = await import("@/inventory/inventory-out/sheet/inventory-out-sheet-page");
    return KIVNavigator.navigateToPage(
      <InventoryOutSheetPage type={InventoryOutType.frmLoss} goodsInfo={goodsInfo} pharmacy={pharmacy} />,
    );
  },
});
