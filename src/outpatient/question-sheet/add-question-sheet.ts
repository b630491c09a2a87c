/*
 * Leads from a visit to a newly filled in questionnaire: it loads the available forms, lets the
 * doctor pick one by name, and opens the detail page for it. Each step can end the process with
 * undefined, and a failure while loading or choosing is shown as a toast instead of being thrown.
 */
import { errorSummary } from "@/base-business/error-text";
import { showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import type { OutpatientInvoiceDetail } from "../data/consultation-sheet";
import { QuestionSheetAgent } from "../data/question-sheet/question-sheet-agent";
import type { BegunAnswers } from "../data/question-sheet/question-sheet-records";
import { OutpatientQuestionSheetDetailPage } from "./outpatient-question-sheet-detail-page";

const loading = new OneRequest();

/**
 * Lets the doctor choose a questionnaire and fill it in. Answers with the visit's sheet including it; undefined when
 * none was stored.
 */
export async function addQuestionSheet(
  sheet: OutpatientInvoiceDetail,
  begunAnswers?: BegunAnswers,
): Promise<OutpatientInvoiceDetail | undefined> {
  try {
    const found = await loading.load("正在加载", () => QuestionSheetAgent.getForms());
    // Ends without a message, unlike an empty list of forms, which is explained to the doctor.
    if (!found) return undefined;
    const { rows: forms = [] } = found;
    if (forms.length === 0) {
      void Toast.show("没有可用的问诊单", { warning: true });
      return undefined;
    }
    const chosen = await showOptionsBottomSheet({ title: "选择问诊单", options: forms.map(({ name }) => name) });
    // The sheet answers with positions in `options`, which has the order of `forms`: [1] picks
    // `forms[1]`. No choice leaves `form` undefined.
    const form = chosen && forms[chosen[0]!];
    return form && OutpatientQuestionSheetDetailPage.show({ id: form.id, outpatientSheetDetail: sheet, begunAnswers });
  } catch (error) {
    void Toast.show(errorSummary(error), { warning: true });
    return undefined;
  }
}
