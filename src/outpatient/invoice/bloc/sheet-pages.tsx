import type { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import type { MedicineAddType } from "../../data/outpatient-constants";
import type { PrescriptionFormItem, PrescriptionWesternForm } from "../../data/prescription-forms";
import { notBuiltYet } from "./not-built-yet";

export interface PrescriptionEditorOptions<Form extends PrescriptionWesternForm = PrescriptionWesternForm> {
  type: MedicineAddType;
  title: string;
  /** the editor's own copy; a new form has no lines yet */
  formDetail: Form;
  /** A copy, for prices. Whose data the editor completes, the patient's and the fetcher's, is taken over from it. */
  outpatientSheetDetail: OutpatientInvoiceDetail;
  /** in view when the editor opens */
  currentFocusItem?: PrescriptionFormItem | undefined;
  /** lines can ask for a skin test */
  showAstCheck?: boolean | undefined;
  disableAddPrescription?: boolean | undefined;
}

/** The pages and dialogs that the consultation sheet opens. Each answers nothing when it is closed. */
export const sheetPages = {
  /** Answers the edited form. */
  prescription: <Form extends PrescriptionWesternForm>(
    options: PrescriptionEditorOptions<Form>,
  ): Promise<Form | undefined> => notBuiltYet(options.title),
};
