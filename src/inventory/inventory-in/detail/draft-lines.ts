import { assignPresent } from "@/common-base-module/merge";
import { add, multiply } from "@/data/goods/quantities";
import type { InventoryMedicineItem } from "../data/stock-in-drafts";
import { type InventoryInSheetPageDetails, InventoryInSheetPageDetailsItem } from "../data/stock-in-orders";

/** The sums of an order whose lines have changed. */
export function countDetail(order: InventoryInSheetPageDetails): void {
  const { list = [] } = order;
  order.sum = add(...list.map(({ useCount }) => useCount));
  order.amount = add(...list.map(({ calCostPriceTotal }) => calCostPriceTotal));
  order.totalPrice = add(...list.map((line) => multiply(line.countWithPackageUnit, line.goods?.packagePrice)));
  order.kindCount = new Set(list.map(({ goods }) => goods?.id)).size;
}

/** What an edit has changed of a line that the service has. */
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

/** A line as it was edited; what the editor left empty stays. Without `line`: a new one. */
export function editedLine(
  item: InventoryMedicineItem,
  line?: InventoryInSheetPageDetailsItem,
): InventoryInSheetPageDetailsItem {
  const { goodsId: _, ...members } = item.toInventoryInItem();
  const others = { goods: item.goodsInfo!, stored: line?.stored ?? line };
  const edited = assignPresent(new InventoryInSheetPageDetailsItem(), line, members, others);
  // they tell the count of before, and the service would prefer them
  if (line?.useCount !== edited.useCount || line?.useUnit !== edited.useUnit) {
    delete edited.packageCount;
    delete edited.pieceCount;
  }
  return edited;
}
