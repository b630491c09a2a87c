/*
 * Lists an order's lines under a caption with the number of kinds and the amount, marking what was
 * changed in each line and passing taps to the page.
 */
import type { ReactNode } from "react";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { InventoryMedicineItem } from "../data/stock-in-drafts";
import type { InventoryInSheetPageDetails, InventoryInSheetPageDetailsItem } from "../data/stock-in-orders";
import { linesSummary, StockInLineView } from "../stock-in-line-view";
import { changesOf } from "./draft-lines";

interface Props {
  order: InventoryInSheetPageDetails;
  onOpen?: ((line: InventoryInSheetPageDetailsItem) => void) | undefined;
}

/** The lines of an order with their totals. */
export function OrderLinesCard({ order, onOpen }: Props): ReactNode {
  const { list = [], isPurchaseWarehousing, kindCount, amount } = order;
  return (
    <SheetCard title={isPurchaseWarehousing ? "入库药品" : "出库药品"} caption={linesSummary(kindCount, amount)}>
      {list.map((item, index) => {
        // The converted copy is only for display. A tap hands back the original item, because the
        // bloc finds the line to replace by identity. The current stock is passed on only for
        // returns.
        const line = InventoryMedicineItem.fromOrderLine(item);
        return (
          <StockInLineView
            key={index}
            line={line}
            count={isPurchaseWarehousing ? undefined : item.currentStockDisplay}
            changes={changesOf(item)}
            isLast={index === list.length - 1}
            onClick={onOpen && (() => onOpen(item))}
          />
        );
      })}
    </SheetCard>
  );
}
