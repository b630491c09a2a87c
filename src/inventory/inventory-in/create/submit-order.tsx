import { errorToStr } from "@/base-business/error-text";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { InventoryApiErrorCode } from "@/inventory/data/inventory-codes";
import { refusalCode } from "@/inventory/orders/data/order-calls";
import { userAgrees } from "@/inventory/orders/sheet/order-requests";
import type { KIVApiError } from "@/net/api-errors";
import { TextStyles } from "@/theme/text-styles";
import type { InventoryDraft, InventoryMedicineItem } from "../data/stock-in-drafts";
import { State as LineState } from "../line-editor/inventory-in-medicine-add-edit-view-bloc";
import { firstFault } from "../line-editor/line-rules";

/** A colleague's draft may hold lines that were never finished. */
export const lineFault = (line: InventoryMedicineItem): string | undefined =>
  line.goodsInfo ? firstFault(LineState.fromInventoryMedicineItem(line)) : "药品已被删除，请移除";

/** What keeps an order from being submitted. */
export function orderFault({ supplier, extendData, medicines }: InventoryDraft): string | undefined {
  if (!supplier) return "请选择供应商";
  if (extendData?.isYiBaoCollect && !extendData.platformType) return "请选择采购平台";
  if (medicines.length === 0) return "请添加入库药品";
  const unfinished = medicines.find(lineFault);
  return unfinished && [unfinished.goodsInfo?.displayName, lineFault(unfinished)].filter(Boolean).join("：");
}

/** "dropped": the draft is outdated, or has become an order before. "open": the user goes on writing. */
export type Outcome = "made" | "dropped" | "open";

const { goodsStockSummaryErrorCode, deleted, submitted } = InventoryApiErrorCode;

/** Sends an order, and talks the service's objections over with the user. `make` answers whether the order was made. */
export async function submitOrder(make: (forceSubmit?: 1) => Promise<boolean>, forceSubmit?: 1): Promise<Outcome> {
  try {
    return (await make(forceSubmit)) ? "made" : "open";
  } catch (error) {
    const code = refusalCode(error);
    const isDeleted = code === deleted && !forceSubmit;
    if (code === goodsStockSummaryErrorCode) await showProblems((error as KIVApiError).detail.error.detail);
    else if (!isDeleted) await showConfirmDialog("提示", errorToStr(error));
    if (isDeleted || (code === goodsStockSummaryErrorCode && !forceSubmit)) {
      const question = isDeleted ? `${(error as KIVApiError).msg}，是否仍要提交？` : "是否仍要提交？";
      if (await userAgrees(question)) return submitOrder(make, 1);
      return isDeleted ? "dropped" : "open";
    }
    // an earlier attempt got through, and its answer was lost
    return code === submitted ? "dropped" : "open";
  }
}

/** as the service sends it */
interface Problems {
  errorTitle?: string | null;
  errorList?: { name?: string | null; msgs?: string[] | null }[] | null;
}

function showProblems(problems: Problems | null | undefined): Promise<void> {
  const lines = (problems?.errorList ?? []).map(({ name, msgs }) => `${name ?? ""}:${(msgs ?? []).join("，")}`);
  return showConfirmDialog(
    `提交失败：${problems?.errorTitle ?? ""}`,
    <KivScrollView style={{ maxHeight: pxToDp(240) }}>
      <KivText style={TextStyles.t14NT2}>{lines.join("\n")}</KivText>
    </KivScrollView>,
  );
}
