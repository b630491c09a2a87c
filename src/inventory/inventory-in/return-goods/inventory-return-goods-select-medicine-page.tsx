import { View } from "@host";
import type { ReactNode } from "react";
import { KivCheckbox } from "@/base-ui/buttons/kiv-checkbox";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseBlocNetworkPage } from "@/base-ui/pages/base-page";
import { ToolBar, ToolBarButtonStyle1 } from "@/base-ui/tool-bar/tool-bar";
import { KivView } from "@/base-ui/views/kiv-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { BlocHelper } from "@/bloc/bloc-helper";
import { OrderLineView } from "@/inventory/orders/order-sheet-views";
import { SheetCard } from "@/outpatient/invoice/page/sheet-card";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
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

  /** Answers true when a return was made. */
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
    void this.bloc.requestBackPage();
  }

  override renderContent(): ReactNode {
    const { detail, selectList, canReturnListMedicine } = this.bloc.currentState;
    if (!detail) return null;
    const { list = [] } = detail;
    const count = selectList.length;
    return (
      <>
        <KivScrollView style={{ flex: 1 }}>
          <SheetCard title={detail.supplier ?? ""} caption={detail.orderNo}>
            {list.map((line) => this.renderLine(line, line === list.at(-1)))}
          </SheetCard>
        </KivScrollView>
        <ToolBar>
          <View style={{ flex: 1, alignItems: "flex-start", paddingLeft: Sizes.dp8 }}>
            <KivCheckbox
              text="全选"
              enable={canReturnListMedicine.length > 0}
              check={count > 0 && count === canReturnListMedicine.length}
              onChange={(all) => void this.bloc.requestSelectAll(all)}
            />
          </View>
          <ToolBarButtonStyle1
            text={count > 0 ? `下一步（${count}）` : "下一步"}
            onClick={count > 0 ? () => void this.bloc.requestWriteQuantity() : undefined}
          />
        </ToolBar>
      </>
    );
  }

  private renderLine(line: InventoryInSheetPageDetailsItem, isLast: boolean): ReactNode {
    const { id, goods, batchNo, expiryDate, canReturn } = line;
    return (
      <KivView
        key={id}
        airTestKey="退货药品"
        onClick={canReturn ? () => void this.bloc.requestModifySelectMedicines(line) : undefined}
      >
        <View style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp12, pointerEvents: "none" }}>
          <KivCheckbox enable={canReturn} check={this.bloc.currentState.selectList.includes(line)} />
          <View style={{ flex: 1 }}>
            <OrderLineView
              goods={goods}
              count={canReturn ? `可退${line.returnLeftStockDisplay}` : "不可退"}
              amount={`入库${line.currentStockDisplay}`}
              facts={batchFacts(batchNo, expiryDate)}
              isLast={isLast}
            />
          </View>
        </View>
      </KivView>
    );
  }
}
