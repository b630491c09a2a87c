import { merge, Subject } from "rxjs";
import { errorSummary, failedChange } from "@/base-business/error-text";
import { DialogIndex, showConfirmDialog, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { SureRequest } from "@/base-ui/toast/sure-request";
import { latestOnly } from "@/bloc/latest-only";
import { DeferredUpdateBloc } from "@/bloc/working-state-bloc";
import { calculatingPrice, syncChargeInvoiceDetail } from "@/charge/utils/sheet-calculation";
import { KIVApiError } from "@/net/api-errors";
import { OutpatientAgent } from "@/outpatient/data/outpatient-agent";
import { userCenter } from "@/user-center/user-center";
import { RegistrationAgent } from "../data/registration-agent";
import { DEFAULT_DOCTOR_ID } from "../data/registration-codes";
import { RegistrationFormItem } from "../data/registration-records";
import type { RegistrationDesignatedTimeScheduleInterval } from "../data/schedule-records";
import { payOf, pricesOf, regularFee, setFee } from "../data/sheet-fee";
import { type ChosenTime, visitTime } from "../data/visit-time";
import { State } from "./registration-sheet-state";

/** milliseconds to wait for further typing */
const betweenKeys = 200;

/**
 * The base of all parts of the registration. After changes it asks the service for the fee and for the next free place.
 */
export abstract class RegistrationSheetBloc extends DeferredUpdateBloc<State> {
  protected readonly innerState = new State();
  protected readonly slowStep = new SureRequest(this);
  private readonly _calculatePriceTrigger = new Subject<void>();
  private readonly _termsTrigger = new Subject<void>();
  private readonly _orderNoTrigger = new Subject<void>();

  /** Whether the fee still belongs to the former doctor, department or patient. */
  private isFeeOutdated = false;
  /** Whether the discounts have to be calculated again. */
  private isPriceOutdated = false;

  constructor() {
    super();
    // each request answers with a function that applies its answer
    merge(
      this._calculatePriceTrigger.pipe(latestOnly(() => this.calculatePrice(), betweenKeys)),
      this._termsTrigger.pipe(latestOnly(() => this.loadTerms())),
      this._orderNoTrigger.pipe(latestOnly(() => this.offerPlace())),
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

  /** Runs a request. If it fails, tells the user why and answers undefined. */
  protected step<T>(message: string, call: () => Promise<T>): Promise<T | undefined> {
    return this.telling(() => this.slowStep.run(message, call));
  }

  /** The same for what a dialog needs before it opens. */
  protected lookUp<T>(message: string, call: () => Promise<T>): Promise<T | undefined> {
    return this.telling(() => this.slowStep.load(message, call));
  }

  /** The same for changes that may safely be made twice. */
  protected async change<T>(message: string, call: () => Promise<T>): Promise<T | undefined> {
    return this.telling(() => this.slowStep.run(message, call), failedChange);
  }

  protected async telling<T>(
    step: () => Promise<T | undefined>,
    reason = (title: string, error: unknown) => [title, errorSummary(error)] as [string, string],
  ): Promise<T | undefined> {
    try {
      return await step();
    } catch (error) {
      if (!this.isDisposed) await showConfirmDialog(...reason("操作失败", error));
      return undefined;
    }
  }

  protected async confirms(title: string, text: string, positive: string, negative = "取消"): Promise<boolean> {
    return (await showQueryDialog(title, text, positive, negative)) === DialogIndex.positive;
  }

  // ------------------------------------------------------------ the fee

  /** Calculates the discounts. After a failure, the fee stays as it was. */
  protected requestCalculatePrice(): void {
    if (this.innerState.disabledEditCharge) return;
    this.isPriceOutdated = true;
    this._calculatePriceTrigger.next();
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
      this.isPriceOutdated = false;
    };
  }

  /** Call it after another doctor, department or patient was chosen. */
  protected refreshTerms(isInit = false): void {
    this.isFeeOutdated = !isInit;
    this._termsTrigger.next();
  }

  /** Makes sure before saving that the fee belongs to the current doctor. */
  protected async requireCurrentFee(): Promise<void> {
    if (this.isFeeOutdated) (await this.loadTerms())();
    if (this.isPriceOutdated) (await this.calculatePrice().catchIgnore())?.();
  }

  /**
   * Loads the doctor's fees, and whether it is the patient's first visit. A sheet that was just opened keeps its own.
   */
  private async loadTerms(): Promise<() => void> {
    const { doctorId = DEFAULT_DOCTOR_ID, departmentId = "" } = this.line;
    const { detail, currentSelectedDoctor: doctor } = this.innerState;
    const patientId = detail.patient?.id;
    const isAnybody = doctorId === DEFAULT_DOCTOR_ID;
    const hasPrices = !!doctor && !!pricesOf(doctor);
    const [ofDoctor, revisit, doctorFee] = await Promise.all([
      isAnybody ? undefined : RegistrationAgent.getRegistrationDoctorEnableCategories({ doctorId, departmentId }),
      patientId ? RegistrationAgent.getOutpatientRevisitStatus({ patientId, doctorId }).catchIgnore() : undefined,
      this.isFeeOutdated && !hasPrices
        ? RegistrationAgent.getRegistrationReturnVisitFee({ doctorId, departmentId }).catchIgnore()
        : undefined,
    ]);
    const ofClinic = ofDoctor ? undefined : await RegistrationAgent.getRegistrationDoctorEnableCategories();
    return () => {
      const { innerState } = this;
      Object.assign(innerState, {
        doctorRegistrationCategories: ofDoctor,
        clinicRegistrationCategories: ofClinic,
        outpatientRevisitStatusRsp: revisit,
        doctorFee,
      });
      if (!this.isFeeOutdated) return;
      this.isFeeOutdated = false;
      innerState.detail.revisitStatus = revisit?.revisitStatus ?? innerState.detail.revisitStatus;
      this.takeRegularFee();
    };
  }

  /** Sets the regular fee for the category and the kind of visit. */
  protected takeRegularFee(): void {
    const { innerState, line } = this;
    const { detail, doctorRegistrationCategoriesList: rules, currentSelectedDoctor: doctor } = innerState;
    if (!detail.chargeSheet || !innerState.canEdit || innerState.disabledEditCharge) return;
    const rule = rules.find((one) => (one.registrationCategory ?? 0) === (line.registrationCategory ?? 0)) ?? rules[0];
    line.registrationCategory = rule?.registrationCategory ?? 0;
    const own = doctor && pricesOf(doctor, line.registrationCategory);
    const { regUnitPrice = doctor?.fee, revisitedRegUnitPrice } = own ?? innerState.doctorFee ?? {};
    if (regUnitPrice === undefined) return;
    const isDiffForRevisited = own?.isDiffForRevisited ?? rule?.isDiffForRevisited;
    const prices = { isDiffForRevisited, regUnitPrice, revisitedRegUnitPrice };
    const fee = regularFee(prices, detail.revisitStatus, innerState.isFirstRevisitWithinDays);
    setFee(detail.chargeSheet, fee);
    innerState.pay = { ...innerState.pay, fee, receivable: fee };
    this.requestCalculatePrice();
  }

  protected async countVisits(): Promise<void> {
    const { innerState } = this;
    const patientId = innerState.detail.patient?.id;
    innerState.diagnoseCount = undefined;
    if (!patientId || !innerState.canViewDiagnoseHistory) return;
    const visits = await OutpatientAgent.getOutpatientHistoryList(patientId, 0, 1).catchIgnore();
    if (innerState.detail.patient?.id !== patientId) return;
    innerState.diagnoseCount = visits && (visits.totalCount ?? 0) + (innerState.disabledMR ? 0 : 1);
    this.update();
  }

  // ------------------------------------------------------------ the next free place

  /** the part of the day that somebody has chosen for an appointment; what the service offers isn't one */
  protected chosenPart: string | undefined;

  /** Sets when the patient comes. `day`: the doctor's, if known */
  protected setTime(chosen: ChosenTime, day?: State["registrationTimeRangeList"]): void {
    const { line, innerState } = this;
    const { isFlexibleMode, isSignInGetOrderNo } = innerState;
    const isUpgraded = userCenter.isAllowedRegUpgrade;
    const rules = { isReserved: !!line.isReserved, isUpgraded, isFlexibleMode, isSignInGetOrderNo };
    Object.assign(line, visitTime(chosen, rules, day));
    innerState.showStopDiagnose = false;
  }

  /**
   * Call it after another doctor or day was chosen. Only the part of the day is kept. Where places are numbered, looks
   * for the next free one.
   */
  protected resetRegistrationTime(): void {
    const { line } = this;
    if (!line.isReserved) line.reserveDate = undefined;
    this.setTime({ timeOfDay: line.isReserved ? this.chosenPart : undefined });
    this.calculateOrderNo();
  }

  protected calculateOrderNo(): void {
    const { line, innerState } = this;
    if (innerState.lacksDoctor || innerState.isFlexibleMode || (line.isReserved && !line.reserveDate)) return;
    innerState.isPlaceAwaited = true;
    this._orderNoTrigger.next();
  }

  protected async scheduleIntervals(): Promise<RegistrationDesignatedTimeScheduleInterval[]> {
    const { doctorId = DEFAULT_DOCTOR_ID, departmentId = "", registrationCategory, reserveDate } = this.line;
    const options = {
      doctorId,
      departmentId,
      workingDate: reserveDate ?? new Date(),
      registrationCategory,
      ...(!this.line.isReserved && { forNormalRegistration: 1 }),
    };
    return (await RegistrationAgent.getRegistrationDesignatedTime(options))?.getScheduleIntervals() ?? [];
  }

  private async offerPlace(): Promise<() => void> {
    const { line, innerState } = this;
    const wish = Object.assign(new RegistrationFormItem(), line);
    const isDentistryClinic = !!userCenter.clinic?.isDentistryClinic;
    try {
      const [offer, day] = await Promise.all([
        RegistrationAgent.getDoctorOrderNo(wish, isDentistryClinic),
        this.scheduleIntervals().catchIgnore(),
      ]);
      const {
        orderNo,
        timeOfDay,
        reserveDate,
        reserveTime,
        _registrationReserveTime: offeredTime,
        isAdditional,
      } = offer;
      return () => {
        // the sheet was loaded anew meanwhile
        if (!innerState.isCreate && !innerState.hasChange) return;
        this.line.reserveDate = reserveDate;
        const place = { timeOfDay, orderNo, isAdditional, offeredTime };
        // elsewhere the time is that of the part of the day, and the suggested place may be in another one
        this.setTime(isDentistryClinic ? { ...place, reserveTime } : place, day);
        Object.assign(innerState, { isPlaceAwaited: false, registrationTimeRangeList: day });
      };
    } catch (error) {
      innerState.isPlaceAwaited = false;
      if (error instanceof KIVApiError && errorSummary(error).includes("无可用号源"))
        return () => {
          this.line.reserveTime = undefined;
          innerState.showStopDiagnose = true;
        };
      this.update();
      if (!this.isDisposed) void showConfirmDialog("提示", errorSummary(error));
      throw error;
    }
  }
}
