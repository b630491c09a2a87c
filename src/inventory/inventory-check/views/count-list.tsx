/*
 * Shows the lines of a check as one scrolling list, with a head above them and a foot below. Head
 * and foot are rows of the same list, so row positions are shifted by one against `lines`. Each
 * line shows its count, its recorded stock and its gain or loss; where several lines count the
 * same stock, they share one total. The list changes nothing itself: taps are passed to the
 * `actions` of the owner, who hands in new `lines`. When `focusKey` changes, the list scrolls to
 * that line.
 */
import { View } from "@host";
import { createRef, type ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { TouchArea } from "@/base-ui/buttons/touch-area";
import { KivListView } from "@/base-ui/list/kiv-list-view";
import { SheetCard, SheetCardRow } from "@/base-ui/panel/sheet-card";
import { ToolBar, ToolBarButtonStyle2 } from "@/base-ui/tool-bar/tool-bar";
import { KIVEmptyView } from "@/base-ui/views/empty-view";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { add } from "@/data/goods/quantities";
import { moneyText } from "@/inventory/orders/list/order-row-view";
import { OrderHeadRow } from "@/inventory/orders/sheet/order-sheet-page";
import { OrderLineView } from "@/inventory/orders/sheet/order-sheet-views";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { EmployeesMeConfig } from "@/user-center/employees-me-config";
import type { CheckTaskGoodItem } from "../data/check-task-good-item";
import { canViewPrice } from "../utils/check-status";
import { BookStockView } from "./book-stock-view";
import { batchName, changeNote } from "./count-panel";

/**
 * Both get the very line object that the row was rendered with.
 */
export interface LineActions {
  modify(line: CheckTaskGoodItem): void;
  remove(line: CheckTaskGoodItem): void;
}

interface Props {
  head: ReactNode;
  lines: readonly CheckTaskGoodItem[];
  foot?: ReactNode;
  emptyText: string;
  /** undefined if the lines can't be changed */
  actions?: LineActions | undefined;
  /** the last counted line, to scroll to it */
  focusKey?: string | undefined;
  onEndReached?: () => void;
}

/** The lines of a check. There may be thousands, so they are rows of a list. */
export class CountList extends BaseComponent<Props> {
  private readonly list = createRef<KivListView>();

  override componentDidUpdate(previous: Props): void {
    const { focusKey, lines } = this.props;
    // Scrolls only when the key has changed, so that other updates don't pull the user back to the
    // line. The key is looked up in the new lines, so the owner has to pass the line together with
    // its key or before it. A key that isn't found does nothing.
    const index = focusKey === previous.focusKey ? -1 : lines.findIndex((line) => line.compareKey() === focusKey);
    // The head is row 0, so the line at index 4 is row 5.
    if (index >= 0) this.list.current?.scrollToIndex(0, index + 1);
  }

  private renderRow(row: CheckTaskGoodItem | string): ReactNode {
    const { head, lines, foot, emptyText, actions } = this.props;
    // The rows are a mix of lines and the two markers "head" and "foot"; the type tells them
    // apart.
    if (typeof row !== "string")
      return (
        <CountLineView
          line={row}
          change={changeAmong(lines, row)}
          isFirst={row === lines[0]}
          isLast={row === lines.at(-1)}
          actions={actions}
        />
      );
    if (row === "head") return <View>{head}</View>;
    // The foot row also carries the message for an empty check, because without lines there is no
    // other row for it.
    return (
      <View style={{ paddingBottom: Sizes.dp8 }}>
        {lines.length === 0 && (
          <SheetCard>
            <KIVEmptyView tips={emptyText} style={{ alignItems: "center", paddingVertical: Sizes.dp48 }} />
          </SheetCard>
        )}
        {foot}
      </View>
    );
  }

  override render(): ReactNode {
    const rows = ["head", ...this.props.lines, "foot"];
    // Computed once per rendering for all rows. The markers serve as their own keys.
    const keys = rows.map((row) => (typeof row === "string" ? row : row.rowKey));
    return (
      <KivListView
        ref={this.list}
        style={{ flex: 1 }}
        dataSource={rows}
        getRowKey={(index) => keys[index] ?? index}
        renderRow={(row) => this.renderRow(row)}
        onEndReached={this.props.onEndReached}
      />
    );
  }
}

/** What several parts of a full check have counted of the same stock is compared with the books as one. */
function changeAmong(lines: readonly CheckTaskGoodItem[], line: CheckTaskGoodItem): string {
  // Lines without a count are left out, as they would add nothing to the total and make a single
  // count look like several.
  const counted = lines.filter((other) => other.isCounted);
  // a count of all batches also includes the counts of single ones
  const widest = counted.find((other) => !other.batchId && other.overlaps(line)) ?? line;
  // Overlap is tested against the widest line, not the given one. With counts for batch A, batch B
  // and all batches, the row of A thus takes in B as well, although A and B needn't overlap each
  // other.
  const alike = counted.filter((other) => other.overlaps(widest));
  // With fewer than two counts there is nothing to add up. A line that isn't counted itself gets
  // an empty note here, but shows the total if at least two others have counted its stock.
  if (alike.length < 2) return changeNote(line);
  const packageCount = add(...alike.map((one) => one.packageCount));
  const pieceCount = add(...alike.map((one) => one.pieceCount));
  // Two parts that found 3 and 4 packages of a batch are treated as one count of 7. The sum is put
  // into the widest line, so that its stock is the one compared, and each of these rows shows the
  // same total.
  return `合计${changeNote(widest.counted({ packageCount, pieceCount }))}`;
}

interface LineProps {
  line: CheckTaskGoodItem;
  change: string;
  isFirst: boolean;
  isLast: boolean;
  actions: LineActions | undefined;
}

/**
 * Without `actions` the row can't be tapped and has no button to delete it. The divider belongs to
 * the lower part with the recorded stock, so it is drawn there and left out for the last row.
 */
function CountLineView({ line, change, isFirst, isLast, actions }: LineProps): ReactNode {
  return (
    <SheetCardRow isFirst={isFirst} isLast={isLast}>
      <OrderLineView
        goods={line.goods}
        count={line.currentStockDisplay || "未盘点"}
        amount={change}
        facts={[batchName(line), line.taskName, line.ownerName]}
        isLast
        onClick={actions && (() => actions.modify(line))}
      />
      <View
        style={{
          ...KIVStyles.rowAlignCenterSpaceBetween,
          ...(!isLast && KIVStyles.bottomLine),
          marginTop: -Sizes.dp10,
          paddingBottom: Sizes.dp10,
        }}
      >
        <BookStockView line={line} />
        {actions && (
          <KivView onClick={() => actions.remove(line)}>
            <TouchArea width={Sizes.dp28} height={Sizes.dp20} />
            <KivText style={TextStyles.t14NR2}>删除</KivText>
          </KivView>
        )}
      </View>
    </SheetCardRow>
  );
}

/**
 * The flag passed to `onAdd` is true for scanning and false for searching by text.
 */
export const TaskAddColumnView = ({ onAdd }: { onAdd: (qrScan: boolean) => void }): ReactNode => (
  <ToolBar>
    <ToolBarButtonStyle2 text="输入添加" onClick={() => onAdd(false)} />
    <ToolBarButtonStyle2 text="扫码添加" onClick={() => onAdd(true)} />
  </ToolBar>
);

interface AmountProps {
  totals: { totalCostPriceChange?: number; totalPriceChange?: number };
  employee: EmployeesMeConfig | undefined;
}

/** A row with the value of all gains and losses. */
export function ChangeAmountRow({ totals, employee }: AmountProps): ReactNode {
  // Totals that are missing are shown as an amount of 0.
  const { totalCostPriceChange = 0, totalPriceChange = 0 } = totals;
  // The value at cost is left out entirely for employees who may not see it, while the value at
  // selling prices is shown to everyone.
  const cost = canViewPrice(employee) ? `进价 ${moneyText(totalCostPriceChange)}，` : "";
  return <OrderHeadRow title="盈亏金额" content={`${cost}售价 ${moneyText(totalPriceChange)}`} />;
}
