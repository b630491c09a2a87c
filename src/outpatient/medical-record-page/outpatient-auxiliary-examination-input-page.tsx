import { ToothRowInputPage } from "./tooth-row-input-page";

/** The results of other examinations, such as pictures and laboratory tests. */
export class OutpatientAuxiliaryExaminationInputPage extends ToothRowInputPage {
  override pageDisplayName = "辅助检查";
}
