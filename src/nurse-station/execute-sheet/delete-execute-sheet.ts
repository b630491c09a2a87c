import { errorSummary } from "@/base-business/error-text";
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import type { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";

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
