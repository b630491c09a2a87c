/*
 * Shows the lines of an order that takes goods from stock, with their sums and batches, and the
 * history of its steps. The caller decides through `showsCosts` and `onOpen` whether money is
 * visible and whether lines react to taps. `originOf` supplies the batch texts of each line, and a
 * caller can add one more fact with `noteOf`.
 */
import type { ReactNode } from "react";
import { KivText } from "@/base-ui/views/kiv-text";
import { NumberUtils } from "@/common-base-module/number-utils";
import { stockText } from "@/data/goods/goods-stock";
import { moneyText } from "@/inventory/orders/order-row-view";
import { OrderHistory, OrderLineView } from "@/inventory/orders/order-sheet-views";
import { batchFacts, noBatch } from "@/inventory/orders/take-out-rules";
import { SheetCard } from "@/outpatient/invoice/page/sheet-card";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { InventoryOutSheetList, TakeOutOrder } from "../data/stock-out-orders";
import { lineRow } from "./sheet-lines";

interface LinesProps {
  title: string;
  order: TakeOutOrder;
  /**
   * When false, both the total and the amounts of the lines are hidden.
   */
  showsCosts: boolean;
  /** what else there is to know of a line */
  noteOf?: (line: InventoryOutSheetList) => string | undefined;
  onOpen?: ((line: InventoryOutSheetList) => void) | undefined;
}

/** The goods of a stock-out order or a requisition, with their sums. */
export function TakeOutLinesCard({ title, order, showsCosts, noteOf, onOpen }: LinesProps): ReactNode {
  const { list = [], kindCount, count = 0, amount } = order;
  // Hidden costs give undefined, whereas a missing sum that may be shown counts as 0.
  const cost = (sum = 0) => (showsCosts ? moneyText(sum) : undefined);
  return (
    <SheetCard
      title={title}
      caption={list.length > 0 ? `${kindCount}种，数量${NumberUtils.formatMaxFixed(count)}` : undefined}
      tools={<KivText style={TextStyles.t16MT1}>{cost(amount)}</KivText>}
    >
      {list.length === 0 && (
        <KivText style={[TextStyles.t14NT3, { textAlign: "center", padding: Sizes.dp32 }]}>还没有添加药品</KivText>
      )}
      {list.map((line, index) => (
        <OrderLineView
          key={index}
          scrollName={lineRow(index)}
          goods={line.goods}
          count={line.currentStockDisplay}
          amount={cost(line.totalCost)}
          facts={[...originOf(line), noteOf?.(line)]}
          isLast={index === list.length - 1}
          onClick={onOpen && (() => onOpen(line))}
        />
      ))}
    </SheetCard>
  );
}

/**
 * An order without logs gives an empty history, and a log without an action gets an empty text.
 */
export const TakeOutHistory = ({ order: { logs = [] } }: { order: TakeOutOrder }): ReactNode => (
  <OrderHistory
    steps={logs.map(({ action = "", creator, createdDate: date, comment }) => ({
      action,
      name: creator?.name,
      date,
      comment,
    }))}
  />
);

/** The batches that a line takes from, as far as they are known. */
function originOf({ goods, stock, batchs = [] }: InventoryOutSheetList): string[] {
  // With several batches each needs its own quantity, so a line from two batches gets two texts,
  // each pairing a batch number with its share.
  if (goods && batchs.length > 1)
    return batchs.map((batch) => `${batch.batchId ? `批号${batch.batchNo}` : noBatch}：${stockText(goods, batch)}`);
  // A single batch needs no quantity, as the line already shows it. Without batches the line's
  // `stock` is used, and without a batch id the text is `noBatch`.
  const batch = batchs[0] ?? stock;
  return batch?.batchId ? batchFacts(batch) : [noBatch];
}
