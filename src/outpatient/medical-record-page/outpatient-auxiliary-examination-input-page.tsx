import { ToothRowInputPage } from "./tooth-row-input-page";

/** What pictures and laboratories have shown. */
export class OutpatientAuxiliaryExaminationInputPage extends ToothRowInputPage {
  override pageDisplayName = "辅助检查";
}
