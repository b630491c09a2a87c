/*
 * Lists an order's lines as rows in a card with their sums, and works out what to say about the
 * batches of each line. The scroll name of a row comes from its index, which is also what
 * `putLine` returns, so a line that was just changed can be found by name.
 */
import type { ReactNode } from "react";
import { moneyText } from "@/inventory/orders/list/order-row-view";
import { OrderLinesCard, OrderLineView } from "@/inventory/orders/sheet/order-sheet-views";
import { noBatch, originFacts } from "@/inventory/orders/take-out/take-out-rules";
import { InventoryOutBatch, type InventoryOutSheetList, type TakeOutOrder } from "../data/take-out-order";
import { lineRow } from "./take-out-lines";

interface LinesProps {
  title: string;
  order: TakeOutOrder;
  showsCosts: boolean;
  /** returns further details of a line */
  noteOf?: (line: InventoryOutSheetList) => string | undefined;
  onOpen?: ((line: InventoryOutSheetList) => void) | undefined;
}

/** The lines of a stock-out order or a requisition, with totals. */
export function TakeOutLinesCard({ title, order, showsCosts, noteOf, onOpen }: LinesProps): ReactNode {
  const { list = [], amount } = order;
  // Hidden costs become undefined, so that no amount is drawn; a missing sum counts as 0.
  const cost = (sum = 0) => (showsCosts ? moneyText(sum) : undefined);
  return (
    <OrderLinesCard title={title} order={order} amount={cost(amount)}>
      {list.map((line, index) => (
        <OrderLineView
          key={index}
          scrollName={lineRow(index)}
          goods={line.goods}
          count={line.currentStockDisplay}
          amount={cost(line.cost)}
          facts={[...originOf(line), noteOf?.(line)]}
          isLast={index === list.length - 1}
          onClick={onOpen && (() => onOpen(line))}
        />
      ))}
    </OrderLinesCard>
  );
}

/** The batches that a line takes from, as far as they are known. */
function originOf({ goods, batchId, batchNo, stock, batchs = [] }: InventoryOutSheetList): string[] {
  // Used if `batchs` is empty, as it is after `putLine`. The batch number of the line goes before
  // that of its stock entry.
  const own = Object.assign(
    new InventoryOutBatch(),
    { batchId, batchNo: batchNo ?? stock?.batchNo },
    stock && { expiryDate: stock.expiryDate },
  );
  const origins = batchs.length > 0 ? batchs : [own];
  // A single batch gives its number and expiry date, several give a number and a quantity each.
  return origins.some(({ batchId, batchNo }) => batchId || batchNo) ? originFacts(goods, origins) : [noBatch];
}
