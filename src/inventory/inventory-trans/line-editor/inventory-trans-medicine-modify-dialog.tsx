/*
 * Asks for one quantity of a goods in a bottom sheet and answers with a copy of the line. The
 * counts live in the component's state, which starts from the line and follows the input row.
 * Saving and deleting both end in `closeWith`, whose popped value is what `show` resolves with.
 */
import { View } from "@host";
import { createRef, type ReactNode } from "react";
import { timer } from "rxjs";
import { BaseComponent } from "@/base-ui/base-component";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { showBottomSheet } from "@/base-ui/sheet/bottom-sheet";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import type { CustomInput } from "@/base-ui/text-input/custom-input";
import { ToolBar, ToolBarButtonStyle1, ToolBarButtonStyle2 } from "@/base-ui/tool-bar/tool-bar";
import { SafeAreaBottomView } from "@/base-ui/views/safe-area-view";
import { OrderLineView } from "@/inventory/orders/sheet/order-sheet-views";
import type { Counts } from "@/inventory/orders/take-out/take-out-rules";
import { KIVStyles } from "@/theme/kiv-styles";
import { CountRow } from "../../orders/take-out/count-row";
import type { InventoryTransBatch, InventoryTransMedicineDetail } from "../data/transfer-orders";
import { hasQuantity, withBatches } from "./batch-rules";

interface Props {
  detail: InventoryTransMedicineDetail;
  canDelete: boolean;
}

interface State extends Counts {
  showErrorHint?: boolean;
}

const focusDelayMs = 100;

/** Edits the requested quantity. The issuing side chooses the batches. */
export class InventoryTransMedicineModifyDialog extends BaseComponent<Props, State> {
  /**
   * A count of 0 becomes undefined: a line with 0 packages and 5 pieces starts as undefined and 5.
   */
  override state: State = {
    packageCount: this.props.detail.packageCount || undefined,
    pieceCount: this.props.detail.pieceCount || undefined,
  };
  private readonly input = createRef<CustomInput>();

  /** Returns the edited line, which has no batches if it is to be removed, or undefined if the dialog is closed. */
  static show(props: Props): Promise<InventoryTransMedicineDetail | undefined> {
    return showBottomSheet(<InventoryTransMedicineModifyDialog {...props} />);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // The optional chaining is needed because `CountRow`, which holds the input, is only rendered
    // when the line has goods.
    timer(focusDelayMs)
      .subscribe(() => this.input.current?._textInput?.focus())
      .addToDisposableBag(this);
  }

  /**
   * Only `batchs` is replaced in the copy. Its `packageCount`, `pieceCount` and total cost are
   * still the old ones until `calculationMedicineDetail` is run on it.
   */
  private closeWith(batchs: InventoryTransBatch[]): void {
    KIVNavigator.pop(withBatches(this.props.detail, batchs));
  }

  private submit(): void {
    const { packageCount, pieceCount } = this.state;
    if (hasQuantity(this.state)) {
      // The whole quantity goes into one batch entry, which keeps the other values of the first,
      // such as its id. A line of 5 packages made up of entries with 2 and 3 is saved as a single
      // entry with 5.
      this.closeWith([{ ...this.props.detail.batchs?.[0], packageCount, pieceCount }]);
      return;
    }
    // The flag is never reset, but the message also depends on `hasQuantity`: it goes as soon as a
    // count is entered and returns when the counts are cleared.
    this.setState({ showErrorHint: true });
    this.input.current?._textInput?.focus();
  }

  override render(): ReactNode {
    const { detail, canDelete } = this.props;
    // Undefined while the issuing side's stock isn't known; the stock text is then left out.
    const stock = detail.__fromOrganGoodsInfo?.displayStockInfo();
    return (
      <View style={{ ...KIVStyles.panelTopStyle, overflow: "hidden" }}>
        {BottomSheetHelper.createTitleBar("药品调拨")}
        <View style={KIVStyles.listHorizontalPadding}>
          <OrderLineView goods={detail.goods} count="" facts={[stock && `调出方库存：${stock}`]} isLast={false} />
        </View>
        {detail.goods && (
          <CountRow
            title="调拨数量"
            goods={detail.goods}
            counts={this.state}
            error={this.state.showErrorHint && !hasQuantity(this.state) ? "请输入数量" : undefined}
            inputRef={this.input}
            onChanged={(counts) => this.setState(counts)}
          />
        )}
        <ToolBar hideWhenKeyboardShow={false}>
          {canDelete && <ToolBarButtonStyle2 danger text="删除" onClick={() => this.closeWith([])} />}
          <ToolBarButtonStyle1 text="保存" onClick={() => this.submit()} />
        </ToolBar>
        <SafeAreaBottomView />
      </View>
    );
  }
}
