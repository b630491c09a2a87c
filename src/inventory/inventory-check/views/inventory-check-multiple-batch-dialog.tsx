/*
 * Lets the user count all batches of one goods in a single panel. The lines from the props are
 * copied into the state and replaced there as the user types, while the props keep the lines as
 * they were at opening. Saving compares the two and pops only what was changed. Batches without
 * recorded stock form a second group that can be folded away. The inputs of each row are
 * registered by the key of their line, so that the focus can go from batch to batch.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { isSameBatch } from "@/inventory/orders/data/same-batch";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { type CheckTaskGoodItem, type TypedCount, withLines } from "../data/check-task-good-item";
import { hasBookStock } from "../utils/batch-lines";
import { warn } from "../utils/count-steps";
import { BookStockView } from "./book-stock-view";
import { CountInputs } from "./count-inputs";
import { batchName, CountPanel, changeNote, countRow, showCountPanel } from "./count-panel";

interface Options {
  /** a line for each batch of one goods */
  taskGoodItemList: readonly CheckTaskGoodItem[];
  /** the batch whose count is to be changed */
  currentSelectBatchId?: string | undefined;
}

interface State {
  lines: readonly CheckTaskGoodItem[];
  showNoInventoryList: boolean;
}

/** Counts the batches of a goods. Returns the lines with a count. */
export class InventoryCheckMultipleBatchDialog extends BaseComponent<Options, State> {
  /**
   * `needsEmptyBatches` looks only at the props, so it can be used before the other fields are
   * set.
   */
  override state: State = { lines: this.props.taskGoodItemList, showNoInventoryList: this.needsEmptyBatches() };
  /**
   * The inputs by `compareKey`. Rows that are folded away leave null behind, which `focus` skips.
   */
  private readonly rows = new Map<string, CountInputs | null>();
  /**
   * Fixed at opening, so that typing a count doesn't change which row gets the focus first.
   */
  private readonly firstKey = this.firstLine()?.compareKey();

  static show(options: Options): Promise<CheckTaskGoodItem[] | undefined> {
    return showCountPanel(<InventoryCheckMultipleBatchDialog {...options} />);
  }

  /**
   * Prefers the batch that the user tapped, then the first one with recorded stock, then any line.
   * Undefined only if there are no lines.
   */
  private firstLine(): CheckTaskGoodItem | undefined {
    const { taskGoodItemList: lines, currentSelectBatchId } = this.props;
    return (
      lines.find(({ batchId }) => isSameBatch(batchId, currentSelectBatchId)) ?? lines.find(hasBookStock) ?? lines[0]
    );
  }

  private needsEmptyBatches(): boolean {
    // The second group starts unfolded if it holds a count, which would otherwise be hidden, or
    // the line that is to get the focus, which must be rendered for that.
    return this.props.taskGoodItemList.some(
      (line) => !hasBookStock(line) && (line.isCounted || line === this.firstLine()),
    );
  }

  private modifyCount(line: CheckTaskGoodItem, count: TypedCount): void {
    // The changed line is a new object that takes the place of the old one. `confirm` depends on
    // this, as it finds changes by identity.
    this.setState({ lines: withLines(this.state.lines, [line.counted(count)]) });
  }

  private focus(line: CheckTaskGoodItem | undefined): void {
    if (line) this.rows.get(line.compareKey())?.focusPackageInput();
  }

  private _toggleNoInventoryList(first: CheckTaskGoodItem | undefined): void {
    // The focus is set in the callback, because the inputs of the group exist only after it has
    // been rendered. After folding, the entry is null and nothing happens.
    this.setState({ showNoInventoryList: !this.state.showNoInventoryList }, () => this.focus(first));
  }

  private confirm(): void {
    const { lines } = this.state;
    // Lines that weren't touched are still the objects from the props and are dropped. If two of
    // three batches were counted before and the user changes one, only that one is returned.
    const typed = lines.filter((line) => !this.props.taskGoodItemList.includes(line));
    // Looks at all lines, not just the changed ones. Saving without a change is therefore accepted
    // if an earlier count exists, and returns an empty list.
    if (lines.some(({ isCounted }) => isCounted)) KIVNavigator.pop(typed);
    else warn("请输入实盘数量");
  }

  private renderGroup(lines: readonly CheckTaskGoodItem[]): ReactNode {
    // The focus moves on within the group only. After its last line there is no next one, and
    // `focus` ignores undefined.
    return lines.map((line, index) => {
      const key = line.compareKey();
      return (
        <View key={key} style={countRow()}>
          <View style={{ flex: 1, alignItems: "flex-start" }}>
            <KivText style={TextStyles.t16NT1}>{batchName(line)}</KivText>
            <BookStockView line={line} />
          </View>
          <View style={{ alignItems: "flex-end", gap: Sizes.dp2 }}>
            <CountInputs
              ref={(row) => void this.rows.set(key, row)}
              line={line}
              autoFocus={key === this.firstKey}
              onChange={(count) => this.modifyCount(line, count)}
              onInputComplete={() => this.focus(lines[index + 1])}
            />
            <KivText style={TextStyles.t12NT3}>{changeNote(line) || "未盘点"}</KivText>
          </View>
        </View>
      );
    });
  }

  override render(): ReactNode {
    const { lines, showNoInventoryList } = this.state;
    // The groups depend on recorded stock, not on the counts, so a line doesn't jump to the other
    // group while the user types.
    const noInventoryBatchList = lines.filter((line) => !hasBookStock(line));
    return (
      <CountPanel goods={lines[0]?.goods} onConfirm={() => this.confirm()}>
        {this.renderGroup(lines.filter(hasBookStock))}
        {noInventoryBatchList.length > 0 && (
          <KivView
            style={{ ...KIVStyles.centerChild, height: Sizes.dp44 }}
            onClick={() => this._toggleNoInventoryList(noInventoryBatchList[0])}
          >
            <KivText style={TextStyles.t14NT2}>
              {showNoInventoryList ? "收起" : "展开"}无库存批次（{noInventoryBatchList.length}）
            </KivText>
          </KivView>
        )}
        {showNoInventoryList && this.renderGroup(noInventoryBatchList)}
      </CountPanel>
    );
  }
}
