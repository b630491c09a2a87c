/*
 * Shows a panel in which the user enters a count and picks the batch it belongs to. The state
 * holds one line that joins both: typing makes a new line with another count, and tapping a batch
 * makes a new line for that batch with the count so far. Confirming checks this line and pops it
 * as the result of `show`. Whether the clinic is a drugstore decides if the goods may also be
 * counted as a whole.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { PositiveSelectView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { isSameBatch } from "@/inventory/orders/data/same-batch";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { userCenter } from "@/user-center/user-center";
import { type BookStock, CheckTaskGoodItem } from "../data/check-task-good-item";
import { wholeLine } from "../utils/batch-lines";
import { warn } from "../utils/count-steps";
import { BookStockView } from "../views/book-stock-view";
import { CountInputs } from "../views/count-inputs";
import { batchName, CountPanel, changeNote, countRow, showCountPanel } from "../views/count-panel";

interface Options {
  taskGoodItem: CheckTaskGoodItem;
  /** the batches of the goods; empty if they couldn't be loaded */
  batchListInfo: readonly BookStock[];
  /** the other lines of this part, whose batches can't be chosen again */
  otherLines: readonly CheckTaskGoodItem[];
}

interface State {
  line: CheckTaskGoodItem;
  /**
   * Set by the first attempt to confirm and never reset. Each hint also checks the current line,
   * so it goes away once the user has filled the gap.
   */
  showErrorHint: boolean;
}

/** Drugstores count each batch by itself. */
const isCountedByBatch = () => !!userCenter.clinic?.isDrumelo;
/**
 * Elsewhere a line without a batch is valid and stands for all batches together.
 */
const lacksBatch = ({ batchId }: CheckTaskGoodItem) => isCountedByBatch() && !batchId;

/** Counts a goods for a part of a full check, either one batch or all together. */
export class InventoryTaskPopupDialog extends BaseComponent<Options, State> {
  /**
   * The line passed in is only the starting point. Changes replace `line` in the state, and the
   * caller gets the new one only through the result.
   */
  override state: State = { line: this.props.taskGoodItem, showErrorHint: false };

  static show(options: Options): Promise<CheckTaskGoodItem | undefined> {
    return showCountPanel(<InventoryTaskPopupDialog {...options} />);
  }

  private submit(): void {
    const { line } = this.state;
    // Set before the checks, so that a refused attempt leaves the hints visible in the panel.
    this.setState({ showErrorHint: true });
    // A count of 0 passes here; only a line without any count is held back.
    if (!line.isCounted) return;
    if (lacksBatch(line)) warn("商品批次不能为空");
    else KIVNavigator.pop(line);
  }

  /**
   * Draws one row to choose from. Tapping it carries the count entered so far over to the new
   * line, so the user can enter the number and pick the batch in either order. The chosen row and
   * the taken ones ignore taps.
   */
  private renderChoice(choice: CheckTaskGoodItem): ReactNode {
    const { line } = this.state;
    const isChosen = isSameBatch(choice.batchId, line.batchId);
    const isTaken = this.props.otherLines.some((other) => other.overlaps(choice));
    // A batch that another line covers stays visible but greyed out, whereas the row for the whole
    // goods disappears.
    if (isTaken && !choice.batchId) return null;
    return (
      <KivView
        key={choice.compareKey()}
        style={{ ...countRow(), minHeight: Sizes.listItemHeight }}
        onClick={isTaken || isChosen ? undefined : () => this.setState({ line: choice.counted(line) })}
      >
        <KivText style={[isChosen ? TextStyles.t16NM : isTaken ? TextStyles.t16NT3 : TextStyles.t16NT1, { flex: 1 }]}>
          {batchName(choice)}
        </KivText>
        <KivText style={TextStyles.t14NT3}>{isTaken ? "已盘点" : choice.beforeStockDisplay}</KivText>
        <View style={{ width: Sizes.dp16 }}>{isChosen && <PositiveSelectView size={Sizes.dp16} />}</View>
      </KivView>
    );
  }

  override render(): ReactNode {
    const { line, showErrorHint } = this.state;
    const { batchListInfo } = this.props;
    const { goods } = line;
    const isMissing = showErrorHint && !line.isCounted;
    // With two batches a drugstore gets two rows, and other clinics get three, the first for the
    // whole goods. If no batches are known, no rows are drawn at all.
    const choices = [
      ...(isCountedByBatch() ? [] : [wholeLine(goods, batchListInfo)]),
      ...batchListInfo.map((batch) => CheckTaskGoodItem.of(goods, batch)),
    ];
    return (
      <CountPanel goods={goods} onConfirm={() => this.submit()}>
        <View style={countRow()}>
          <View style={{ flex: 1, alignItems: "flex-start" }}>
            <KivText style={TextStyles.t16NT1}>实盘数量</KivText>
            <BookStockView line={line} />
          </View>
          <View style={{ alignItems: "flex-end", gap: Sizes.dp2 }}>
            <CountInputs
              autoFocus
              line={line}
              error={isMissing}
              onChange={(count) => this.setState({ line: line.counted(count) })}
            />
            <KivText style={isMissing ? TextStyles.t12NR2 : TextStyles.t12NT3}>
              {changeNote(line) || "请输入实盘数量"}
            </KivText>
          </View>
        </View>
        {showErrorHint && lacksBatch(line) && (
          <KivText style={[TextStyles.t12NR2, { paddingTop: Sizes.dp8 }]}>请选择批次</KivText>
        )}
        {batchListInfo.length > 0 && choices.map((choice) => this.renderChoice(choice))}
      </CountPanel>
    );
  }
}
