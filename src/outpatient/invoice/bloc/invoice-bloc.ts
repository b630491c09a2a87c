import { Toast } from "@/base-ui/toast/toast";
import { handlersOf } from "@/bloc/bloc";
import { DeferredUpdateBloc } from "@/bloc/working-state-bloc";
import type { HospitalRegisterDetail } from "@/data/hospital/hospital-records";
import type { OutpatientConfig } from "@/data/medical-record/field-config";
import type { DentistryMedicalRecordItem, DiagnosisInfo } from "@/data/medical-record/record-parts";
import type { Patient, PatientGuardianDetail } from "@/data/patient/patient";
import type {
  PrescriptionChineseForm,
  PrescriptionExternalForm,
  PrescriptionFormItem,
  PrescriptionWesternForm,
} from "@/outpatient/data/prescription/prescription-forms";
import type { VerifyItemDetail } from "@/outpatient/data/prescription/prescription-review";
import type { PrescriptionTemplate } from "@/outpatient/data/prescription/prescription-templates";
import { untouchedVisits } from "../../data/untouched-visits";
import { Attachments } from "./attachments";
import { EarlierVisits } from "./earlier-visits";
import * as events from "./invoice-events";
import { hasChargedForm, type State } from "./invoice-state";
import { Leaving } from "./leaving";
import { OpenVisit } from "./open-visit";
import { OthersChanges } from "./others-changes";
import { PatientAndDoctor } from "./patient-and-doctor";
import { PrescriptionEditing } from "./prescription-editing";
import { ProductsAndTemplates } from "./products-and-templates";
import { RecordEditing } from "./record-editing";
import { takeDiagnosis } from "./record-sections";
import { RegularFee } from "./regular-fee";
import { type InvoiceOptions, SheetOpening } from "./sheet-opening";
import { SheetReview } from "./sheet-review";
import { deleteIfEmpty } from "./sheet-versions";
import { SkinTestResults } from "./skin-test-results";
import { VisitDraft } from "./visit-draft";
import { VisitEnd } from "./visit-end";
import { VisitFees } from "./visit-fees";
import { VisitPeople } from "./visit-people";

export { ScrollToFocusItemState, State } from "./invoice-state";
export type { InvoiceOptions } from "./sheet-opening";

type Row<Value = string> = DentistryMedicalRecordItem<Value>;

/**
 * The doctor's consultation sheet, from the moment it is opened until the visit ends or the page is left. It has what
 * the page can ask for, and who may ask it when. What then happens is in one class for each subject, listed below.
 */
export class OutPatientInvoicePageBloc extends DeferredUpdateBloc<State> {
  private readonly visit = new OpenVisit(this);
  protected readonly innerState = this.visit.state;
  private readonly fee = new RegularFee(this.visit);
  private readonly people = new VisitPeople(this.visit, this.fee);
  private readonly draft = new VisitDraft(this.visit);
  private readonly others = new OthersChanges(this.visit);
  /** for what the page itself opens */
  readonly whileWriting = this.draft.whileWriting;

  constructor(private readonly options: InvoiceOptions = {}) {
    super();
    new SkinTestResults(this.visit, this.state);
    this.requestLoad();
  }

  override createEventHandlers() {
    const { visit, draft, people, fee, others } = this;
    const subjects = [
      new SheetOpening(visit, fee, this.options),
      new PatientAndDoctor(visit, people, fee),
      new RecordEditing(visit, draft),
      new Attachments(visit, draft),
      new EarlierVisits(visit),
      new PrescriptionEditing(visit, draft, people),
      new ProductsAndTemplates(visit, draft),
      new SheetReview(visit),
      new VisitFees(visit, fee, draft),
      new VisitEnd(visit, draft, people, fee, others),
      new Leaving(visit, draft),
    ];
    return handlersOf(...subjects);
  }

  /** edited since it was loaded or stored */
  get hasChanged(): boolean {
    return this.visit.hasChanged;
  }

  override get hasUnsavedWork(): boolean {
    return this.draft.lacksChanges;
  }

  /** Saves the draft however the page is closed, and tells the doctor if that fails. */
  override dispose(): void {
    const { outpatientId = "" } = this.options;
    if (untouchedVisits.delete(outpatientId)) void deleteIfEmpty(outpatientId).catchIgnore();
    this.draft.save(true).catch(() => Toast.show("草稿保存失败", { warning: true }));
    super.dispose();
  }

  // ------------------------------------------------------------ the sheet

  /** Loads the page, also for another try after a failure. */
  requestLoad(): void {
    this.visit.request(new events._EventInit());
  }
  /** Loads the sheet again. With `needConform`, it asks first if there are unsaved changes. */
  requestFreshInit(needConform = false): void {
    this.visit.request(new events._EventFreshInit(needConform));
  }
  requestChangeSetting(config: OutpatientConfig): void {
    this.visit.request(new events._EventChangeSetting(config));
  }

  /** Takes a finished sheet back into editing. */
  requestModifyTap(): Promise<void> {
    return this.dispatch(new events._EventModifyTap());
  }
  /** Leaves the page; a visit that has begun stays as a draft. */
  requestBack(): void {
    this.visit.request(new events._EventBack());
  }
  /** Ends the visit. While the bill is being paid, only the medical record is stored. */
  submitChanges(): void {
    const { notLockingIsEditing, orderIsLocking, canEditMedical } = this.innerState;
    if (!notLockingIsEditing) return;
    const isRecordOnly = orderIsLocking && canEditMedical;
    this.visit.request(isRecordOnly ? new events._EventSaveMedical() : new events._EventFinishTap());
  }
  /** Stores what an assistant has asked the patient; the patient goes on waiting for the doctor. */
  requestPreOutpatient(): void {
    if (this.innerState.notLockingIsEditing && this.visit.sheet.isWaitVisit && this.visit.sheet.patientOrderId)
      this.visit.request(new events._EventPreOutpatient());
  }
  /** Takes back what was stored before the doctor saw the patient. */
  requestPreOutpatientCancel(): void {
    if (this.innerState.notLockingIsEditing && this.innerState.hasPreDiagnosis)
      this.visit.request(new events._EventPreOutpatientCancel());
  }
  requestDeleteOutpatient(): void {
    if (this.innerState.notLockingIsEditing && this.visit.sheet.isWaitVisit)
      this.visit.request(new events._EventDeleteOutpatient());
  }
  requestDeleteDraft(): void {
    this.visit.request(new events._EventDeleteDraft());
  }

  // ------------------------------------------------------------ patient, doctor and fee

  requestEditPatientInfo(patient: Patient, oldPatient?: Patient): void {
    this.editSheet(new events._EventEditPatientInfo(patient, oldPatient));
  }
  requestClearPatient(): void {
    this.editSheet(new events._EventClearPatient());
  }
  requestModifyPatientGuardianDetail(value: PatientGuardianDetail): void {
    this.editSheet(new events._EventModifyPatientGuardianDetail(value));
  }
  requestSelectDoctor(): void {
    this.editSheet(new events._EventSelectDoctor());
  }
  requestModifyRevisitStatus(): void {
    this.editSheet(new events._EventModifyRevisitStatus());
  }
  requestModifyRevisitStatusAndCategories(): void {
    this.editSheet(new events._EventModifyRevisitStatusAndCategories());
  }
  requestUpdateRegistrationFee(fee: number | undefined): void {
    this.fee.request(fee);
  }
  requestUpdateClinicType(info: HospitalRegisterDetail | undefined): void {
    this.visit.request(new events._EventUpdateClinicType(info));
  }
  requestRepeatAppointment(options: Partial<events._EventRepeatAppointment>): void {
    this.visit.request(new events._EventRepeatAppointment(options));
  }

  // ------------------------------------------------------------ the medical record

  /** Writes a suggested diagnosis into the record. */
  requestTakeDiagnosis(name: string): void {
    if (!this.visit.canEditRecord) return;
    takeDiagnosis(this.visit.medicalRecord, name);
    this.visit.recordChanged();
  }

  saveChiefComplaintInfo(): void {
    this.editSection(new events._EventSaveChiefComplaintInfo());
  }
  requestChangeOnsetTimeInfo(): void {
    this.editSection(new events._EventChangeOnsetTimeInfo());
  }
  savePresentHistoryInfo(): void {
    this.editSection(new events._EventSavePresentHistoryInfo());
  }
  savePastHistoryInfo(): void {
    this.editSection(new events._EventSavePastHistoryInfo());
  }
  saveAllergicHistoryInfo(): void {
    this.editSection(new events._EventSaveAllergicHistoryInfo());
  }
  savePersonalHistoryInfo(): void {
    this.editSection(new events._EventPersonalHistoryInfo());
  }
  requestSaveFamilyHistoryInfo(): void {
    this.editSection(new events._EventSaveFamilyHistoryInfo());
  }
  saveObstetricalHistoryInfo(): void {
    this.editSection(new events._EventSaveObstetricalHistoryInfo());
  }
  requestSaveEpidemiologicalHistoryInfo(): void {
    this.editSection(new events._EventSaveEpidemiologicalHistoryInfo());
  }
  savePhysicalExaminationInfo(): void {
    this.editSection(new events._EventSavePhysicalExaminationInfo());
  }
  saveChineseExaminationInfo(): void {
    this.editSection(new events._EventSaveChineseExaminationInfo());
  }
  saveTongueInfo(): void {
    this.editSection(new events._EventSaveTongueInfo());
  }
  savePulseInfo(): void {
    this.editSection(new events._EventSavePulseInfo());
  }
  saveOralExaminationInfo(): void {
    this.editSection(new events._EventSaveDefaultOralExaminationInfo());
  }
  saveDiagnosisInfo(): void {
    this.editSection(new events._EventSaveDiagnosisInfo());
  }
  saveSyndromeInfo(): void {
    this.editSection(new events._EventSaveSyndromeInfo());
  }
  saveTherapyInfo(): void {
    this.editSection(new events._EventSaveTherapyInfo());
  }
  saveSyndromeTreatmentInfo(): void {
    this.editSection(new events._EventSaveSyndromeTreatmentInfo());
  }
  saveChinesePrescriptionInfo(): void {
    this.editSection(new events._EventSaveChinesePrescriptionInfo());
  }
  savePrognosisInfo(): void {
    this.editSection(new events._EventSavePrognosisInfo());
  }
  requestUpdateDoctorAdvices(): void {
    this.editSection(new events._EventUpdateDoctorAdvices());
  }

  // These sections consist of rows. Without arguments, a new row is added.

  requestSaveDentistryDiagnosisInfo(item?: Row<DiagnosisInfo[]>, index?: number): void {
    this.editSection(new events._EventSaveDentistryDiagnosisInfo(item, index));
  }
  requestSaveOralExaminationInfo(item?: Row, index?: number): void {
    this.editSection(new events._EventSaveOralExaminationInfo(item, index));
  }
  requestSaveTreatmentPlansInfo(item?: Row, index?: number): void {
    this.editSection(new events._EventSaveTreatmentPlansInfo(item, index));
  }
  requestSaveDisposalsInfo(item?: Row, index?: number): void {
    this.editSection(new events._EventSaveDisposalsInfo(item, index));
  }
  /** Results come in after the visit: they can be added also when the rest of the record can't be changed any more. */
  requestSaveAuxiliaryExaminationInfo(item?: Row, index?: number): void {
    if (this.innerState.notLockingIsEditing && this.innerState.allowEditMedicalRecord)
      this.visit.request(new events._EventSaveAuxiliaryExaminationInfo(item, index));
  }

  // ------------------------------------------------------------ prescriptions and products

  requestAddPrescriptionWestern(): void {
    this.addPrescription(new events._EventAddPrescriptionWestern());
  }
  requestAddPrescriptionChinese(): void {
    this.addPrescription(new events._EventAddPrescriptionChinese());
  }
  requestAddPrescriptionInfusion(): void {
    this.addPrescription(new events._EventAddPrescriptionInfusion());
  }
  requestAddPrescriptionExternal(): void {
    this.addPrescription(new events._EventAddPrescriptionExternal());
  }
  /** Adds the prescriptions of a template. Without one, the doctor chooses it. */
  requestInvoiceTemplate(template?: PrescriptionTemplate): void {
    this.addPrescription(new events._EventInvoiceTemplate(template));
  }
  /** Lets the doctor choose a template of treatments and examinations, and adds them. */
  requestAddMedicalRecordTemplate(): void {
    this.addPrescription(new events._EventAddMedicalRecordTemplate());
  }

  requestModifyWesternMedicine(
    form: PrescriptionWesternForm,
    item?: PrescriptionFormItem,
    showAstCheck?: boolean,
  ): void {
    this.editForm(form, new events._EventModifyWesternMedicine(form, item, showAstCheck));
  }
  requestModifyChineseMedicine(form: PrescriptionChineseForm, item?: PrescriptionFormItem): void {
    this.editForm(form, new events._EventModifyChineseMedicine(form, item));
  }
  requestModifyInfusionMedicine(form: PrescriptionWesternForm, item?: PrescriptionFormItem): void {
    this.editForm(form, new events._EventModifyInfusionMedicine(form, item));
  }
  requestModifyExternalMedicine(form: PrescriptionExternalForm, item?: PrescriptionFormItem): void {
    this.editForm(form, new events._EventModifyExternalMedicine(form, item));
  }
  requestDeletePrescription(form: PrescriptionWesternForm): void {
    this.editForm(form, new events._EventDeletePrescription(form));
  }
  /** Gives a prescription the type that its controlled medicines need. */
  requestChangePrescriptionType(detail: VerifyItemDetail): void {
    if (this.visit.canEditOrders) this.visit.request(new events._EventChangePrescriptionType(detail));
  }

  /** Opens the products at the tapped line, or to add one. */
  requestAddProduct({ item, fromAddBtn }: { item?: PrescriptionFormItem; fromAddBtn?: boolean } = {}): void {
    if (!this.visit.canEditOrders) return;
    if (this.innerState.disableAddPrescription) {
      const forms = this.visit.sheet.productForms;
      if (fromAddBtn || hasChargedForm(forms) || !forms) return;
    }
    this.visit.request(new events._EventAddProductInfo(item));
  }

  requestViewAiVerifyResult(): void {
    this.visit.request(new events._EventViewAiVerifyResult());
  }
  /** Shows what the review has found. `confirmSign`: there are risks for which the doctor still has to sign. */
  requestViewAiVerifyDoubleSignResult(confirmSign: boolean): void {
    this.visit.request(new events._EventViewVerifyDoubleSignResult(confirmSign));
  }

  // ------------------------------------------------------------ what stands beside them

  /** Shows the patient's earlier visits, to take over what was written or prescribed. */
  requestNavToHistoryDialog(): void {
    this.visit.request(new events._EventNavToHistoryDialog());
  }
  requestAddImage(): void {
    if (this.innerState.allowEditMedicalRecord) this.editSheet(new events._EventAddImage());
  }
  requestRemoveImage(index: number): void {
    if (this.innerState.allowEditMedicalRecord) this.editSheet(new events._EventRemoveImage(index));
  }
  /** Asks whether to add a picture or a question sheet. */
  requestAddAttachment(): void {
    if (this.innerState.allowEditMedicalRecord) this.editSheet(new events._EventAddAttachment());
  }
  requestAddQuestionSheet(): void {
    this.editSheet(new events._EventAddQuestionSheet());
  }
  requestModifyQuestionSheet(id: string): void {
    this.visit.request(new events._EventModifyQuestionSheet(id));
  }
  requestViewReportDetail(examinationSheetId: string | undefined, type?: number): void {
    this.visit.request(new events._EventViewReportDetail(examinationSheetId, type));
  }
  requestShowInfectiousDiseasesDetail(): void {
    this.visit.request(new events._EventShowInfectiousDiseasesDetail());
  }

  requestChargePreview(): void {
    this.visit.request(new events._EventChargePreview());
  }
  requestPushOrderToPatient(chargeSheetId: string | undefined): void {
    this.visit.request(new events._EventPushOrderToPatient(chargeSheetId));
  }
  requestCheckExpressInfo(formId: string | undefined, companyInfo?: { name?: string }): void {
    this.visit.request(new events._EventCheckExpressInfo(formId, companyInfo));
  }

  // ------------------------------------------------------------ who may do it

  private editSheet(event: events._Event): void {
    if (this.innerState.notLockingIsEditing) this.visit.request(event);
  }

  private editSection(event: events._EventSaveSection): void {
    if (this.visit.canEditRecord) this.visit.request(event);
  }

  private addPrescription(event: events._Event): void {
    if (this.visit.canEditOrders && !this.innerState.disableAddPrescription) this.visit.request(event);
  }

  private editForm(form: PrescriptionWesternForm, event: events._Event): void {
    if (this.visit.canEdit(form)) this.visit.request(event);
  }
}
