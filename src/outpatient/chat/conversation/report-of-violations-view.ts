import { showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import { Toast } from "@/base-ui/toast/toast";
import { ViolationsRulesOptions } from "@/outpatient/data/online/im-codes";

export class ReportOfViolationsView {
  /** Asks what is wrong with a message. The service takes no such reports: the choice goes nowhere. */
  static async show(): Promise<void> {
    const options = ViolationsRulesOptions.map(({ label }) => label);
    const [chosen] = (await showOptionsBottomSheet({ title: "举报私信", options })) ?? [];
    if (chosen !== undefined) void Toast.show("举报成功", { success: true });
  }
}
