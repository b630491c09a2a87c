import type { DialogIndex } from "@/base-ui/dialog/confirm-dialog";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { latePage } from "@/base-ui/pages/late-page";
import { openLate } from "@/base-ui/toast/load-to-open";
import type { Patient } from "@/data/patient/patient";
import type { MedicineUsageInput, MedicineUsageParams } from "@/outpatient/data/medicine/medicine-usage-params";
import type {
  PrescriptionExternalForm,
  PrescriptionFormItem,
  PrescriptionWesternForm,
} from "@/outpatient/data/prescription/prescription-forms";
import type { OutpatientInvoiceVerifyRsp } from "@/outpatient/data/prescription/prescription-review";
import type {
  OutpatientTemplateType,
  PrescriptionTemplateInfo,
} from "@/outpatient/data/prescription/prescription-templates";
import { RegistrationPageSourceType } from "@/registration/data/registration-codes";
import type { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import type { OutpatientHistoryDialogResult } from "../../data/history-choice";
import type { MedicineAddType } from "../../data/outpatient-constants";
import type { BegunAnswers } from "../../data/question-sheet/question-sheet-records";
import type { NarcoticInfo, NarcoticInfoOptions } from "../../narcotic-info/jing-ma-prescription-required-page-bloc";
import { OutpatientHistoryPagType } from "../../visit-history/history-kind";
import type { SignatureOptions } from "../dialogs/outpatient-confirm-modify-dialog";
import type { FeePreviewOptions } from "../dialogs/outpatient-single-bargain-dialog";

interface OrderEditorOptions {
  disableAddPrescription: boolean;
  /** the levels of antibiotics that the doctor may prescribe; absent: all */
  allowAntibiotic?: number[] | undefined;
}

interface EditorOptions<Form> extends OrderEditorOptions {
  /** the editor's own copy; that of a new form has no lines yet */
  formDetail: Form;
}

export interface PrescriptionEditorOptions<Form extends PrescriptionWesternForm> extends EditorOptions<Form> {
  type: MedicineAddType.western | MedicineAddType.infusion | MedicineAddType.chinese;
  title: string;
  /**
   * A copy of the sheet, for calculating prices. The opener takes over what the editor adds to it about the patient and
   * the person who fetches controlled medicines.
   */
  outpatientSheetDetail: OutpatientInvoiceDetail;
  /** the line of `formDetail` that is in view when the editor opens */
  currentFocusItem?: PrescriptionFormItem | undefined;
  /** lines can ask for a skin test */
  showAstCheck?: boolean | undefined;
  /** Whether the herbs are sold without a consultation, so that no doctor's habits apply. */
  isSale?: boolean | undefined;
  /** false if the kind of pharmacy can't be changed */
  ableChangePharmacyType?: boolean | undefined;
  /** Hides the processing, for which the opener asks itself, and the templates. */
  isHideProcessInfo?: boolean | undefined;
  /** The way back reads "取消". */
  hasCancelText?: boolean | undefined;
  /** Hides the delivery, for which the opener asks itself. */
  isHideExpressInfo?: boolean | undefined;
  /** Whether the search field gets the focus. By default it does unless `currentFocusItem` is given. */
  autoFocus?: boolean | undefined;
}

export interface ExternalEditorOptions extends EditorOptions<PrescriptionExternalForm> {
  /** A copy, as for other prescriptions. */
  outpatientDetail: OutpatientInvoiceDetail;
  /** the line of `formDetail` that is in view when the editor opens */
  currentFocusItem?: PrescriptionFormItem | undefined;
}

export interface ProductEditorOptions extends OrderEditorOptions {
  params: MedicineUsageParams;
  detailData: OutpatientInvoiceDetail;
}

export interface TemplateSearchOptions {
  templateType: OutpatientTemplateType;
  ableUseAirPharmacy: boolean;
  /** only templates with prescriptions of this kind */
  filterType?: "western" | "infusion" | "chinese" | "external";
}

/** How an earlier visit can be used for the present one. */
export interface HistoryOptions {
  /** which history is shown; by default the visits */
  type?: OutpatientHistoryPagType;
  patient: Patient;
  /** Nothing can be copied, because no sheet is open. */
  viewOnly?: boolean;
  revisitStatusName?: string;
  disableAddPrescription?: boolean;
  disableUpdateMedicalRecord?: boolean;
}

export interface AppointmentOptions {
  patient?: Patient | undefined;
  doctorId?: string | undefined;
  departmentId?: string | undefined;
  /** ids of doctors */
  assistantList: string[];
}

/**
 * The pages and dialogs that the consultation sheet opens beside those of the medical record. Each answers nothing when
 * it is closed. They load with their first use.
 */
export const sheetPages = {
  /** Answers the edited form. */
  prescription: <Form extends PrescriptionWesternForm>(
    options: PrescriptionEditorOptions<Form>,
  ): Promise<Form | undefined> =>
    openLate(
      () => import("../../prescription-editor/page/base-medicine-add-page"),
      ({ BaseMedicineAddPage }) => BaseMedicineAddPage.show(options),
    ),
  /** Answers the edited form. */
  externalTreatment: (options: ExternalEditorOptions): Promise<PrescriptionExternalForm | undefined> =>
    openLate(
      () => import("../../external-treatment/medicine-external-add-page"),
      ({ MedicineExternalAddPage }) => MedicineExternalAddPage.show(options),
    ),
  /** Asks for the details that a controlled medicine requires: of the patient, and of the person who fetches it. */
  narcoticInfo: (options: NarcoticInfoOptions): Promise<NarcoticInfo | undefined> =>
    openLate(
      () => import("../../narcotic-info/jing-ma-prescription-required-page"),
      ({ JingMaPrescriptionRequiredPage }) => JingMaPrescriptionRequiredPage.show(options),
    ),
  products: (options: ProductEditorOptions): Promise<MedicineUsageInput | undefined> =>
    openLate(
      () => import("../../product-add-page/page/new-product-add-page"),
      ({ NewProductAddPage }) => NewProductAddPage.show(options),
    ),
  /** Answers the chosen forms. */
  template: (options: TemplateSearchOptions): Promise<PrescriptionTemplateInfo | undefined> =>
    openLate(
      () => import("../../prescription-template/outpatient-prescription-template-search-dialog"),
      ({ OutpatientPrescriptionTemplateSearchDialog }) => OutpatientPrescriptionTemplateSearchDialog.show(options),
    ),
  history: (options: HistoryOptions): Promise<OutpatientHistoryDialogResult | undefined> =>
    openLate(
      () => import("../../visit-history/outpatient-history-page"),
      ({ OutpatientHistoryPage }) =>
        OutpatientHistoryPage.show({ type: OutpatientHistoryPagType.visitHistory, ...options }),
    ),
  /** Answers the sheet with its question sheets as they are now. */
  questionSheet: (options: {
    sheetId: string;
    outpatientSheetDetail: OutpatientInvoiceDetail;
    begunAnswers: BegunAnswers;
    viewOnly: boolean;
  }): Promise<OutpatientInvoiceDetail | undefined> =>
    openLate(
      () => import("../../question-sheet/outpatient-question-sheet-detail-page"),
      ({ OutpatientQuestionSheetDetailPage }) => OutpatientQuestionSheetDetailPage.show(options),
    ),
  /** The doctor chooses a questionnaire and fills it in. */
  newQuestionSheet: (
    sheet: OutpatientInvoiceDetail,
    begunAnswers: BegunAnswers,
  ): Promise<OutpatientInvoiceDetail | undefined> =>
    openLate(
      () => import("../../question-sheet/add-question-sheet"),
      ({ addQuestionSheet }) => addQuestionSheet(sheet, begunAnswers),
    ),
  report: (options: { examinationSheetId: string; type?: number | undefined }): Promise<unknown> =>
    openLate(
      () => import("../../examination-report/ophthalmic-report"),
      ({ OphthalmicReport }) => OphthalmicReport.show(options),
    ),
  repeatAppointment: (options: AppointmentOptions): Promise<unknown> => {
    const props = { ...options, source: RegistrationPageSourceType.again };
    const load = () => import("@/registration/sheet/dentistry-invoice-page");
    return KIVNavigator.navigateToPage(latePage(load, "DentistryInvoicePage", props));
  },
  /** Shows what the prescription review has found. */
  review: (found: OutpatientInvoiceVerifyRsp | undefined): Promise<unknown> =>
    openLate(
      () => import("../dialogs/outpatient-ai-verify-dialog"),
      ({ OutpatientAiVerifyDialog }) => OutpatientAiVerifyDialog.show(found),
    ),
  confirmSignature: (options: SignatureOptions): Promise<DialogIndex | undefined> =>
    openLate(
      () => import("../dialogs/outpatient-confirm-modify-dialog"),
      ({ OutpatientConfirmModifyDialog }) => OutpatientConfirmModifyDialog.show(options),
    ),
  /** Answers the sheet with the bargained prices. */
  chargePreview: (options: FeePreviewOptions): Promise<OutpatientInvoiceDetail | undefined> =>
    openLate(
      () => import("../dialogs/outpatient-single-bargain-dialog"),
      ({ createOutpatientSingleBargainDialog }) => createOutpatientSingleBargainDialog(options),
    ),
};
