/*
 * Shows one transfer line as a scrolling list of batch cards and hands back the edited line when
 * the page closes. The bloc, made from the page's props, holds the rows. Rendering reads its
 * current state, and the inputs send their changes back to it by row index, so the view keeps no
 * copy of the values. The finish button leaves the closing to the bloc, while the app bar link
 * pops a line without batches directly. A ScrollToBatch state from the bloc makes the page scroll
 * to the card with that index.
 */
import { View } from "@host";
import { createRef, type ReactNode } from "react";
import { AppBarLink } from "@/base-ui/buttons/app-bar-button";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseBlocNetworkPage } from "@/base-ui/pages/base-page";
import { CardTool, CardTools, SheetCard } from "@/base-ui/panel/sheet-card";
import { ListSettingItem } from "@/base-ui/settings/list-setting-item";
import { ListSettingNumberItem } from "@/base-ui/settings/list-setting-number-item";
import type { CustomInput } from "@/base-ui/text-input/custom-input";
import { PrecisionLimitFormatter } from "@/base-ui/text-input/formatters";
import { ToolBar, ToolBarButtonStyle1 } from "@/base-ui/tool-bar/tool-bar";
import { KivEmptyItemView } from "@/base-ui/views/empty-view";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { BlocHelper } from "@/bloc/bloc-helper";
import { NumberUtils } from "@/common-base-module/number-utils";
import { moneyText } from "@/inventory/orders/list/order-row-view";
import { OrderHeadRow } from "@/inventory/orders/sheet/order-sheet-page";
import { OrderLineView } from "@/inventory/orders/sheet/order-sheet-views";
import { batchFacts } from "@/inventory/orders/take-out/take-out-rules";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { CountRow } from "../../orders/take-out/count-row";
import type { InventoryTransBatch, InventoryTransMedicineDetail } from "../data/transfer-orders";
import { withBatches } from "./batch-rules";
import {
  InventoryTransMedicineModifyPageBloc,
  type LineEditorProps,
  ScrollToBatch,
} from "./inventory-trans-medicine-modify-page-bloc";

/**
 * Shared by the count row and both forms of the cost row, so that their edges line up within a
 * batch card.
 */
const inCard = { paddingHorizontal: 0 };

/**
 * Focuses an empty input when it appears. Must be passed as `ref` without a wrapper, because a new function would be
 * called on every render.
 */
function focusIfEmpty(input: CustomInput | null): void {
  // React passes null when the input goes away. The value is tested for being falsy, so undefined,
  // an empty string and the number 0 all count as empty.
  if (input && !input.props.value) input._textInput?.focus();
}

/** The issuing side chooses the batches, quantities and prices that it sends. */
export class InventoryTransMedicineModifyPage extends BaseBlocNetworkPage<
  InventoryTransMedicineModifyPageBloc,
  LineEditorProps
> {
  /**
   * Field initialisers run after the base constructor, so the props are already set here.
   */
  override bloc = new InventoryTransMedicineModifyPageBloc(this.props);
  private readonly scrollView = createRef<KivScrollView>();

  /** Returns the edited line, which has no batches if nothing is sent, or undefined if the user leaves. */
  static show(props: LineEditorProps): Promise<InventoryTransMedicineDetail | undefined> {
    // The promise settles with what is given to KIVNavigator.pop, so whatever closes this page
    // must pop the edited line or nothing.
    return KIVNavigator.navigateToPage(<InventoryTransMedicineModifyPage {...props} />);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    BlocHelper.connectLoadingStatus(this.bloc, this);
    // The name built here must match the scrollName that renderBatch gives to its card. The ref is
    // null until the scroll view is mounted, hence the optional call. The disposable bag ties the
    // subscription to the page.
    this.bloc.state
      .subscribe((state) => {
        if (state instanceof ScrollToBatch) this.scrollView.current?.scrollChildToVisible(`batch${state.errorIndex}`);
      })
      .addToDisposableBag(this);
  }

  override getAppBarTitle(): string {
    return "药品调拨";
  }
  /** Goods that were deleted can be taken off too, although their batches don't load. */
  override getRightAppBarIcons(): ReactNode[] {
    // Takes the line from the props and not from the bloc's state, so the link works whatever has
    // loaded. It also bypasses requestFinishTap, because a line without batches has no counts to
    // check.
    const { detail, isCreate, canDelete } = this.props;
    if (!canDelete) return [];
    const text = isCreate ? "删除" : "不调出";
    return [<AppBarLink key="delete" text={text} onClick={() => KIVNavigator.pop(withBatches(detail, []))} />];
  }
  override reloadData(): void {
    void this.bloc.requestReload();
  }

  /**
   * The cost is per package, as the unit shows. Without stockTransDiffPrice it is plain text,
   * otherwise an input.
   */
  private renderCost({ outPackageCostPrice: price }: InventoryTransBatch, index: number): ReactNode {
    const { goods } = this.bloc.currentState;
    const unit = `/${goods.unitPreferPackage}`;
    if (!this.props.stockTransDiffPrice)
      return (
        <ListSettingItem
          title="调拨成本"
          style={inCard}
          content={`${NumberUtils.formatPriceToFixedWithoutZero(price)}${unit}`}
          contentStyle={{ alignItems: "flex-end" }}
          contentTextStyle={TextStyles.t16NT2}
        />
      );
    // Sends the price alone, so the counts of the row are not touched. Chinese medicine is limited
    // to 5 decimals and other goods to 2.
    return (
      <ListSettingNumberItem
        title="调拨成本"
        style={inCard}
        value={price}
        unit={unit}
        placeholder="按进价"
        inputRef={focusIfEmpty}
        formatter={PrecisionLimitFormatter(goods.isChineseMedicine ? 5 : 2)}
        onChanged={(outPackageCostPrice) => void this.bloc.requestModifyRow(index, { outPackageCostPrice })}
      />
    );
  }

  /**
   * Builds the card of one batch. The index is how the bloc addresses the row in every callback,
   * so it must be the position in the state's rows. The head row can be tapped to choose another
   * batch only while the state allows adding one.
   */
  private renderBatch(row: InventoryTransBatch, index: number): ReactNode {
    const { bloc } = this;
    const state = bloc.currentState;
    // A row without a stockId stands for no batch in stock, so it gets a count but no cost, even
    // if the user may see prices.
    const showsCost = this.props.canViewPrice && !!row.stockId;
    // The key follows the batch and the scroll name follows the position. If the first of two
    // batches is deleted, the second becomes batch0 but keeps its key, so React keeps its inputs
    // instead of reusing those of the deleted card.
    return (
      <View key={row.stockId ?? index} scrollName={`batch${index}`}>
        <SheetCard
          title={`批次${index + 1}`}
          caption={state.stockText(row.stockId)}
          tools={
            <CardTools>
              <CardTool icon="trash" label="删除批次" onClick={() => void bloc.requestDeleteBatch(index)} />
            </CardTools>
          }
        >
          <OrderHeadRow
            content={row.stockId ? batchFacts(row).join("，") || "无批号" : "没有可调出的批次"}
            onClick={state.canAddBatch ? () => void bloc.requestModifyBatch(index) : undefined}
          />
          <CountRow
            title="调拨数量"
            style={inCard}
            bottomLine={showsCost}
            goods={state.goods}
            counts={row}
            error={state.faultOf(row)}
            inputRef={focusIfEmpty}
            onChanged={(counts) => void bloc.requestModifyRow(index, counts)}
          />
          {showsCost && this.renderCost(row, index)}
        </SheetCard>
      </View>
    );
  }

  override renderContent(): ReactNode {
    const { detail, rows, canAddBatch } = this.bloc.currentState;
    // The requested count is shown only for a line that already exists, since a new one has no
    // request to compare with.
    const asked = detail.displayApplicationCountDisplay;
    // The tool bar stands outside the scroll view, so the finish button stays in reach however
    // many batches there are. Without rows, a hint says that the goods are not transferred, and
    // finishing is still offered.
    return (
      <View style={{ flex: 1 }}>
        <KivScrollView ref={this.scrollView} style={{ flex: 1 }} contentContainerStyle={{ paddingBottom: Sizes.dp8 }}>
          <SheetCard>
            <OrderLineView
              goods={detail.goods}
              count={detail.displayCountDisplay}
              amount={this.props.canViewPrice ? moneyText(detail.outTotalCostPrice ?? 0) : undefined}
              facts={[!this.props.isCreate && asked && `申请${asked}`]}
              isLast
            />
          </SheetCard>
          {rows.map((row, index) => this.renderBatch(row, index))}
          {rows.length === 0 && <KivEmptyItemView tips="不调拨该药品" style={{ paddingVertical: Sizes.dp32 }} />}
          {canAddBatch && (
            <KivView
              style={{ ...KIVStyles.centerChild, height: Sizes.dp48 }}
              onClick={() => void this.bloc.requestAddBatch()}
            >
              <KivText style={TextStyles.t16NM}>新增批次</KivText>
            </KivView>
          )}
        </KivScrollView>
        <ToolBar>
          <ToolBarButtonStyle1 text="完成" onClick={() => void this.bloc.requestFinishTap()} />
        </ToolBar>
      </View>
    );
  }
}
