/*
 * Opens the page for a stock check or a loss order with the goods and store room passed along, and
 * loads that page's code at the moment it is asked for.
 */
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { openLate } from "@/base-ui/toast/load-to-open";
import type { GoodsInfo } from "@/data/goods/goods-info";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import { InventoryOutType } from "@/inventory/inventory-out/data/stock-out-codes";

/** Opens the orders that can be created from a goods' page. The promises end when the user leaves the order. */
export const stockPages = {
  // A member of an object rather than a free function, so a caller's `stockPages.check` can be
  // replaced by a spy.
  check: (goodsInfo: GoodsInfo, pharmacy: PharmacyListItem | undefined): Promise<unknown> =>
    openLate(
      () => import("@/inventory/inventory-check/sheet/inventory-check-create-page"),
      ({ InventoryCheckCreatePage }) => InventoryCheckCreatePage.show({ goodsInfo, pharmacy }),
    ),
  // From here an order is always one for losses; the type is fixed and the caller can't choose
  // another. The store room may be undefined, and is handed on as it is.
  takeOut(goodsInfo: GoodsInfo, pharmacy: PharmacyListItem | undefined): Promise<unknown> {
    return openLate(
      () => import("@/inventory/inventory-out/sheet/inventory-out-sheet-page"),
      ({ InventoryOutSheetPage }) =>
        KIVNavigator.navigateToPage(
          <InventoryOutSheetPage type={InventoryOutType.frmLoss} goodsInfo={goodsInfo} pharmacy={pharmacy} />,
        ),
    );
  },
};
