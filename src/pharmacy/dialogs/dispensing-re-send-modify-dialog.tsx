/*
 * Lets the user spread the quantity of one line over the batches in stock. The state holds just
 * the chosen batches with their amounts; what is still missing, the hint and the check marks are
 * all derived from it. Tapping a row adds or removes a batch, typing changes its amount, and
 * saving works only when the amounts add up exactly. The result goes back to the caller through
 * the navigator, while the line passed in isn't modified.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { showBottomSheet } from "@/base-ui/sheet/bottom-sheet";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { Toast } from "@/base-ui/toast/toast";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { SafeAreaBottomView } from "@/base-ui/views/safe-area-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { NumberUtils } from "@/common-base-module/number-utils";
import { add, multiply, subtract } from "@/data/goods/quantities";
import { joinTexts } from "@/outpatient/data/medicine/usage-text";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { ChargeCheckMark } from "@/views/charge/charge-medicine-list-item";
import { CountInput } from "@/views/charge/count-input";
import type { DispenseAlertBatchItem, DispenseBatchItem } from "../data/dispense-batches";
import type { DispensingFormItem } from "../data/dispensing-form-item";

interface Props {
  /** the line whose batches are chosen; it stays as it is */
  formInfo: DispensingFormItem;
}

/**
 * An undefined count is written as 0.
 */
const amountOf = (count: number | undefined, unit = "") => NumberUtils.formatMaxFixed(count ?? 0) + unit;

/** Asks from which batches a line is handed out again, and how much from each. */
export class DispensingReSendModifyDialog extends BaseComponent<
  Props,
  { currentBatches: readonly DispenseBatchItem[] }
> {
  /**
   * Starts with the batches that the calculation has proposed, or with none.
   */
  override state = { currentBatches: this.props.formInfo.dispenseBatches ?? [] };
  /** the quantity for all doses */
  private readonly needed = multiply(this.props.formInfo.unitCount, this.props.formInfo.doseCount ?? 1);

  /**
   * Resolves with undefined when the sheet is closed without saving.
   */
  static show(props: Props): Promise<DispenseBatchItem[] | undefined> {
    return showBottomSheet<DispenseBatchItem[]>(<DispensingReSendModifyDialog {...props} />);
  }

  /**
   * Positive when too little is chosen, negative when too much. For 10 units in 3 doses, 30 are
   * needed; batches with 12 and 8 leave 10.
   */
  private get missing(): number {
    return subtract(this.needed, add(...this.state.currentBatches.map(({ unitCount }) => unitCount)));
  }

  /** Selects a batch for the quantity that is still missing, or removes the selection. */
  private readonly handleBatchItemChecked = (batch: DispenseAlertBatchItem): void => {
    const { currentBatches } = this.state;
    // A shorter list means that the batch was chosen before, so this tap removes it together with
    // its amount.
    const others = currentBatches.filter(({ batchId }) => batchId !== batch.batchId);
    if (others.length < currentBatches.length) {
      this.setState({ currentBatches: others });
      return;
    }
    const { batchId, batchNo, unit, unitCostPrice, stockUnitCount: maxUnitCount = 0 } = batch;
    // Takes what is missing, but no more than the stock: with 10 missing and 6 in stock it takes
    // 6. If too much is chosen already, `missing` is negative and the batch starts with 0.
    const unitCount = Math.max(0, Math.min(this.missing, maxUnitCount));
    const added: DispenseBatchItem = { batchId, batchNo, unit, unitCostPrice, maxUnitCount, unitCount };
    this.setState({ currentBatches: [...others, added] });
  };

  private handleBatchItemCountModify(batch: DispenseAlertBatchItem, unitCount: number): void {
    // Only this batch changes; the others aren't balanced against it, and the hint shows the
    // difference. The update works on the latest state, so edits in quick succession don't
    // overwrite each other.
    this.setState(({ currentBatches }) => ({
      currentBatches: currentBatches.map((one) => (one.batchId === batch.batchId ? { ...one, unitCount } : one)),
    }));
  }

  private readonly handleSubmit = (): void => {
    // Batches with an amount of 0 are dropped from the result, which doesn't alter the sum that
    // was just checked. A difference in either direction keeps the sheet open and shows the hint.
    if (this.missing === 0) KIVNavigator.pop(this.state.currentBatches.filter(({ unitCount }) => unitCount));
    else void Toast.show(this.hint, { warning: true });
  };

  private get hint(): string {
    const { missing } = this;
    const { unit } = this.props.formInfo;
    if (missing === 0) return "";
    // The sign picks the wording, and the amount is shown without it: 5 missing gives "还差5" and -3
    // gives "多了3", each followed by the unit.
    return missing > 0 ? `还差${amountOf(missing, unit)}` : `多了${amountOf(-missing, unit)}`;
  }

  override render(): ReactNode {
    // Rows come from `alternativeBatches`, not from the chosen ones, so a batch keeps its place
    // when it is selected or removed.
    const { displayName, unit, alternativeBatches = [] } = this.props.formInfo;
    return (
      <View
        style={{ flexShrink: 1, overflow: "hidden", backgroundColor: Colors.white, ...KIVStyles.dialogBaseTopRadius }}
      >
        {BottomSheetHelper.kivTitleBar({ title: "选择发药批次", showCloseButton: true })}
        <View style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp8, padding: Sizes.dp16 }}>
          <KivText style={[TextStyles.t16MT1, { flexShrink: 1 }]}>{displayName}</KivText>
          <KivText style={[TextStyles.t16NT2, { flex: 1 }]}>{`共${amountOf(this.needed, unit)}`}</KivText>
          <KivText style={TextStyles.t14NY1}>{this.hint}</KivText>
        </View>
        <KivScrollView style={{ flexShrink: 1 }} contentContainerStyle={{ paddingHorizontal: Sizes.dp16 }}>
          {alternativeBatches.map((batch) => this.renderBatch(batch))}
        </KivScrollView>
        {BottomSheetHelper.createBottomBar({ text: "保存", hideWhenKeyboardShow: true, onClick: this.handleSubmit })}
        <SafeAreaBottomView />
      </View>
    );
  }

  private renderBatch(batch: DispenseAlertBatchItem): ReactNode {
    const { batchId, batchNo = "", expireDate, stockUnitCount = 0, unit } = batch;
    // Matched by `batchId`, since the chosen entries are separate objects. A match sets the check
    // mark and brings up the input, which is limited to the batch's stock and not to the missing
    // quantity.
    const chosen = this.state.currentBatches.find((one) => one.batchId === batchId);
    return (
      <KivView
        key={batchId}
        airTestKey={batchNo}
        style={{ ...KIVStyles.rowAlignCenter, ...KIVStyles.topLine, gap: Sizes.dp12, height: pxToDp(68) }}
        onClick={() => this.handleBatchItemChecked(batch)}
      >
        <ChargeCheckMark isChecked={!!chosen} isLocked={false} />
        <View style={{ flex: 1 }}>
          <KivText style={TextStyles.t16NT1}>{`批号${batchNo}`}</KivText>
          <KivText style={TextStyles.t14NT3}>
            {joinTexts([
              expireDate && `有效期至${expireDate.format("yyyy-MM-dd")}`,
              `库存${amountOf(stockUnitCount, unit)}`,
            ])}
          </KivText>
        </View>
        {chosen && (
          <CountInput
            count={chosen.unitCount ?? 0}
            most={stockUnitCount}
            unit={unit ?? ""}
            goods={this.props.formInfo.productInfo}
            onChange={(typed) => this.handleBatchItemCountModify(batch, typed)}
          />
        )}
      </KivView>
    );
  }
}
