import { catchError, filter, firstValueFrom, map, of, Subject, switchMap, timer } from "rxjs";
import { errorSummary, errorToStr } from "@/base-business/error-text";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { SureRequest } from "@/base-ui/toast/sure-request";
import { Toast } from "@/base-ui/toast/toast";
import type { BlocEvent } from "@/bloc/bloc";
import { DeferredUpdateBloc } from "@/bloc/working-state-bloc";
import { ChargeCalculateRspData } from "../../data/charge-calculation";
import type { ChargeInvoiceDetailData } from "../../data/charge-records";
import { calculatingPrice, syncChargeInvoiceDetail } from "../../utils/sheet-calculation";
import { firstImpossible } from "./sheet-rules";
import { ScrollToErrorViewState, State } from "./sheet-state";

/** milliseconds to wait for further changes before calculating */
const patience = 200;

type Calculated = { rsp: ChargeCalculateRspData } | { error: unknown };

async function told<T>(step: () => Promise<T>, failure = "操作失败"): Promise<T | undefined> {
  try {
    return await step();
  } catch (error) {
    await showConfirmDialog("", `${failure}：${errorSummary(error)}`);
    return undefined;
  }
}

const tellCalculationError = (reason: string): void => void Toast.show(`计算费用失败：${reason}`, { warning: true });

/** What all parts of the charge sheet's BLoC build on: the sheet at hand, who may change it, and what it costs. */
export abstract class ChargeSheetBloc extends DeferredUpdateBloc<State> {
  protected readonly innerState = new State();
  protected readonly slowStep = new SureRequest();
  /** of the lines, as the service has sent them */
  protected knownAmounts: ReadonlySet<string> = new Set();
  /** Whether a failed calculation is told at once. Otherwise it is shown above the lines. */
  protected readonly tellsCalculationErrors: boolean = false;
  private isOperating = false;
  private readonly _triggerCalculatePay = new Subject<ChargeInvoiceDetailData>();

  constructor() {
    super();
    this._triggerCalculatePay
      .pipe(
        // a new change drops the answer to the former one
        switchMap((sheet) =>
          timer(patience).pipe(
            // without lines there is nothing to calculate
            switchMap(() => (sheet.chargeForms?.length ? calculatingPrice(sheet) : of(new ChargeCalculateRspData()))),
            map((rsp): Calculated => ({ rsp })),
            catchError((error: unknown) => of<Calculated>({ error })),
            filter(() => sheet === this.innerState.detailData),
          ),
        ),
      )
      .subscribe((calculated) => this.takePrices(calculated))
      .addToDisposableBag(this);
  }

  protected scrollTo(viewKey: string): void {
    this.emitState(ScrollToErrorViewState.fromState(this.innerState, viewKey));
  }

  protected get sheet(): ChargeInvoiceDetailData {
    return this.innerState.detailData!;
  }

  // ------------------------------------------------------------ who may change the sheet

  /** If the sheet is locked, tells why. */
  protected showOperateToastTip(): void {
    const { isDisabledOperate, disabledOperateReason } = this.sheet;
    const reason = (isDisabledOperate && disabledOperateReason) || this.innerState.lockHint;
    if (reason) void Toast.show(reason, { warning: true });
  }

  /**
   * Use it for operations on the whole sheet. Only one runs at a time, and further taps are ignored. With `sendsLines`,
   * it first checks that all amounts are possible.
   */
  protected async operate(event: BlocEvent, sendsLines = false): Promise<void> {
    if (!this.innerState.detailData || this.isOperating) return;
    this.showOperateToastTip();
    if (!this.sheet.canEditChargeSheet || (sendsLines && !this.hasPossibleAmounts())) return;
    this.isOperating = true;
    await this.dispatch(event);
    this.isOperating = false;
  }

  /** Whether all amounts are possible. If not, shows the first line with an impossible one. */
  private hasPossibleAmounts(): boolean {
    const item = firstImpossible(this.sheet, this.knownAmounts);
    if (!item) return true;
    void Toast.show(`${item.displayName}的数量不正确`, { warning: true });
    this.innerState.focusMedicineItem = item;
    this.scrollTo(item.compareKey());
    return false;
  }

  /** Runs a request. If it fails, tells the cashier why and answers undefined. */
  protected step<T>(message: string, call: () => Promise<T>, failure?: string): Promise<T | undefined> {
    return told(() => this.slowStep.run(message, call), failure);
  }

  /**
   * The same for a request that must not be sent twice. `lookUp` finds out what became of an earlier try whose reply
   * was lost.
   */
  protected once<T extends {}>(
    message: string,
    write: () => Promise<T | undefined>,
    lookUp: () => Promise<T | undefined>,
    failure?: string,
  ): Promise<T | undefined> {
    return told(() => this.slowStep.once(message, write, lookUp), failure);
  }

  /** The same for a request without an answer. Answers whether it worked. */
  protected async complete(message: string, call: () => Promise<unknown>, failure?: string): Promise<boolean> {
    return (await this.step(message, () => call().then(() => true), failure)) ?? false;
  }

  // ------------------------------------------------------------ what the sheet costs

  /** Calculates the prices, also for another try after a failure. */
  requestCalculatePrice(): void {
    this.innerState.calculatingCharge = true;
    this.update();
    this._triggerCalculatePay.next(this.sheet);
  }

  private takePrices(calculated: Calculated): void {
    const { innerState } = this;
    innerState.calculatingCharge = false;
    innerState.calculateChargeError = undefined;
    if ("rsp" in calculated) syncChargeInvoiceDetail(this.sheet, calculated.rsp);
    else {
      const { error } = calculated;
      innerState.calculateChargeError = error;
      if (this.tellsCalculationErrors) tellCalculationError(errorToStr(error));
    }
    this.update();
  }

  /** Waits for the current prices, and tries again after a failure. If there are none, the cashier is told why. */
  protected async hasPrices(): Promise<boolean> {
    const { innerState } = this;
    if (innerState.calculateChargeError && !innerState.calculatingCharge) this.requestCalculatePrice();
    if (innerState.calculatingCharge) {
      // check `innerState`, because the last published state may be older than the change
      await firstValueFrom(this.state.pipe(filter(() => !innerState.calculatingCharge)), { defaultValue: undefined });
    }
    const error = innerState.calculateChargeError;
    if (error && !this.tellsCalculationErrors) tellCalculationError(errorSummary(error));
    return !error && !this.isDisposed;
  }

  /** Call it after changes that don't affect prices. */
  protected changed(): void {
    this.innerState.hasChanged = true;
    this.update();
  }

  /**
   * Call it after changes that affect prices. It removes the requested total, which was for the former sheet, but keeps
   * the amount of the reduction.
   */
  protected _setHasChanged(clearAdjustmentFee = true): void {
    const { chargeSheetSummary } = this.sheet;
    if (clearAdjustmentFee && chargeSheetSummary) chargeSheetSummary.expectedTotalPrice__ = undefined;
    this.innerState.hasChanged = true;
    this.requestCalculatePrice();
  }

  /** Call it after changes of what is charged. It also unselects the points, which may not fit any more. */
  protected _medicineChanged(): void {
    this.sheet.markPatientPointsInfoChecked(false);
    this._setHasChanged();
  }
}
