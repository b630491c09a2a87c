/*
 * Deletes an execution sheet after the nurse has confirmed. `deleteExecuteSheet` handles the
 * dialog, the waiting and the error message, while the deletion itself comes in as `remove`, a
 * role that `removeFromService` can fill.
 */
import { errorSummary } from "@/base-business/error-text";
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import type { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import { removed } from "@/net/refusal";
import { PatientOrderDataAgent } from "../data/patient-order-data-agent";

export const removeFromService = (chargeSheetId: string): Promise<true> =>
  removed(
    () => PatientOrderDataAgent.deleteExecuteInvoice(chargeSheetId),
    () => PatientOrderDataAgent.getPatientOrderDetailInfo(chargeSheetId),
  );

/**
 * Asks for confirmation before it calls `remove`. Answers whether the sheet was deleted; after a failure it tells why.
 */
export async function deleteExecuteSheet(remove: () => Promise<unknown>, slowStep: OneRequest): Promise<boolean> {
  if ((await showQueryDialog("确定删除执行单？", "删除后不能恢复", "删除")) !== DialogIndex.positive) return false;
  try {
    // The reply of `remove` is replaced by true, so even an empty one counts as deleted. Undefined
    // from `run` gives false.
    return !!(await slowStep.run("正在删除", () => remove().then(() => true)));
  } catch (error) {
    void Toast.show(errorSummary(error), { warning: true });
    return false;
  }
}
