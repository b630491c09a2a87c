import { errorSummary } from "@/base-business/error-text";
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import type { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import { isRefused } from "@/net/refusal";
import { PatientOrderDataAgent } from "../data/patient-order-data-agent";

/** On the service. A sheet that is gone is deleted, also when the answer to that was lost. */
export async function removeFromService(chargeSheetId: string): Promise<void> {
  try {
    await PatientOrderDataAgent.deleteExecuteInvoice(chargeSheetId);
  } catch (error) {
    const isGone = await PatientOrderDataAgent.getPatientOrderDetailInfo(chargeSheetId).then(() => false, isRefused);
    if (!isGone) throw error;
  }
}

/** Asks before `remove` runs, and tells why it has failed. Answers whether the sheet is gone. */
export async function deleteExecuteSheet(remove: () => Promise<void>, slowStep: OneRequest): Promise<boolean> {
  if ((await showQueryDialog("确定删除执行单？", "删除后不能恢复", "删除")) !== DialogIndex.positive) return false;
  try {
    return !!(await slowStep.run("正在删除", () => remove().then(() => true)));
  } catch (error) {
    void Toast.show(errorSummary(error), { warning: true });
    return false;
  }
}
