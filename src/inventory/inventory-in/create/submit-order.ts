import { errorToStr } from "@/base-business/error-text";
import { InventoryApiErrorCode } from "@/inventory/data/inventory-codes";
import { refusalCode } from "@/inventory/orders/data/order-calls";
import { showRefusal, userInsists, warningCodes } from "@/inventory/orders/dialogs/order-refusal";
import { insisting, userAgrees } from "@/inventory/orders/sheet/order-requests";
import type { KIVApiError } from "@/net/api-errors";
import type { InventoryDraft, InventoryMedicineItem } from "../data/stock-in-drafts";
import { State as LineState } from "../line-editor/inventory-in-medicine-add-edit-view-bloc";
import { firstFault } from "../line-editor/line-rules";

/** What is wrong with a line. Drafts by colleagues may contain unfinished lines. */
export function lineFault(line: InventoryMedicineItem): string | undefined {
  const { goodsInfo, useUnit } = line;
  if (!goodsInfo) return "药品已被删除，请移除";
  if (useUnit && !goodsInfo.stockInUnits.includes(useUnit)) return "单位已变化，请重新选择";
  return firstFault(LineState.fromInventoryMedicineItem(line));
}

/** The reason why an order can't be submitted yet, if there is one. */
export function orderFault({ supplier, extendData, medicines }: InventoryDraft): string | undefined {
  if (!supplier) return "请选择供应商";
  if (extendData?.isYiBaoCollect && !extendData.platformType) return "请选择采购平台";
  if (medicines.length === 0) return "请添加入库药品";
  const unfinished = medicines.find(lineFault);
  return unfinished && [unfinished.goodsInfo?.displayName, lineFault(unfinished)].filter(Boolean).join("：");
}

/** "dropped": a colleague has submitted or deleted the draft. "open": the user continues to edit it. */
export type Outcome = "made" | "dropped" | "open";

/**
 * Submits an order. If the service has objections, asks the user what to do. `make` returns whether the order was
 * created.
 */
export async function submitOrder(make: (forceSubmit?: 1) => Promise<boolean>): Promise<Outcome> {
  let isDropped = false;
  const insists = async (warning: KIVApiError) => {
    if (refusalCode(warning) !== InventoryApiErrorCode.deleted) return userInsists(warning);
    isDropped = !(await userAgrees(`${warning.msg}，是否仍要提交？`));
    return !isDropped;
  };
  try {
    if (await insisting(make, [...warningCodes, InventoryApiErrorCode.deleted], insists)) return "made";
    return isDropped ? "dropped" : "open";
  } catch (error) {
    await showRefusal(error, errorToStr);
    return "open";
  }
}
