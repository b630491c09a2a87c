import { errorSummary } from "@/base-business/error-text";
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import type { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import { KIVError } from "@/common-base-module/errors";
import { isRefused } from "@/net/refusal";
import type { ExecuteRecordItem } from "../data/execute-records";
import { ExecuteRecordItemStatus } from "../data/nurse-codes";
import { PatientOrderDataAgent } from "../data/patient-order-data-agent";

/** Asks for confirmation and cancels an execution. Answers whether that worked; after a failure it tells why. */
export async function undoExecution(record: ExecuteRecordItem, slowStep: OneRequest): Promise<boolean> {
  const answer = await showQueryDialog("撤销这次执行？", "撤销后，这些项目可以重新执行", "撤销");
  if (answer !== DialogIndex.positive) return false;
  const undone = await slowStep.run("正在撤销", async () => {
    const answer = await PatientOrderDataAgent.undoExecuteRecordV2(record.id ?? "");
    return answer === true || isRefused(answer) || !(await isUndone(record)) ? answer : true;
  });
  if (undone instanceof KIVError) {
    void Toast.show(errorSummary(undone), { warning: true });
    // a colleague may have been faster
    PatientOrderDataAgent.patientOrderExecuteInvoicePublisher.next();
  }
  return undone === true;
}

/** For an execution of which only the answer may be lost. */
async function isUndone({ id, chargeSheetId = "" }: ExecuteRecordItem): Promise<boolean> {
  const { executeRecords = [] } = (await PatientOrderDataAgent.getExecuteRecordList(chargeSheetId).catchIgnore()) ?? {};
  return executeRecords.some((one) => one.id === id && one.status === ExecuteRecordItemStatus.canceled);
}
