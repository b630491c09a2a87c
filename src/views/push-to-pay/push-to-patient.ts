/*
 * Asks first, then has the charge service push the bill and reports success or failure on screen,
 * so a rejected push doesn't reach the caller.
 */
import { errorSummary } from "@/base-business/error-text";
import { DialogIndex, showConfirmDialog, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { Toast } from "@/base-ui/toast/toast";
import { ChargeAgent } from "@/charge/data/charge-agent";

/** Sends a bill to the patient's phone, once the employee has said yes. */
export async function pushToPatient(chargeSheetId: string | undefined): Promise<void> {
  // Without an id nothing is asked and nothing is sent.
  if (!chargeSheetId) return;
  if ((await showQueryDialog("将推送至患者微信，是否确认推送？")) !== DialogIndex.positive) return;
  try {
    await ChargeAgent.pushOrdertoPatient(chargeSheetId);
    void Toast.show("推送成功", { success: true });
  } catch (error) {
    await showConfirmDialog("", errorSummary(error));
  }
}
