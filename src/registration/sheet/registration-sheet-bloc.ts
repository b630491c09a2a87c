import { catchError, EMPTY, type Observable, Subject, switchMap, timer } from "rxjs";
import { errorSummary } from "@/base-business/error-text";
import { DialogIndex, showConfirmDialog, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { OneRequest } from "@/base-ui/toast/one-request";
import { DeferredUpdateBloc } from "@/bloc/working-state-bloc";
import { calculatingPrice, syncChargeInvoiceDetail } from "@/charge/utils/sheet-calculation";
import { KIVApiError } from "@/net/api-errors";
import { OutpatientAgent } from "@/outpatient/data/outpatient-agent";
import { RegistrationAgent } from "../data/registration-agent";
import { DEFAULT_DOCTOR_ID } from "../data/registration-codes";
import { RegistrationFormItem } from "../data/registration-records";
import { State } from "./registration-sheet-state";
import { payOf, regularFee, setFee } from "./sheet-fee";

/** milliseconds */
const betweenKeys = 200;

/** The sheet at hand, and what the service is asked for whenever it changes: its fee, and the next free place. */
export abstract class RegistrationSheetBloc extends DeferredUpdateBloc<State> {
  protected readonly innerState = new State();
  protected readonly slowStep = new OneRequest();
  private readonly _calculatePriceTrigger = new Subject<void>();
  private readonly _termsTrigger = new Subject<void>();
  private readonly _orderNoTrigger = new Subject<void>();

  /** It still is that of the doctor, department or patient before. */
  private isFeeOutdated = false;

  constructor() {
    super();
    this.latestOnly(this._calculatePriceTrigger, () => this.calculatePrice(), betweenKeys);
    this.latestOnly(this._termsTrigger, () => this.loadTerms());
    this.latestOnly(this._orderNoTrigger, () => this.offerPlace());
  }

  /** An answer that an edit has overtaken is dropped: each worker answers with what takes it over. */
  private latestOnly<T>(trigger: Observable<T>, work: (request: T) => Promise<() => void>, patience = 0): void {
    trigger
      .pipe(
        switchMap((request) =>
          timer(patience).pipe(
            switchMap(() => work(request)),
            catchError(() => EMPTY),
          ),
        ),
      )
      .subscribe((apply) => {
        apply();
        this.update();
      })
      .addToDisposableBag(this);
  }

  protected get line(): RegistrationFormItem {
    return this.innerState.line;
  }

  protected changed(): void {
    this.innerState.hasChange = true;
    this.update();
  }

  /** Answers nothing when the service refuses: the user knows why. */
  protected async step<T>(message: string, call: () => Promise<T>): Promise<T | undefined> {
    try {
      return await this.slowStep.run(message, call);
    } catch (error) {
      if (!this.isDisposed) await showConfirmDialog("操作失败", errorSummary(error));
      return undefined;
    }
  }

  protected async confirms(title: string, text: string, positive: string): Promise<boolean> {
    return (await showQueryDialog(title, text, positive, "取消")) === DialogIndex.positive;
  }

  // ------------------------------------------------------------ the fee

  /** A failure leaves the fee as it was. */
  protected requestCalculatePrice(): void {
    if (!this.innerState.disabledEditCharge) this._calculatePriceTrigger.next();
  }

  private async calculatePrice(): Promise<() => void> {
    const { detail } = this.innerState;
    const { chargeSheet } = detail;
    if (!chargeSheet?.chargeForms?.length) return () => {};
    const rsp = await calculatingPrice(chargeSheet);
    return () => {
      if (detail.chargeSheet !== chargeSheet) return;
      syncChargeInvoiceDetail(chargeSheet, rsp);
      this.innerState.pay = payOf(chargeSheet);
    };
  }

  /** After another doctor, department or patient was chosen. */
  protected refreshTerms(isInit = false): void {
    this.isFeeOutdated = !isInit;
    this._termsTrigger.next();
  }

  /** Before saving: the last doctor's fee isn't stored because the next one's came late, or never. */
  protected async requireCurrentFee(): Promise<void> {
    if (this.isFeeOutdated) (await this.loadTerms())();
  }

  /** What the doctor's visits cost, and whether the patient has been here. A sheet just opened keeps what it says. */
  private async loadTerms(): Promise<() => void> {
    const { doctorId = DEFAULT_DOCTOR_ID, departmentId } = this.line;
    const patientId = this.innerState.detail.patient?.id;
    const [categories, revisit] = await Promise.all([
      RegistrationAgent.getRegistrationDoctorEnableCategories({ doctorId, departmentId }),
      patientId ? RegistrationAgent.getOutpatientRevisitStatus({ patientId, doctorId }).catchIgnore() : undefined,
    ]);
    return () => {
      const { innerState } = this;
      innerState.doctorRegistrationCategories = categories;
      innerState.outpatientRevisitStatusRsp = revisit;
      if (!this.isFeeOutdated) return;
      this.isFeeOutdated = false;
      innerState.detail.revisitStatus = revisit?.revisitStatus ?? innerState.detail.revisitStatus;
      this.takeRegularFee();
    };
  }

  /** The fee that belongs to the category and to the kind of visit. */
  protected takeRegularFee(): void {
    const { innerState, line } = this;
    const { detail, doctorRegistrationCategoriesList: rules, outpatientRevisitStatusRsp: revisit } = innerState;
    const rule = rules.find((one) => one.registrationCategory === (line.registrationCategory ?? 0)) ?? rules[0];
    if (!rule || !detail.chargeSheet || !innerState.canEdit || innerState.disabledEditCharge) return;
    line.registrationCategory = rule.registrationCategory ?? 0;
    const effectiveDays = rule.revisitedFeeCustomUseRule?.effectiveDays ?? 0;
    const reserveDate = line.reserveDate ?? new Date();
    const isLongAgo = revisit?.isFirstRevisitWithinDays({ reserveDate, effectiveDays }) ?? true;
    const fee = regularFee(rule, detail.revisitStatus, isLongAgo);
    setFee(detail.chargeSheet, fee);
    innerState.pay = { ...innerState.pay, fee, receivable: fee };
    this.requestCalculatePrice();
  }

  protected async countVisits(): Promise<void> {
    const { innerState } = this;
    const { detail } = innerState;
    const patientId = detail.patient?.id;
    innerState.diagnoseCount = undefined;
    if (!patientId || !innerState.canViewDiagnoseHistory) return;
    const visits = await OutpatientAgent.getOutpatientHistoryList(patientId, 0, 1).catchIgnore();
    if (detail !== innerState.detail || detail.patient?.id !== patientId) return;
    innerState.diagnoseCount = visits && (visits.totalCount ?? 0) + (innerState.disabledMR ? 0 : 1);
    this.update();
  }

  // ------------------------------------------------------------ the next free place

  /** Forgets the time, and looks for the next one where places are numbered. */
  protected resetRegistrationTime(): void {
    const { line, innerState } = this;
    Object.assign(line, {
      ...(!line.isReserved && { reserveDate: undefined }),
      ...{ reserveStart: undefined, reserveEnd: undefined, reserveTime: undefined },
      ...{ orderNo: undefined, orderNoStr: undefined, timeOfDay: undefined, isAdditional: undefined },
    });
    innerState.showStopDiagnose = false;
    this.calculateOrderNo();
  }

  protected calculateOrderNo(): void {
    const { line, innerState } = this;
    if (innerState.lacksDoctor) return;
    if (!innerState.isFlexibleMode && (!line.isReserved || line.reserveDate)) this._orderNoTrigger.next();
  }

  private async offerPlace(): Promise<() => void> {
    const { line, innerState } = this;
    const wish = Object.assign(new RegistrationFormItem(), line);
    try {
      const { orderNo, timeOfDay, reserveTime, isAdditional } = await RegistrationAgent.getDoctorOrderNo(wish, true);
      return () => {
        Object.assign(line, { orderNo, timeOfDay, reserveTime, isAdditional });
        innerState.showStopDiagnose = false;
      };
    } catch (error) {
      if (error instanceof KIVApiError && errorSummary(error).includes("无可用号源"))
        return () => {
          innerState.showStopDiagnose = true;
        };
      if (!this.isDisposed) void showConfirmDialog("提示", errorSummary(error));
      throw error;
    }
  }
}
