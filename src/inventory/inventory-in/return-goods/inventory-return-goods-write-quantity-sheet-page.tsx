/*
 * Draws the form for the quantities to return: the order's supplier and number, a remark, and a
 * number field for each chosen line. The order and the lines come from the props, the remark and
 * the review flag from the bloc's state. An edit goes to the bloc, which writes it into the same
 * line objects and emits a state, and the rows then show the new count.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseBlocPage } from "@/base-ui/pages/base-page";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { ListSettingNumberItem } from "@/base-ui/settings/list-setting-number-item";
import { ToolBar, ToolBarButtonStyle1 } from "@/base-ui/tool-bar/tool-bar";
import { HintBar } from "@/base-ui/views/hint-bar";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { stockCountFormat } from "@/inventory/data/stock-count-format";
import { OrderHeadRow, OrderRemarkRow } from "@/inventory/orders/sheet/order-sheet-page";
import { OrderLineView } from "@/inventory/orders/sheet/order-sheet-views";
import { userCenter } from "@/user-center/user-center";
import type { InventoryInSheetPageDetailsItem } from "../data/stock-in-orders";
import { batchFacts } from "../stock-in-line-view";
import {
  exceedsWhatIsLeft,
  InventoryReturnGoodsWriteQuantitySheetPagBloc,
  type ReturnOptions,
} from "./inventory-return-goods-write-quantity-sheet-page-bloc";

export class InventoryReturnGoodsWriteQuantitySheetPage extends BaseBlocPage<
  InventoryReturnGoodsWriteQuantitySheetPagBloc,
  ReturnOptions
> {
  /**
   * The bloc gets the props themselves, so both work on the same line objects. With copies, the
   * fields wouldn't show what the bloc has changed.
   */
  override bloc = new InventoryReturnGoodsWriteQuantitySheetPagBloc(this.props);

  /** Returns true if the return was created. */
  static show(options: ReturnOptions): Promise<boolean | undefined> {
    return KIVNavigator.navigateToPage(<InventoryReturnGoodsWriteQuantitySheetPage {...options} />);
  }

  override getAppBarTitle(): string {
    return "填写退货数量";
  }
  override onBackClick(): void {
    // The bloc asks before it closes the page, even if no quantity was changed, and ignores the
    // tap while the order is being sent.
    void this.bloc.requestBackPage();
  }

  override renderContent(): ReactNode {
    const { inInfo, selectList } = this.props;
    const { comment, stockOutChainReview } = this.bloc.currentState;
    // Review matters to a chain's branches, so other clinics see the usual texts even if the flag
    // is set. It changes the hint and the button's text; the button sends the same request either
    // way. Until the settings have arrived, the flag is false.
    const isReviewed = stockOutChainReview && userCenter.clinic?.isChainSubClinic;
    return (
      <>
        <HintBar text={isReviewed ? "总部审核通过后才会扣减库存" : ""} />
        <KivScrollView style={{ flex: 1 }}>
          <SheetCard>
            <OrderHeadRow title="供应商" content={inInfo.supplier} />
            <OrderHeadRow title="入库单号" content={inInfo.orderNo} />
            <OrderRemarkRow isFree remark={comment} onChanged={(text) => void this.bloc.requestUpdateComment(text)} />
          </SheetCard>
          <SheetCard title="出库药品">
            {selectList.map((line) => this.renderLine(line, line === selectList.at(-1)))}
          </SheetCard>
        </KivScrollView>
        <ToolBar>
          <ToolBarButtonStyle1
            text={isReviewed ? "提交审核" : "完成退货"}
            onClick={() => void this.bloc.requestFinishInventoryOut()}
          />
        </ToolBar>
      </>
    );
  }

  /**
   * The value, its unit and its format all go by returnUnit: with 盒, an entered 3 means 3盒 and
   * reaches the bloc as 3. A quantity above the rest is still accepted here and marked as an
   * error; the bloc refuses it when the user finishes.
   */
  private renderLine(line: InventoryInSheetPageDetailsItem, isLast: boolean): ReactNode {
    const { id, goods, batchNo, expiryDate, returnUnit } = line;
    return (
      <View key={id}>
        <OrderLineView
          goods={goods}
          count={`可退${line.returnLeftStockDisplay}`}
          facts={batchFacts(batchNo, expiryDate)}
          isLast
        />
        <ListSettingNumberItem
          title="退货数量"
          bottomLine={!isLast}
          style={{ paddingHorizontal: 0 }}
          value={line.returnCount}
          unit={returnUnit}
          error={exceedsWhatIsLeft(line) ? "超过可退数量" : undefined}
          formatter={stockCountFormat(goods, returnUnit)}
          onChanged={(count) => void this.bloc.requestUpdatePackageCount(line, count)}
        />
      </View>
    );
  }
}
