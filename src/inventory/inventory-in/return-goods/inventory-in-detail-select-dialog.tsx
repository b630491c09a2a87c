/*
 * Shows one order in a bottom panel and leads on to choosing the goods that go back. The BLoC
 * loads the order by its id, and the view draws it and hands the same loaded object to the next
 * page. The answer of that page decides what happens to the panel: after a created return it
 * closes with true, which tells the opener to close as well, and otherwise it stays open.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { BaseBlocNetworkView } from "@/base-ui/pages/network-view";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { SafeAreaBottomView } from "@/base-ui/views/safe-area-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { BlocHelper } from "@/bloc/bloc-helper";
import { TimeUtils } from "@/common-base-module/time-utils";
import { OrderHeadRow } from "@/inventory/orders/sheet/order-sheet-page";
import { Colors } from "@/theme/colors";
import { InventoryInAgent } from "../data/inventory-in-agent";
import type { InventoryInSheetPageDetails } from "../data/stock-in-orders";
import { OrderLinesCard } from "../detail/order-lines-card";
import { StockInOrderBloc, StockInOrderState } from "../stock-in-order-bloc";
import { InventoryReturnGoodsSelectMedicinePage } from "./inventory-return-goods-select-medicine-page";
import type { ReturnRoad } from "./return-road";

/**
 * Adds only the request for the order; the state and the course of loading come from the base
 * class.
 */
class InventoryInDetailSelectDialogBloc extends StockInOrderBloc<StockInOrderState> {
  protected readonly innerState = new StockInOrderState();

  constructor(private readonly orderId: string) {
    super();
  }

  protected loadOrder(): Promise<InventoryInSheetPageDetails> {
    return InventoryInAgent.getInventoryInSheetDetails({ id: this.orderId });
  }
}

interface Props {
  infoId: string;
  /**
   * Not used by the panel itself, only passed on to the page where the goods are chosen.
   */
  road: ReturnRoad | undefined;
}

/** Shows an order, so that the stock keeper sees whether it is the one whose goods go back. */
export class InventoryInDetailSelectDialog extends BaseBlocNetworkView<InventoryInDetailSelectDialogBloc, Props> {
  /**
   * The BLoC keeps the id it is created with, so another order needs a new dialog.
   */
  override bloc = new InventoryInDetailSelectDialogBloc(this.props.infoId);

  /** Returns true if a return was created. */
  static show(infoId: string, road?: ReturnRoad): Promise<boolean | undefined> {
    // The type argument is the value with which `goOn` closes the panel. Closing it in another way
    // gives no true, so openers test for a truthy result.
    return showBottomPanel<boolean>(
      <View style={{ flex: 1, backgroundColor: Colors.white }}>
        {BottomSheetHelper.createTitleBar("入库单")}
        <InventoryInDetailSelectDialog infoId={infoId} road={road} />
        <SafeAreaBottomView />
      </View>,
    );
  }

  /**
   * The connection is made after the base class has mounted, and lets this view follow the loading
   * status of the BLoC.
   */
  override componentDidMount(): void {
    super.componentDidMount();
    BlocHelper.connectLoadingStatus(this.bloc, this);
  }

  /**
   * Nothing waits for the request here, as the reloaded order arrives through the state.
   */
  override reloadData(): void {
    void this.bloc.requestReload();
  }

  /**
   * Going back from the choice of goods gives no true, so the panel stays and the user can look at
   * the order again or start anew. The second argument of `closePageOf` becomes the result of
   * `show`.
   */
  private async goOn(order: InventoryInSheetPageDetails): Promise<void> {
    if (await InventoryReturnGoodsSelectMedicinePage.show(order, this.props.road)) closePageOf(this, true);
  }

  override renderContent(): ReactNode {
    const { detail } = this.bloc.currentState;
    // Without a loaded order the bottom bar is missing too, so `goOn` can't run before there is an
    // order to pass.
    if (!detail) return null;
    return (
      <>
        <KivScrollView style={{ flex: 1, backgroundColor: Colors.window_bg }}>
          <SheetCard>
            <OrderHeadRow title="单号" content={detail.orderNo} />
            <OrderHeadRow title="供应商" content={detail.supplier} />
            <OrderHeadRow title="日期" content={TimeUtils.formatDate(detail.createdDate)} bottomLine={false} />
          </SheetCard>
          <OrderLinesCard order={detail} />
        </KivScrollView>
        {BottomSheetHelper.createBottomBar({ text: "选择退货药品", onClick: () => void this.goOn(detail) })}
      </>
    );
  }
}
