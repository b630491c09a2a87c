/*
 * Asks in a bottom sheet how much of a goods to take out and from which batch, and hands the
 * answer to the caller of `show` by popping the sheet. Opening it loads the batches in stock, and
 * they gate the rest: until they are in the state, neither the batch row nor the save button
 * reacts. The quantity is kept as one number with one unit, and is converted to packages and
 * pieces for the stock check and for the result. Nothing is written to an order here; `putLine`
 * accepts the result.
 */
import { View } from "@host";
import { createRef, type ReactNode } from "react";
import { errorSummary } from "@/base-business/error-text";
import { BaseComponent } from "@/base-ui/base-component";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { ListSettingItem, ListSettingItemStyle } from "@/base-ui/settings/list-setting-item";
import { ListSettingNumberItem } from "@/base-ui/settings/list-setting-number-item";
import { showBottomSheet } from "@/base-ui/sheet/bottom-sheet";
import { showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import type { CustomInput } from "@/base-ui/text-input/custom-input";
import { ToolBar, ToolBarButtonStyle1, ToolBarButtonStyle2 } from "@/base-ui/tool-bar/tool-bar";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { HintBar } from "@/base-ui/views/hint-bar";
import { SafeAreaBottomView } from "@/base-ui/views/safe-area-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { TimeUtils } from "@/common-base-module/time-utils";
import type { GoodsBatchInfo } from "@/data/goods/goods-batch-info";
import type { GoodsInfo } from "@/data/goods/goods-info";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import type { PackagesAndPieces } from "@/data/goods/quantities";
import config from "@/language/config";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { InventoryAgent } from "../../data/inventory-agent";
import { stockCountFormat } from "../../data/stock-count-format";
import { isSameBatch } from "../data/same-batch";
import { OrderLineView } from "../sheet/order-sheet-views";
import {
  availablePieces,
  batchFacts,
  type Counts,
  countsOf,
  noBatch,
  piecesOf,
  piecesText,
  type UnitCount,
  unitCountOf,
} from "./take-out-rules";

export interface TakeOutProps {
  title: string;
  goods: GoodsInfo;
  /** undefined if the goods isn't on the order yet */
  line?: (Counts & { batchId?: string | undefined }) | undefined;
  /** the clinic whose stock is used */
  clinicId: string | undefined;
  pharmacyNo: number | undefined;
  /** the store room that receives the goods; its stock is shown too */
  receivingRoom?: PharmacyListItem | undefined;
  canModifyBatch: boolean;
  /**
   * Set for write-offs, which are often for expired goods. If no batch is chosen, the user is told that expired ones
   * aren't taken.
   */
  isWriteOff?: boolean;
  canDelete: boolean;
  canViewPrice: boolean;
}

/**
 * At most one of the two counts is above 0, because the quantity is entered in a single unit: 14
 * pieces stay 14 pieces and aren't split into packages.
 */
export interface TakenOut extends PackagesAndPieces {
  /** undefined: from the batches that expire first */
  batch: GoodsBatchInfo | undefined;
}

interface State extends UnitCount {
  batchId: string | undefined;
  /** undefined until they are loaded */
  batchs?: GoodsBatchInfo[];
  /**
   * Stays undefined without a receiving room or if loading fails; `OrderLineView` then leaves the
   * fact out.
   */
  receiveStock?: string;
  loadError?: unknown;
  showErrorHint?: boolean;
}

/** Lets the user enter the quantity of a goods to take out, and choose a batch. */
export class TakeOutDialog extends BaseComponent<TakeOutProps, State> {
  /**
   * A line of 1 package and 4 pieces, with 10 pieces to a package, opens as 14 pieces. Without a
   * line, the count is empty and the unit is the first usable one.
   */
  override state: State = {
    ...unitCountOf(this.props.goods, this.props.line ?? {}),
    batchId: this.props.line?.batchId,
  };
  private readonly countInput = createRef<CustomInput>();

  /** Returns undefined if it is closed. */
  static show(props: TakeOutProps): Promise<TakenOut | "delete" | undefined> {
    return showBottomSheet(<TakeOutDialog {...props} />);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // The two loads don't wait for each other. The stock of the receiving room is only
    // information, so its failure is ignored, while a failure here shows a bar to retry.
    void this.loadBatches();
    void this.loadReceiveStock().catchIgnore();
  }

  private async loadReceiveStock(): Promise<void> {
    const { goods, clinicId, receivingRoom } = this.props;
    if (!receivingRoom) return;
    const batchs = (await InventoryAgent.getGoodsInfoBatches(goods.id!, false, clinicId, receivingRoom.no)) ?? [];
    this.setState({ receiveStock: `${receivingRoom.name}现有${this.stockOf(batchs, undefined)}` });
  }

  private async loadBatches(): Promise<void> {
    const { goods, clinicId, pharmacyNo, isWriteOff } = this.props;
    try {
      const batchs = (await InventoryAgent.getGoodsInfoBatches(goods.id!, false, clinicId, pharmacyNo)) ?? [];
      // If a write-off finds nothing available without a batch, the first batch that has pieces
      // when chosen by its id is preselected. Otherwise the user would start with a limit of 0.
      const isAllExpired = isWriteOff && !availablePieces(goods, batchs);
      const expired = isAllExpired && batchs.find(({ batchId }) => availablePieces(goods, batchs, batchId) > 0);
      // The default only applies while no batch is set, so neither the batch of an opened line nor
      // one chosen before is overwritten. Clearing the error removes the retry bar.
      this.setState(({ batchId = expired ? expired.batchId : undefined }) => ({
        batchs,
        batchId,
        loadError: undefined,
      }));
      this.countInput.current?._textInput?.focus();
    } catch (loadError) {
      this.setState({ loadError });
    }
  }

  /**
   * A missing quantity is only reported after an attempt to save, but too large a one at once:
   * with 30 pieces available, 4 packages of 10 are refused. Before the batches are loaded, the
   * stock isn't checked. A chosen batch that is no longer in stock has 0 pieces available, so that
   * any quantity is too large.
   */
  private get fault(): string | undefined {
    const { goods } = this.props;
    const { batchs, batchId, showErrorHint } = this.state;
    const pieces = piecesOf(goods, countsOf(goods, this.state));
    if (pieces <= 0) return showErrorHint ? "请输入数量" : undefined;
    return batchs && pieces > availablePieces(goods, batchs, batchId) ? "库存不足" : undefined;
  }

  private stockOf(batchs: GoodsBatchInfo[], batchId: string | undefined): string {
    return piecesText(this.props.goods, availablePieces(this.props.goods, batchs, batchId));
  }

  private async _changeBatchNo(inAllRooms: GoodsBatchInfo[]): Promise<void> {
    // a batch can be in several store rooms
    const batchs = inAllRooms.filter(
      ({ batchId }, index) => inAllRooms.findIndex((other) => isSameBatch(other.batchId, batchId)) === index,
    );
    // Counts in the unfiltered list, so that a batch with 20 pieces in one room and 10 in another
    // is offered with 30.
    const describe = ({ batchId, packageCostPrice }: GoodsBatchInfo) =>
      `可出库${this.stockOf(inAllRooms, batchId)}${this.props.canViewPrice ? `，进价${config.t("¥")}${KIVUtils.formatPrice(packageCostPrice ?? 0)}` : ""}`;
    // Option 0 stands for no batch, which moves each batch up by one. A batch that isn't found has
    // index -1 and so selects option 0.
    const chosen = await showOptionsBottomSheet({
      title: "选择批次",
      options: [noBatch, ...batchs.map((batch) => batchFacts(batch).join("，") || "无批号")],
      optionDescs: [
        `可出库${this.stockOf(inAllRooms, undefined)}，效期近的先出，不含过期批次`,
        ...batchs.map(describe),
      ],
      initialSelectIndexes: [batchs.findIndex(({ batchId }) => isSameBatch(batchId, this.state.batchId)) + 1],
    });
    // Option 0 leads to index -1, where there is no batch, and so clears the choice. Without a
    // result, the choice stays as it was.
    if (chosen) this.setState({ batchId: batchs[chosen[0]! - 1]?.batchId });
  }

  private confirm(batchs: GoodsBatchInfo[]): void {
    // Written as "not above 0", so that NaN is refused as well as an empty quantity.
    if (!((this.state.count ?? 0) > 0) || this.fault) {
      this.setState({ showErrorHint: true });
      return;
    }
    // The whole batch is returned, because `putLine` takes its number, expiry date and cost from
    // it. A batch that has gone can't end up here as "no batch", since `fault` has already refused
    // it.
    const batch = batchs.find(({ batchId }) => isSameBatch(batchId, this.state.batchId));
    KIVNavigator.pop({ ...countsOf(this.props.goods, this.state), batch } satisfies TakenOut);
  }

  private renderRows(): ReactNode {
    const { goods, canModifyBatch, isWriteOff } = this.props;
    // Changing the unit leaves the number alone, so 2 packages become 2 pieces, and `fault` is
    // worked out again on the next render.
    const { batchs, batchId, unit, count } = this.state;
    const batch = batchs?.find((batch) => isSameBatch(batch.batchId, batchId));
    const hasExpired = batchs?.some(({ expiryDate }) => TimeUtils.isExpired(expiryDate));
    // Undefined while the batches are loading, so that a batch isn't reported as gone too early.
    const namedBatch = batch ? batch.batchNo || "无批号" : batchs && "该批次已无库存";
    return (
      <KivScrollView>
        <View style={KIVStyles.listHorizontalPadding}>
          <OrderLineView
            goods={goods}
            count={batchs ? `可出库${this.stockOf(batchs, batchId)}` : ""}
            facts={[this.state.receiveStock]}
            problem={isWriteOff && !batchId && hasExpired ? "不含已过期批次，报损过期药品请选择批次" : undefined}
            isLast={false}
          />
        </View>
        <ListSettingItem
          title="批次"
          bottomLine
          content={batchId ? namedBatch : noBatch}
          itemStyle={canModifyBatch ? ListSettingItemStyle.expandIcon : undefined}
          onClick={canModifyBatch && batchs ? () => void this._changeBatchNo(batchs) : undefined}
        />
        <ListSettingNumberItem
          title="数量"
          inputRef={this.countInput}
          value={count}
          unit={unit}
          placeholder={unit}
          unitList={goods.canUseUnits}
          error={this.fault}
          formatter={stockCountFormat(goods, unit)}
          onChangeUnit={(unit) => this.setState({ unit })}
          onChanged={(count) => this.setState({ count })}
        />
      </KivScrollView>
    );
  }

  override render(): ReactNode {
    const { batchs, loadError } = this.state;
    return (
      <View style={{ ...KIVStyles.panelTopStyle, flexShrink: 1, overflow: "hidden" }}>
        {BottomSheetHelper.createTitleBar(this.props.title)}
        {!!loadError && (
          <HintBar isError text={`${errorSummary(loadError)}，点击重试`} onClick={() => void this.loadBatches()} />
        )}
        {this.renderRows()}
        <View style={{ height: Sizes.dp8 }} />
        <ToolBar hideWhenKeyboardShow={false}>
          {this.props.canDelete && (
            <ToolBarButtonStyle2 danger text="删除" onClick={() => KIVNavigator.pop("delete")} />
          )}
          <ToolBarButtonStyle1 text="保存" onClick={batchs && (() => this.confirm(batchs))} />
        </ToolBar>
        <SafeAreaBottomView />
      </View>
    );
  }
}
