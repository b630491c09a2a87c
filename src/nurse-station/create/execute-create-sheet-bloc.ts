/*
 * Keeps the one sheet that is being edited, with its patient, doctor, diagnosis and price.
 * Handlers change innerState and its sheet in place, and update then emits a clone for the page. A
 * change that affects prices goes through linesChanged to a trigger, whose calculation is written
 * back into the same sheet. Slow answers about people are checked against the current sheet or
 * dropped, because the nurse can go on editing meanwhile.
 */
import { catchError, defer, EMPTY, map, of, Subject, switchMap } from "rxjs";
import { StringUtils } from "@/base-ui/utils/string-utils";
import { actionEvent, Bloc } from "@/bloc/bloc";
import { latestOnly } from "@/bloc/latest-only";
import { ChargeCalculateRspData } from "@/charge/data/charge-calculation";
import { TherapySheet } from "@/charge/data/charge-records";
import { changeSheetPatient } from "@/charge/data/sheet-patient";
import type { ChosenEmployee } from "@/charge/employee-search/employee-search-page";
import { calculatingPrice, syncChargeInvoiceDetail } from "@/charge/utils/sheet-calculation";
import type { Patient } from "@/data/patient/patient";
import { ShebaoAgent } from "@/data/shebao/shebao-agent";
import { OutpatientAgent } from "@/outpatient/data/outpatient-agent";
import type { RegistrationChargeInvoiceDetailData } from "@/registration/data/registration-records";
import * as events from "./create-events";
import { State } from "./create-state";

/** The base of the other parts of the BLoC: the sheet, its people and its price. */
export abstract class ExecuteCreateSheetBloc extends Bloc<State> {
  /**
   * The working state, which isn't emitted itself. Clones are shallow, so they share the sheet
   * with it.
   */
  protected readonly innerState = new State();
  private readonly _calculateTrigger = new Subject<void>();
  protected readonly _getHistoryListTrigger = new Subject<void>();

  constructor() {
    super();
    this._calculateTrigger
      // changes made together lead to one calculation, and answers to former ones are dropped
      .pipe(latestOnly(() => this.prices()))
      .subscribe(({ rsp, error }) => {
        // A failed calculation has no rsp: the sheet keeps its former amounts and only
        // calculateError tells of it.
        if (rsp) syncChargeInvoiceDetail(this.sheet, rsp);
        this.update({ calculating: false, calculateError: error });
      })
      .addToDisposableBag(this);
    this._getHistoryListTrigger
      .pipe(
        switchMap(() => {
          // A patient without an id has no history to load. The trigger still matters then,
          // because switchMap drops the request for the former patient, whose count would
          // otherwise appear here.
          const { id } = this.sheet.patient ?? {};
          return id ? OutpatientAgent.getOutpatientHistoryList(id).catchIgnore() : EMPTY;
        }),
      )
      .subscribe((history) => history && this.update({ diagnoseCount: history.totalCount }))
      .addToDisposableBag(this);
  }

  initialState(): State {
    return this.innerState.clone();
  }

  /**
   * Requires a loaded sheet; the assertion only satisfies the compiler, so before that this is
   * undefined.
   */
  protected get sheet(): RegistrationChargeInvoiceDetailData {
    return this.innerState.detailData!;
  }

  /**
   * Without an argument it just emits the present state, which publishes changes made directly to
   * innerState or the sheet.
   */
  protected update(change: Partial<State> = {}): void {
    this.emitState(Object.assign(this.innerState, change).clone());
  }

  /** Call it after changes that don't affect prices. */
  protected changed(): void {
    this.update({ hasChanged: true });
  }

  // ------------------------------------------------------------ what the sheet costs

  /**
   * Call it after changes that affect prices. It removes the chosen points and the requested total, which were for the
   * former sheet.
   */
  protected linesChanged(): void {
    const { sheet } = this;
    sheet.markPatientPointsInfoChecked(false);
    if (sheet.chargeSheetSummary) sheet.chargeSheetSummary.expectedTotalPrice__ = undefined;
    // Needs no update of its own, because requestCalculatePrice emits the state.
    this.innerState.hasChanged = true;
    this.requestCalculatePrice();
  }

  requestCalculatePrice(): void {
    // Comes before the trigger: an answer that arrived at once would otherwise be followed by
    // calculating: true, and the flag would stay set.
    this.update({ calculating: true, calculateError: undefined });
    this._calculateTrigger.next();
  }

  private prices() {
    // without lines there is nothing to calculate
    const hasLines = this.innerState.items.length > 0;
    // defer turns an exception thrown while the request is built into an error of the stream.
    // catchError then makes it a value, so one failure doesn't end the subscription and later
    // changes are still calculated.
    return defer(() => (hasLines ? calculatingPrice(this.sheet) : of(new ChargeCalculateRspData()))).pipe(
      map((rsp) => ({ rsp, error: undefined })),
      catchError((error: unknown) => of({ rsp: undefined, error })),
    );
  }

  // ------------------------------------------------------------ people

  requestUpdatePatient(patient: Patient): Promise<void> {
    return this.dispatch(new events._EventUpdatePatient(patient));
  }
  requestUpdateDoctor(doctor: ChosenEmployee): Promise<void> {
    return this.dispatch(new events._EventUpdateDoctor(doctor));
  }
  requestUpdateDiagnosis(diagnosis: string): Promise<void> {
    return this.dispatch(new events._EventUpdateDiagnosis(diagnosis));
  }

  @actionEvent(events._EventUpdatePatient)
  protected _mapEventUpdatePatient({ patient }: events._EventUpdatePatient): void {
    const { sheet } = this;
    // A sheet without a patient counts as having another one. With the same id only the patient's
    // details are replaced, and the price stays.
    const isOther = sheet.patient?.id !== patient.id;
    if (isOther) {
      // another patient has other visits, cards and prices
      changeSheetPatient(sheet, patient);
      this.innerState.diagnoseCount = undefined;
      this.linesChanged();
    } else {
      sheet.patient = patient;
      this.changed();
    }
    this._getHistoryListTrigger.next();
  }

  private get therapySheet(): TherapySheet {
    this.sheet.therapySheet ??= new TherapySheet();
    return this.sheet.therapySheet;
  }

  @actionEvent(events._EventUpdateDoctor)
  protected async _mapEventUpdateDoctor({ doctor }: events._EventUpdateDoctor): Promise<void> {
    const { id: doctorId, name: doctorName, departmentId, departmentName } = doctor;
    Object.assign(this.therapySheet, { doctorId, doctorName, departmentId, departmentName });
    // the right to order antibiotics depends on the doctor
    this.innerState.currentDoctorDetailInfo = undefined;
    this.changed();
    await this.loadDoctor();
  }

  /** Loads the doctor's titles, which are only needed if the clinic limits who may order antibiotics. */
  protected async loadDoctor(): Promise<void> {
    const { doctorId } = this.sheet.therapySheet ?? {};
    // Without a doctor or a limit the titles aren't requested, and currentDoctorDetailInfo stays
    // as it was.
    if (!doctorId || !this.innerState.antimicrobialDrugConfig?.isOpenAntimicrobialDrug) return;
    const currentDoctorDetailInfo = await OutpatientAgent.getClinicEmployeesList(doctorId).catchIgnore();
    // If the nurse chose another doctor while this was loading, the answer belongs to the former
    // one and is dropped.
    if (doctorId === this.therapySheet.doctorId) this.update({ currentDoctorDetailInfo });
  }

  @actionEvent(events._EventUpdateDiagnosis)
  protected async _mapEventUpdateDiagnosis({ diagnosis }: events._EventUpdateDiagnosis): Promise<void> {
    // The former codes are removed together with the former text, so they can't remain beside a
    // new diagnosis if the query fails.
    Object.assign(this.therapySheet, { diagnosis, diagnosisInfos: [] });
    this.changed();
    // the input page joins the names that were chosen
    const names = StringUtils.splitStringWithDiagnosis(diagnosis).flatMap((text) =>
      text.split(StringUtils.specialComma),
    );
    if (names.length === 0) return;
    const asked = names.map((name) => ({ name, code: "", hint: "", type: 0 }));
    const { diagnosisInfos = [] } = (await ShebaoAgent.getDiseasesQueryList(asked).catchIgnore()) ?? {};
    // Codes are only stored if the text is still the one they were asked for.
    if (diagnosis === this.therapySheet.diagnosis) this.therapySheet.diagnosisInfos = diagnosisInfos;
  }
}
