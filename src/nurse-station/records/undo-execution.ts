import { errorSummary } from "@/base-business/error-text";
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import type { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import { KIVError } from "@/common-base-module/errors";
import type { ExecuteRecordItem } from "../data/execute-records";
import { PatientOrderDataAgent } from "../data/patient-order-data-agent";

/** Asks for confirmation and cancels an execution. Answers whether that worked; after a failure it tells why. */
export async function undoExecution({ id = "" }: ExecuteRecordItem, slowStep: OneRequest): Promise<boolean> {
  const answer = await showQueryDialog("撤销这次执行？", "撤销后，这些项目可以重新执行", "撤销");
  if (answer !== DialogIndex.positive) return false;
  const undone = await slowStep.run("正在撤销", () => PatientOrderDataAgent.undoExecuteRecordV2(id));
  if (undone instanceof KIVError) {
    void Toast.show(errorSummary(undone), { warning: true });
    // a colleague may have been faster
    PatientOrderDataAgent.patientOrderExecuteInvoicePublisher.next();
  }
  return undone === true;
}
