import { errorSummary } from "@/base-business/error-text";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { InventoryApiErrorCode } from "@/inventory/data/inventory-codes";
import type { KIVApiError } from "@/net/api-errors";
import { TextStyles } from "@/theme/text-styles";
import { refusalCode } from "../data/order-calls";
import { userAgrees } from "../sheet/order-requests";

/** the details of an error from the service */
interface Problems {
  errorTitle?: string | null;
  errorList?: { name?: string | null; msgs?: string[] | null }[] | null;
}

const { saved, goodsStockSummaryErrorCode } = InventoryApiErrorCode;

/** Error codes for warnings that the user can ignore. */
export const warningCodes: readonly number[] = [saved, goodsStockSummaryErrorCode];

/** Shows a warning and asks whether to continue. */
export async function userInsists(warning: KIVApiError): Promise<boolean> {
  if (refusalCode(warning) === saved) return userAgrees(warning.msg);
  await showRefusal(warning);
  return userAgrees("是否仍要提交？");
}

/** Shows why an order can't be submitted, with the problems of each goods if the service sends them. */
export function showRefusal(error: unknown, textOf: (error: unknown) => string = errorSummary): Promise<void> {
  if (refusalCode(error) !== goodsStockSummaryErrorCode) return showConfirmDialog("提示", textOf(error));
  const problems: Problems = (error as KIVApiError).detail.error.detail ?? {};
  const lines = (problems.errorList ?? []).map(({ name, msgs }) => `${name ?? ""}:${(msgs ?? []).join("，")}`);
  return showConfirmDialog(
    `提交失败：${problems.errorTitle ?? ""}`,
    <KivScrollView style={{ maxHeight: pxToDp(240) }}>
      <KivText style={TextStyles.t14NT2}>{lines.join("\n")}</KivText>
    </KivScrollView>,
  );
}
