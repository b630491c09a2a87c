import { errorSummary } from "@/base-business/error-text";
import { showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import { ViolationsRulesOptions } from "@/outpatient/data/online/im-codes";
import type { ChatMessage } from "../data/chat-message";
import { ImAgent } from "../data/im-agent";

export class ReportOfViolationsView {
  /** Asks what is wrong with somebody else's message, and tells the service. */
  static async show({ obj }: ChatMessage): Promise<void> {
    const options = ViolationsRulesOptions.map(({ label }) => label);
    const [chosen] = (await showOptionsBottomSheet({ title: "举报私信", options })) ?? [];
    if (chosen === undefined) return;
    const { conversationId = "", id = "" } = obj ?? {};
    const reason = ViolationsRulesOptions[chosen]!.value;
    try {
      await new OneRequest().run("正在提交", () => ImAgent.reportMessage(conversationId, id, reason));
      void Toast.show("举报成功", { success: true });
    } catch (error) {
      void Toast.show(`举报失败：${errorSummary(error)}`, { warning: true });
    }
  }
}
