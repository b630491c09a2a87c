import { GoodsType } from "@/data/goods/goods-types";
import { multiply, subtract } from "@/data/goods/quantities";
import type { ChargeFormItem } from "../data/charge-form-item";
import { needsExecution } from "../data/charge-rules";

/**
 * Lists treatments that were carried out but wouldn't be paid any more if the line had this quantity; 0 means that the
 * line is removed. The parts of a package deal are checked one by one.
 */
export function unpaidExecutions(item: ChargeFormItem, unitCount: number): string[] {
  const parts = item.isPackage ? (item.composeChildren ?? []) : [item];
  return parts.flatMap((part) => {
    const charged = part === item ? unitCount : multiply(part.unitCount, unitCount) / (item.unitCount || 1);
    const { executedUnitCount: executed = 0 } = part;
    // The quantities of medicines can't be compared, because they are sold in boxes but carried out in doses.
    const isComparable = charged === 0 || part.productType !== GoodsType.medicine;
    return needsExecution(part) && isComparable && executed > charged ? [tip(part.displayName, executed, charged)] : [];
  });
}

function tip(name: string, executed: number, charged: number): string {
  const unpaid = subtract(executed, charged);
  return `【${name}】已执行${executed}次， 收费${charged}次，将导致${unpaid}次已执行不收费`;
}
