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
import {
  DefaultRegistrationTimeOptions,
  type RegistrationDesignatedTimeScheduleInterval,
} from "../data/schedule-records";
import { payOf, pricesOf, regularFee, setFee } from "../data/sheet-fee";
import { State } from "./registration-sheet-state";

/** milliseconds to wait for further typing */
const betweenKeys = 200;

/**
 * The base of all parts of the registration. After changes it asks the service for the fee and for the next free place.
 */
export abstract class RegistrationSheetBloc extends DeferredUpdateBloc<State> {
  protected readonly innerState = new State();
  protected readonly slowStep = new SureRequest();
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

  /** Removes the time. Where places are numbered, looks for the next free one. */
  protected resetRegistrationTime(): void {
    const { line, innerState } = this;
    Object.assign(line, {
      ...(!line.isReserved && { reserveDate: undefined }),
      reserveStart: undefined,
      reserveEnd: undefined,
      reserveTime: undefined,
      timeOfDay: undefined,
    });
    this.resetOrderNo();
    innerState.showStopDiagnose = false;
    this.calculateOrderNo();
  }

  protected resetOrderNo(): void {
    const { line } = this;
    Object.assign(line, { orderNo: undefined, orderNoStr: undefined, isAdditional: undefined });
    line._registrationReserveTime = undefined;
  }

  /** Sets the registration's part of the day, or else the current one. */
  protected getReserveTime(): void {
    const { line } = this;
    const hour = new Date().getHours();
    const present = hour < 12 ? 0 : hour < 18 ? 1 : 2;
    const options = DefaultRegistrationTimeOptions;
    const option = line.timeOfDay ? options.find(({ timeOfDay }) => timeOfDay === line.timeOfDay) : options[present];
    line.reserveTime = option?.range;
  }

  /** Sets the part of the day. With order numbers, patients who are already here have none. */
  private takePartOfDay(): void {
    if (this.line.isReserved || userCenter.isAllowedRegUpgrade) this.getReserveTime();
    else this.line.reserveTime = undefined;
  }

  protected calculateOrderNo(): void {
    const { line, innerState } = this;
    if (innerState.lacksDoctor || innerState.isFlexibleMode || (line.isReserved && !line.reserveDate)) return;
    this.takePartOfDay();
    innerState.isPlaceAwaited = true;
    this._orderNoTrigger.next();
  }

  protected async scheduleIntervals(): Promise<RegistrationDesignatedTimeScheduleInterval[]> {
    const { doctorId = DEFAULT_DOCTOR_ID, departmentId = "", registrationCategory, reserveDate } = this.line;
    const options = { doctorId, departmentId, workingDate: reserveDate ?? new Date(), registrationCategory };
    return (await RegistrationAgent.getRegistrationDesignatedTime(options))?.getScheduleIntervals() ?? [];
  }

  private async offerPlace(): Promise<() => void> {
    const { line, innerState } = this;
    const wish = Object.assign(new RegistrationFormItem(), line);
    const isDentistryClinic = !!userCenter.clinic?.isDentistryClinic;
    // the doctor's hours only matter for patients who are already here
    const needsHours = !innerState.isEnableNoneScheduleRegistration && !line.isReserved;
    try {
      const [offer, hours] = await Promise.all([
        RegistrationAgent.getDoctorOrderNo(wish, isDentistryClinic),
        needsHours ? this.scheduleIntervals().catchIgnore() : undefined,
      ]);
      const { orderNo, timeOfDay, reserveDate, reserveTime, _registrationReserveTime, isAdditional } = offer;
      return () => {
        Object.assign(line, { orderNo, timeOfDay, reserveDate, reserveTime, isAdditional, _registrationReserveTime });
        // the suggested place may be in another part of the day
        if (!isDentistryClinic) this.takePartOfDay();
        Object.assign(innerState, { showStopDiagnose: false, isPlaceAwaited: false, registrationTimeRangeList: hours });
      };
    } catch (error) {
      innerState.isPlaceAwaited = false;
      if (error instanceof KIVApiError && errorSummary(error).includes("无可用号源"))
        return () => {
          line.reserveTime = undefined;
          innerState.showStopDiagnose = true;
        };
      this.update();
      if (!this.isDisposed) void showConfirmDialog("提示", errorSummary(error));
      throw error;
    }
  }
}
