import type { ReactNode } from "react";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { TimeUtils } from "@/common-base-module/time-utils";
import { OrderLineView } from "@/inventory/orders/sheet/order-sheet-views";
import type { InventoryMedicineItem } from "./data/stock-in-drafts";
import { costOf } from "./data/stock-in-orders";

/** Formats a cost with all decimals, because a gram of a herb costs less than a cent. */
export const costText = (price: number | undefined): string => KIVUtils.inventoryPriceWithRMB({ price });

export const linesSummary = (kindCount = 0, amount = 0): string => `品种：${kindCount}，金额：${costText(amount)}`;

export const batchFacts = (batchNo: string | undefined, expiry: Date | undefined) => [
  !!batchNo && `批号${batchNo}`,
  expiry && `效期${TimeUtils.formatDate(expiry)}`,
];

interface Props {
  line: InventoryMedicineItem;
  /** in place of the line's count and unit */
  count?: string | undefined;
  /** a description of the edited members */
  changes?: string | undefined;
  problem?: string | undefined;
  isLast: boolean;
  onClick?: (() => void) | undefined;
}

/** A line with a received or returned batch and its cost. */
export function StockInLineView({ line, count, changes, ...others }: Props): ReactNode {
  const { goodsInfo, useCount = 0, useUnit = "", useUnitCostPrice, batchNumber, expiredTime } = line;
  const price = `进价${costText(useUnitCostPrice)}/${useUnit}`;
  const batch = batchFacts(batchNumber, expiredTime).filter(Boolean).join("，");
  return (
    <OrderLineView
      {...others}
      goods={goodsInfo}
      count={count || `${useCount}${useUnit}`}
      amount={costText(costOf([line]))}
      facts={[[price, batch, changes && `已修改：${changes}`].filter(Boolean).join("\n")]}
    />
  );
}
