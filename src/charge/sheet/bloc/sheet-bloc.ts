import { catchError, filter, firstValueFrom, map, of, Subject, switchMap, timer } from "rxjs";
import { errorSummary, errorToStr } from "@/base-business/error-text";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import type { BlocEvent } from "@/bloc/bloc";
import { DeferredUpdateBloc } from "@/bloc/working-state-bloc";
import { ChargeCalculateRspData } from "../../data/charge-calculation";
import type { ChargeInvoiceDetailData } from "../../data/charge-records";
import { calculatingPrice, syncChargeInvoiceDetail } from "../../utils/sheet-calculation";
import { ScrollToErrorViewState, State } from "./sheet-state";

/** for the next tap, in milliseconds */
const patience = 200;

type Calculated = { rsp: ChargeCalculateRspData } | { error: unknown };

const tellCalculationError = (reason: string): void => void Toast.show(`计算费用失败：${reason}`, { warning: true });

/** What all parts of the charge sheet's BLoC build on: the sheet at hand, who may change it, and what it costs. */
export abstract class SheetBloc extends DeferredUpdateBloc<State> {
  protected readonly innerState = new State();
  protected readonly slowStep = new OneRequest();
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

  /** For operations that need the sheet to themselves: one at a time, however often they are asked for. */
  protected async operate(event: BlocEvent): Promise<void> {
    if (!this.innerState.detailData || this.isOperating) return;
    this.showOperateToastTip();
    if (!this.sheet.canEditChargeSheet) return;
    this.isOperating = true;
    await this.dispatch(event);
    this.isOperating = false;
  }

  /** Answers nothing when the service refuses: the cashier knows why. */
  protected async step<T>(message: string, call: () => Promise<T>, failure = "操作失败"): Promise<T | undefined> {
    try {
      return await this.slowStep.run(message, call);
    } catch (error) {
      await showConfirmDialog("", `${failure}：${errorSummary(error)}`);
      return undefined;
    }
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
