import { assignPresent } from "@/common-base-module/merge";
import { add, multiply } from "@/data/goods/quantities";
import type { InventoryMedicineItem } from "../data/stock-in-drafts";
import { type InventoryInSheetPageDetails, InventoryInSheetPageDetailsItem } from "../data/stock-in-orders";

/** Updates the totals of an order after its lines have changed. */
export function countDetail(order: InventoryInSheetPageDetails): void {
  const { list = [] } = order;
  order.sum = add(...list.map(({ useCount }) => useCount));
  order.amount = add(...list.map(({ calCostPriceTotal }) => calCostPriceTotal));
  order.totalPrice = add(...list.map((line) => multiply(line.countWithPackageUnit, line.goods?.packagePrice)));
  order.kindCount = new Set(list.map(({ goods }) => goods?.id)).size;
}

/** Describes the changes of a line that is already on the service. */
export function changesOf({ stored, ...edited }: InventoryInSheetPageDetailsItem): string {
  if (!stored) return "";
  const differs = (...members: (keyof typeof edited)[]) =>
    members.some((member) => String(stored[member] ?? "") !== String(edited[member] ?? ""));
  const changes = [
    differs("batchNo") && "生产批号",
    differs("useCount", "useUnit") && "数量",
    differs("useUnitCostPrice") && "金额",
    differs("expiryDate") && "效期",
    differs("productionDate") && "生产日期",
  ];
  return changes.filter(Boolean).join("、");
}

/** Applies the editor's result to a line, or creates a new one. Members that the editor left empty are kept. */
export function editedLine(
  item: InventoryMedicineItem,
  line?: InventoryInSheetPageDetailsItem,
): InventoryInSheetPageDetailsItem {
  const { goodsId: _, ...members } = item.toInventoryInItem();
  const others = { goods: item.goodsInfo!, stored: line?.stored ?? line };
  const edited = assignPresent(new InventoryInSheetPageDetailsItem(), line, members, others);
  // the old quantity must not be sent, because the service would prefer it
  if (line?.useCount !== edited.useCount || line?.useUnit !== edited.useUnit) {
    delete edited.packageCount;
    delete edited.pieceCount;
  }
  return edited;
}
