import { debounceTime, Subject, switchMap } from "rxjs";
import { PatientOrderLockType } from "@/base-business/online-message/patient-order-lock";
import { closePageOf, isOnTop } from "@/base-ui/navigator/close-page-of";
import { SureRequest } from "@/base-ui/toast/sure-request";
import type { BlocEvent } from "@/bloc/bloc";
import { latestOnly } from "@/bloc/latest-only";
import { newsOf } from "@/bloc/page-news";
import type { DeferredUpdateBloc } from "@/bloc/working-state-bloc";
import type { DisposableBag, DisposableLike } from "@/common-base-module/disposable";
import { MedicalRecord } from "@/data/medical-record/medical-record";
import { VisitLocks } from "@/data/patient-order/visit-locks";
import type { PrescriptionWesternForm } from "@/outpatient/data/prescription/prescription-forms";
import { CDSSAgent } from "@/outpatient/data/reference/cdss-agent";
import type { GetDiagnosisRspData } from "@/outpatient/data/reference/cdss-records";
import type { RegistrationRevisitStatus } from "@/registration/data/registration-codes";
import { userCenter } from "@/user-center/user-center";
import type { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import type { ClinicEmployeesInfo } from "../../data/employee-profile";
import { OutpatientAgent } from "../../data/outpatient-agent";
import type { BegunAnswers } from "../../data/question-sheet/question-sheet-records";
import { untouchedVisits } from "../../data/untouched-visits";
import { takePrices } from "../../orders/calculated-prices";
import { formsOf } from "../../utils/sheet-forms";
import { suggestDiagnoses } from "./diagnosis-suggestions";
import { ScrollToFocusItemState, State } from "./invoice-state";
import { StoredSheet } from "./stored-sheet";

/** `type` of a Chinese medical record */
const chineseRecord = 1;

/**
 * The visit whose sheet a page has open: its state, who may change it now, and what follows a change. All that the
 * subjects of the page know of each other.
 */
export class OpenVisit implements DisposableBag {
  readonly state = new State();
  /** edited since it was loaded or stored */
  hasChanged = false;
  /** The visit is just ending. */
  isFinishing = false;
  /** The page is closing, which takes a moment. */
  isLeaving = false;
  readonly stored = new StoredSheet();
  /** what the draft has brought back of questionnaires; each page takes its own */
  begunAnswers: BegunAnswers = {};
  readonly slowStep = new SureRequest(this);
  /** Fires with each change, for the draft. */
  readonly edits = new Subject<void>();
  /** Fires when whoever worked on the sheet or its bill has finished: it may be changed or paid now. */
  readonly freed = new Subject<void>();
  readonly locks = new VisitLocks((key, lock) => {
    const { outpatientLocking, orderIsLocking } = this.state;
    const { chargeSheet } = PatientOrderLockType;
    Object.assign(this.state, key === chargeSheet ? { chargeLockDetail: lock } : { lockDetail: lock });
    this.update();
    const isFree = outpatientLocking && !this.state.outpatientLocking;
    if (isFree && this.state.isEditing) void this.locks.take(PatientOrderLockType.outpatientSheet).catchIgnore();
    if (isFree || (orderIsLocking && !this.state.orderIsLocking)) this.freed.next();
  });
  private readonly suggestions = new Subject<void>();
  private readonly orderChanges = new Subject<void>();
  /** the sheet's doctor, kept because each editor needs his title */
  private prescriber: ClinicEmployeesInfo | undefined;

  constructor(private readonly page: DeferredUpdateBloc<State>) {
    this.addDisposable(this.locks);
    newsOf(this.suggestions)
      .pipe(
        debounceTime(500),
        switchMap(() => this.suggested()),
      )
      .subscribe((diagnoses) => {
        this.state.suggestedDiagnoses = diagnoses;
        this.update();
      })
      .addToDisposableBag(this);
    this.orderChanges
      .pipe(latestOnly(() => this.calculate(), 300))
      .subscribe((apply) => apply())
      .addToDisposableBag(this);
  }

  get sheet(): OutpatientInvoiceDetail {
    return this.state.detailData!;
  }

  get medicalRecord(): MedicalRecord {
    this.sheet.medicalRecord ??= new MedicalRecord();
    return this.sheet.medicalRecord;
  }

  // ------------------------------------------------------------ the page

  /** Has an event handled, without waiting for it. */
  request(event: BlocEvent): void {
    void this.page.dispatch(event);
  }

  update(): void {
    this.page.update();
  }

  scrollTo(focusItemKey: State["focusItemKey"]): void {
    this.state.focusItemKey = focusItemKey;
    this.page.emitState(ScrollToFocusItemState.fromState(this.state));
  }

  get isDisposed(): boolean {
    return this.page.isDisposed;
  }

  /** Whether no editor or question is open above the page. */
  get isOnTop(): boolean {
    return isOnTop(this.page);
  }

  /** Closes the page. */
  leave(result?: true): void {
    this.isLeaving = true;
    void closePageOf(this.page, result);
  }

  addDisposable(item: DisposableLike): void {
    this.page.addDisposable(item);
  }

  // ------------------------------------------------------------ who may change it

  /** The medical record can be changed. */
  get canEditRecord(): boolean {
    const { notLockingIsEditing, allowEditMedicalRecord, disableUpdateMedicalRecord } = this.state;
    return notLockingIsEditing && allowEditMedicalRecord && !disableUpdateMedicalRecord;
  }

  /** Whether prescriptions and products can be changed, which isn't possible while somebody works on the bill. */
  get canEditOrders(): boolean {
    return this.state.notLockingIsEditing && !this.state.orderIsLocking;
  }

  canEdit(form: PrescriptionWesternForm): boolean {
    return this.canEditOrders && this.state.isItemCanEdit(form.chargeStatus);
  }

  /** The levels of antibiotics that the sheet's doctor may prescribe; nothing where the clinic sets no limits. */
  async allowedAntibiotics(): Promise<number[] | undefined> {
    const config = this.state.antimicrobialDrugConfig;
    const { doctorId } = this.sheet;
    if (!config?.isOpenAntimicrobialDrug || !doctorId) return undefined;
    if (this.prescriber?.id !== doctorId)
      this.prescriber = await OutpatientAgent.getClinicEmployeesList(doctorId).catchIgnore();
    return config.checkDoctorUseAntimicrobialTypes(this.prescriber?.chainInfo?.practiceInfo);
  }

  /**
   * Locks the bill, so that the cashier waits for the doctor. A refusal is ignored: the page shows who works on the
   * bill.
   */
  lockBill(): void {
    void this.locks.take(PatientOrderLockType.chargeSheet).catchIgnore();
  }

  releaseLocks(): void {
    this.locks.release(PatientOrderLockType.outpatientSheet);
    this.locks.release(PatientOrderLockType.chargeSheet);
  }

  // ------------------------------------------------------------ what follows a change

  changed(): void {
    this.hasChanged = true;
    this.update();
    untouchedVisits.delete(this.sheet.id ?? "");
    this.edits.next();
  }

  /** The review also reads the record: allergies, diagnoses. Suggestions that couldn't be read come now. */
  recordChanged(): void {
    this.state.isMedicalChanged = true;
    this.changed();
    this.recheck();
    this.suggestAgain();
  }

  /** Call it after each change of the orders: the sheet is calculated and reviewed again. */
  ordersChanged(): void {
    this.changed();
    this.requestPrices();
    if (!this.sheet.isWaitVisit) this.lockBill();
  }

  /** A dentist's record has other fields for a first visit. */
  setRevisitStatus(status: RegistrationRevisitStatus): void {
    this.sheet.revisitStatus = status;
    if (this.state.outpatientConfig) this.state.outpatientConfig.revisit = status;
  }

  /** Calculates and reviews the sheet again although its orders are the same. */
  recheck(): void {
    if (formsOf(this.sheet).length > 0) this.requestPrices();
  }

  requestPrices(): void {
    this.orderChanges.next();
  }

  /** Call it when the sheet, the patient or the kind of record has changed: other diagnoses may suit. */
  suggestAgain(): void {
    this.suggestions.next();
  }

  private async calculate(): Promise<() => void> {
    const { sheet } = this;
    const [prices, review] = await Promise.allSettled([
      OutpatientAgent.chargeCalculate(sheet),
      CDSSAgent.outpatientVerify(sheet),
    ]);
    return () => {
      if (sheet !== this.sheet) return;
      if (prices.status === "fulfilled") takePrices(sheet, prices.value);
      this.state.calculateFailed = prices.status === "rejected" ? prices.reason : undefined;
      if (review.status === "fulfilled") this.state.aiVerify = review.value;
      this.update();
    };
  }

  /** The suggested diagnoses. None if the sheet is only read, nor for dentists, who diagnose tooth by tooth. */
  private async suggested(): Promise<GetDiagnosisRspData[]> {
    const { detailData, isEditing, outpatientConfig } = this.state;
    if (!detailData || !isEditing || userCenter.clinic?.isDentistryClinic) return [];
    return suggestDiagnoses(detailData, outpatientConfig?.medicalRecord?.type === chineseRecord);
  }
}
