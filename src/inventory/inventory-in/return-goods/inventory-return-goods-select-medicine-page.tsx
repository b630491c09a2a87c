/*
 * Shows the lines of a stock-in order as rows to tick, with a bar that ticks all of them or goes
 * on to the quantities. Of the order passed to show, only the id is used: the bloc loads the order
 * anew, and the rows are drawn from its state. Taps become requests to the bloc, which changes the
 * state. The promise of show gives the caller the result with which the page was closed.
 */
import type { ReactNode } from "react";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseBlocNetworkPage } from "@/base-ui/pages/base-page";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { BlocHelper } from "@/bloc/bloc-helper";
import { OrderLineView } from "@/inventory/orders/sheet/order-sheet-views";
import { TickAllBar, TickRow } from "@/inventory/orders/sheet/tick-views";
import type { InventoryInSheetPageDetails, InventoryInSheetPageDetailsItem } from "../data/stock-in-orders";
import { batchFacts } from "../stock-in-line-view";
import { InventoryReturnGoodsSelectMedicinePageBloc } from "./inventory-return-goods-select-medicine-page-bloc";
import { type ReturnRoad, stockInReturnRoad } from "./return-road";

interface Props {
  inInfo: InventoryInSheetPageDetails;
  road: ReturnRoad;
}

export class InventoryReturnGoodsSelectMedicinePage extends BaseBlocNetworkPage<
  InventoryReturnGoodsSelectMedicinePageBloc,
  Props
> {
  override bloc = new InventoryReturnGoodsSelectMedicinePageBloc(this.props.inInfo.id ?? "", this.props.road);

  /** Returns true if a return was created. */
  static show(inInfo: InventoryInSheetPageDetails, road = stockInReturnRoad()): Promise<boolean | undefined> {
    return KIVNavigator.navigateToPage(<InventoryReturnGoodsSelectMedicinePage inInfo={inInfo} road={road} />);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    BlocHelper.connectLoadingStatus(this.bloc, this);
  }

  override getAppBarTitle(): string {
    return "选择出库药品/物资";
  }
  override reloadData(): void {
    void this.bloc.requestReload();
  }
  override onBackClick(): void {
    // The bloc decides about leaving, because it asks the user first if lines are ticked.
    void this.bloc.requestBackPage();
  }

  override renderContent(): ReactNode {
    const { detail, selectList, canReturnListMedicine } = this.bloc.currentState;
    // There is nothing to draw until the bloc has an order.
    if (!detail) return null;
    const { list = [] } = detail;
    return (
      <>
        <KivScrollView style={{ flex: 1 }}>
          <SheetCard title={detail.supplier ?? ""} caption={detail.orderNo}>
            {list.map((line) => this.renderLine(line, line === list.at(-1)))}
          </SheetCard>
        </KivScrollView>
        <TickAllBar
          action="下一步"
          ticked={selectList.length}
          tickable={canReturnListMedicine.length}
          onTickAll={(all) => void this.bloc.requestSelectAll(all)}
          onClick={() => void this.bloc.requestWriteQuantity()}
        />
      </>
    );
  }

  /**
   * A line that can't be returned stays visible, but it gets no onClick, so a tap can't tick it.
   * The tick is found by object identity, which works because selectList is filtered from the same
   * line objects that are drawn here.
   */
  private renderLine(line: InventoryInSheetPageDetailsItem, isLast: boolean): ReactNode {
    const { id, goods, batchNo, expiryDate, canReturn, useCount, useUnit, returnUnit } = line;
    // With 10 as useCount and 盒 as both units, the row says 入库10盒. If the goods go back in another
    // unit than the one they were received in, the line's own currentStockDisplay is shown
    // instead.
    const received = useUnit === returnUnit ? `${useCount}${useUnit}` : line.currentStockDisplay;
    return (
      <TickRow
        key={id}
        airTestKey="退货药品"
        onClick={canReturn ? () => void this.bloc.requestModifySelectMedicines(line) : undefined}
        isTicked={this.bloc.currentState.selectList.includes(line)}
        isLast={isLast}
      >
        <OrderLineView
          goods={goods}
          count={canReturn ? `可退${line.returnLeftStockDisplay}` : "不可退"}
          amount={`入库${received}`}
          facts={batchFacts(batchNo, expiryDate)}
          isLast
        />
      </TickRow>
    );
  }
}
