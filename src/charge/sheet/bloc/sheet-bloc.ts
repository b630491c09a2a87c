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

/** for the next tap, in milliseconds */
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
export abstract class SheetBloc extends DeferredUpdateBloc<State> {
  protected readonly innerState = new State();
  protected readonly slowStep = new SureRequest();
  /** of the lines, as the service has sent them */
  protected knownAmounts: ReadonlySet<string> = new Set();
  /** On a bill the failure stands above the lines until it is over. */
  protected readonly tellsCalculationErrors: boolean = false;
  private isOperating = false;
  private readonly _triggerCalculatePay = new Subject<ChargeInvoiceDetailData>();

  constructor() {
    super();
    this._triggerCalculatePay
      .pipe(
        // an edit drops the answer that it has overtaken
        switchMap((sheet) =>
          timer(patience).pipe(
            // the service prices nothing but lines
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

  /** Tells why the sheet can't be operated on, if it can't. */
  protected showOperateToastTip(): void {
    const { isDisabledOperate, disabledOperateReason } = this.sheet;
    const reason = (isDisabledOperate && disabledOperateReason) || this.innerState.lockHint;
    if (reason) void Toast.show(reason, { warning: true });
  }

  /**
   * For operations that need the sheet to themselves: one at a time, however often they are asked for. `sendsLines`: the
   * service takes only amounts that there can be.
   */
  protected async operate(event: BlocEvent, sendsLines = false): Promise<void> {
    if (!this.innerState.detailData || this.isOperating) return;
    this.showOperateToastTip();
    if (!this.sheet.canEditChargeSheet || (sendsLines && !this.hasPossibleAmounts())) return;
    this.isOperating = true;
    await this.dispatch(event);
    this.isOperating = false;
  }

  /** Leads the cashier to the first that isn't. */
  private hasPossibleAmounts(): boolean {
    const item = firstImpossible(this.sheet, this.knownAmounts);
    if (!item) return true;
    void Toast.show(`${item.displayName}的数量不正确`, { warning: true });
    this.innerState.focusMedicineItem = item;
    this.scrollTo(item.compareKey());
    return false;
  }

  /** Answers nothing when the service refuses: the cashier knows why. */
  protected step<T>(message: string, call: () => Promise<T>, failure?: string): Promise<T | undefined> {
    return told(() => this.slowStep.run(message, call), failure);
  }

  /** The same for a write that can't be sent twice. `lookUp` tells what became of an earlier try whose reply got lost. */
  protected once<T extends {}>(
    message: string,
    write: () => Promise<T | undefined>,
    lookUp: () => Promise<T | undefined>,
    failure?: string,
  ): Promise<T | undefined> {
    return told(() => this.slowStep.once(message, write, lookUp), failure);
  }

  /** The same for a call whose answer says nothing. Answers whether it has gone through. */
  protected async complete(message: string, call: () => Promise<unknown>, failure?: string): Promise<boolean> {
    return (await this.step(message, () => call().then(() => true), failure)) ?? false;
  }

  // ------------------------------------------------------------ what the sheet costs

  /** Also after a failed calculation. */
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

  /** Waits for the amounts that belong to the sheet as it is, with one more try. Without any the cashier knows why. */
  protected async hasPrices(): Promise<boolean> {
    const { innerState } = this;
    if (innerState.calculateChargeError && !innerState.calculatingCharge) this.requestCalculatePrice();
    if (innerState.calculatingCharge) {
      // the last published state may be older than the edit
      await firstValueFrom(this.state.pipe(filter(() => !innerState.calculatingCharge)), { defaultValue: undefined });
    }
    const error = innerState.calculateChargeError;
    if (error && !this.tellsCalculationErrors) tellCalculationError(errorSummary(error));
    return !error && !this.isDisposed;
  }

  /** The end of every edit that has nothing to do with money. */
  protected changed(): void {
    this.innerState.hasChanged = true;
    this.update();
  }

  /** The end of the others. The total that was asked for was for the sheet as it was; what it took off stays taken off. */
  protected _setHasChanged(clearAdjustmentFee = true): void {
    const { chargeSheetSummary } = this.sheet;
    if (clearAdjustmentFee && chargeSheetSummary) chargeSheetSummary.expectedTotalPrice__ = undefined;
    this.innerState.hasChanged = true;
    this.requestCalculatePrice();
  }

  /** The end of those that change what is charged: the points that were to pay for it may no longer fit. */
  protected _medicineChanged(): void {
    this.sheet.markPatientPointsInfoChecked(false);
    this._setHasChanged();
  }
}
