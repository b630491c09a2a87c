/*
 * Turns the page for adding medicines into a picker for a single goods: `pick` opens it, a tap on
 * a row pops it with that goods as the result, and the scan button and the bar are left out.
 */
import type { ReactNode } from "react";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { DirectChargeMedicineAddPage } from "../retail/direct-charge-medicine-add-page";
import type { DirectChargeMedicineInvokeParams } from "../retail/direct-charge-medicine-add-page-bloc";
import { GoodsPickRow } from "../retail/goods-pick-row";

/** Lets the cashier choose one goods to add to a bill. A tap chooses it and closes the page. */
export class ChargeAddMedicinePage extends DirectChargeMedicineAddPage {
  /**
   * The result may be undefined, so callers must allow for no choice.
   */
  static pick(
    options: Pick<DirectChargeMedicineInvokeParams, "goodsTypes" | "showCategorySearchNavi">,
  ): Promise<GoodsInfo | undefined> {
    return KIVNavigator.navigateToPage(<ChargeAddMedicinePage {...options} />);
  }

  private readonly pick = (goods: GoodsInfo): void => KIVNavigator.pop(goods);

  protected override renderGoods(goods: GoodsInfo): ReactNode {
    // Missing stock disables a row only while the bloc's state doesn't allow goods without stock.
    const isDisabled = !goods.hasStock && !this.bloc.currentState.allowZeroStockGoods;
    return <GoodsPickRow goods={goods} isDisabled={isDisabled} onClick={this.pick} />;
  }

  protected override renderScanButton(): ReactNode {
    return null;
  }

  protected override renderBar(): ReactNode {
    return null;
  }
}
