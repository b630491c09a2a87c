/*
 * Lets a cashier try out prices for lines, forms or a whole sheet without touching the sheet of
 * the page behind. A price request is written onto a copy, then a trigger starts a calculation by
 * the service, and takeOver writes the answer back onto the same copy. The init event, dispatched
 * by the constructor, subscribes to the trigger before the first calculation starts. Saving
 * repeats a calculation that has failed, then closes the dialog with the copy and flags for the
 * kinds of requests made.
 */
import { catchError, from, map, of, Subject, switchMap } from "rxjs";
import { errorToStr } from "@/base-business/error-text";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { WorkingStateBloc } from "@/bloc/working-state-bloc";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { type Bargainer, canBargainItems, canBargainSheet } from "../data/bargaining";
import type { ChargeCalculateRspData } from "../data/charge-calculation";
import type { ChargeForm, ChargeFormItem, ChargeInvoiceDetailData } from "../data/charge-records";
import { currentBargainer } from "../data/current-bargainer";
import { calculatingPrice, syncChargeInvoiceDetail } from "../utils/sheet-calculation";
import {
  foldAdjustment,
  forgetTotal,
  isNegotiable,
  retailChargeFillChecked,
  wishForForm,
  wishForItem,
  wishForSheet,
} from "./bargain-wishes";

export interface SingleBargainResult {
  /**
   * The copy that the dialog worked on, with the requested prices still on it.
   */
  chargeSheet: ChargeInvoiceDetailData;
  /** which kinds of prices the cashier has requested */
  itemUnitPriceChanged: boolean;
  itemTotalPriceChanged: boolean;
  totalPriceChanged: boolean;
}

export class State {
  calculating = false;
  /** Set if the last calculation has failed, so that the prices don't include the latest requests. */
  calculateFailed: unknown;
  /** the employee's rights; absent until they are loaded */
  bargainer?: Bargainer;

  /** `detailData`: shared by all states, and changed in place */
  constructor(
    readonly detailData: ChargeInvoiceDetailData,
    readonly editable: boolean,
  ) {}

  get hasSingleBargainPermission(): boolean {
    // False until the rights are loaded, so no line can be changed in the meantime.
    return !!this.bargainer && canBargainItems(this.bargainer);
  }
  get hasWholeBargainPermission(): boolean {
    return !!this.bargainer && canBargainSheet(this.bargainer);
  }
  /** Whether no price can be changed. */
  get noCanBargainItem(): boolean {
    // A sheet without forms, or with forms that have no items, counts as having nothing to
    // bargain.
    return !this.detailData.chargeForms?.some((form) => form.chargeFormItems?.some((item) => item.isCanAdjustment));
  }

  canChange(item: ChargeFormItem): boolean {
    return this.editable && this.hasSingleBargainPermission && isNegotiable(item);
  }
  get canChangeTotal(): boolean {
    // The total has a right of its own, independent of the one for lines. One adjustable line is
    // enough, whatever its status.
    return this.editable && this.hasWholeBargainPermission && !this.noCanBargainItem;
  }
  /** Explains why no price can be changed. */
  get hint(): string {
    // Stays silent until the rights are known, so that a missing right isn't reported while they
    // are still loading.
    if (!this.editable || !this.bargainer) return "";
    if (!this.hasSingleBargainPermission && !this.hasWholeBargainPermission) return "您没有议价的权限";
    // Held back during a calculation, so that it doesn't show before the answer is there.
    return this.noCanBargainItem && !this.calculating ? "没有可议价的项目" : "";
  }

  clone(): State {
    // The constructor sets the two read-only fields, and assign carries over the rest. The getters
    // belong to the class and work on the copied fields.
    return Object.assign(new State(this.detailData, this.editable), this);
  }
}

class _EventInit extends BlocEvent {}
class _EventSave extends BlocEvent {}
class _EventChangeItemUnitPrice extends BlocEvent {
  constructor(
    readonly formItem: ChargeFormItem,
    readonly price: number,
  ) {
    super();
  }
}
class _EventChangeItemTotalPrice extends BlocEvent {
  constructor(
    readonly formItem: ChargeFormItem,
    readonly price: number,
  ) {
    super();
  }
}
class _EventUpdateChargeFormPrice extends BlocEvent {
  constructor(
    readonly chargeForm: ChargeForm,
    readonly price: number,
  ) {
    super();
  }
}
class _EventBargainReduction extends BlocEvent {}
class _EventUpdateTotalPrice extends BlocEvent {
  constructor(readonly price: number) {
    super();
  }
}

/** Requests prices on a copy of a charge sheet. The service then calculates the others. */
export class SingleBargainDialogBloc extends WorkingStateBloc<State> {
  protected readonly innerState: State;
  /**
   * These flags record what was requested while the dialog was open. Returning to the earlier
   * price doesn't reset them.
   */
  private _itemUnitPriceChanged = false;
  private _itemTotalPriceChanged = false;
  private _totalPriceChanged = false;
  /**
   * Carries no value, since a calculation reads the sheet as it is at that moment, with all
   * requests made so far.
   */
  private readonly _calculatePriceTrigger = new Subject<void>();

  constructor(detailData: ChargeInvoiceDetailData, editable = true) {
    super();
    // Because of the copy, a dialog closed without saving leaves the page's sheet as it was. The
    // lines and forms given to the request methods must come from this copy; a change to the
    // original's lines would not be part of the calculation.
    this.innerState = new State(JsonMapper.copy(detailData), editable);
    // Done before the first calculation, so that the service already gets the unpaid lines of an
    // open sale as chosen. Other sheets are left as they are.
    retailChargeFillChecked(this.innerState.detailData);
    void this.dispatch(new _EventInit());
  }

  requestChangeItemUnitPrice(formItem: ChargeFormItem, price: number): void {
    void this.dispatch(new _EventChangeItemUnitPrice(formItem, price));
  }
  requestChangeItemTotalPrice(formItem: ChargeFormItem, price: number): void {
    void this.dispatch(new _EventChangeItemTotalPrice(formItem, price));
  }
  requestUpdateChargeFormPrice(chargeForm: ChargeForm, price: number): void {
    void this.dispatch(new _EventUpdateChargeFormPrice(chargeForm, price));
  }
  requestUpdateTotalPrice(price: number): void {
    void this.dispatch(new _EventUpdateTotalPrice(price));
  }
  /** Returns to the price before the total was bargained. */
  requestBargainReduction(): void {
    void this.dispatch(new _EventBargainReduction());
  }
  requestSave(): Promise<void> {
    return this.dispatch(new _EventSave());
  }

  @actionEvent(_EventInit)
  protected async _mapEventInit(): Promise<void> {
    // Must be subscribed before calculate is called below, as a Subject doesn't keep values for
    // later subscribers. The error is caught inside the inner stream and becomes an ordinary
    // value; caught further out, the first failure would end the stream, and later requests would
    // get no calculation.
    this._calculatePriceTrigger
      .pipe(
        // drops an answer if another price was requested meanwhile
        switchMap(() =>
          from(calculatingPrice(this.innerState.detailData)).pipe(
            map((calculated) => ({ calculated, error: undefined })),
            catchError((error) => of({ calculated: undefined, error })),
          ),
        ),
      )
      .subscribe(({ calculated, error }) => this.takeOver(calculated, error))
      .addToDisposableBag(this);
    // Started before the rights are awaited, so the prices needn't wait for them.
    this.calculate();
    // If the rights can't be loaded, bargainer stays absent, and the prices can be seen but not
    // changed.
    const bargainer = await currentBargainer().catchIgnore();
    if (bargainer) this.innerState.bargainer = bargainer;
    this.update();
  }

  @actionEvent(_EventChangeItemUnitPrice)
  protected async _mapEventChangeItemUnitPrice({ formItem, price }: _EventChangeItemUnitPrice): Promise<void> {
    // Also clears a total requested for this line and the one for the whole sheet. After a total
    // of 5 and then a unit price of 6, only the 6 is still requested.
    wishForItem(this.innerState.detailData, formItem, { unitPrice: price });
    this._itemUnitPriceChanged = true;
    this.calculate();
  }

  @actionEvent(_EventChangeItemTotalPrice)
  protected async _mapEventChangeItemTotalPrice({ formItem, price }: _EventChangeItemTotalPrice): Promise<void> {
    wishForItem(this.innerState.detailData, formItem, { totalPrice: price });
    this._itemTotalPriceChanged = true;
    this.calculate();
  }

  @actionEvent(_EventUpdateChargeFormPrice)
  protected async _mapEventUpdateChargeFormPrice(event: _EventUpdateChargeFormPrice): Promise<void> {
    // Requests for single lines of the form stay as they are; only the total for the sheet is
    // dropped.
    wishForForm(this.innerState.detailData, event.chargeForm, event.price);
    this.calculate();
  }

  @actionEvent(_EventUpdateTotalPrice)
  protected async _mapEventUpdateTotalPrice({ price }: _EventUpdateTotalPrice): Promise<void> {
    // Drops no other request: a line bargained to 6 keeps its 6 when the sheet is set to 300.
    wishForSheet(this.innerState.detailData, price);
    this._totalPriceChanged = true;
    this.calculate();
  }

  @actionEvent(_EventBargainReduction)
  protected async _mapEventBargainReduction(): Promise<void> {
    const { detailData, calculateFailed } = this.innerState;
    // Takes the adjustment out of the total. If 320 was bargained down to 300, the adjustment is
    // -20, and 300 - (-20) requests 320 again.
    foldAdjustment(detailData);
    // If the last calculation succeeded, the restored price is only published, without asking the
    // service again.
    if (!calculateFailed) return this.update();
    // what the sheet had cost is older than the prices that were requested since
    forgetTotal(detailData);
    // With no total requested, the sheet's price follows from its lines and forms again.
    this.calculate();
  }

  /** Calculates again if the last calculation has failed, so that nobody saves prices that the service has refused. */
  @actionEvent(_EventSave)
  protected async _mapEventSave(): Promise<void> {
    const { innerState } = this;
    const { detailData } = innerState;
    if (innerState.calculateFailed) {
      innerState.calculating = true;
      this.update();
      try {
        // Called directly instead of through the trigger, because saving has to wait for the
        // outcome before it may close the dialog.
        this.takeOver(await calculatingPrice(detailData));
      } catch (error) {
        // Ends the calculating state and keeps the new error. The dialog stays open, so the user
        // can change a price or try to save once more.
        this.takeOver(undefined, error);
        void Toast.show(`算费失败：${errorToStr(error)}`, { warning: true });
        return;
      }
    }
    // the dialog may be closed by now
    if (this.isDisposed) return;
    closePageOf(this, {
      chargeSheet: detailData,
      itemUnitPriceChanged: this._itemUnitPriceChanged,
      itemTotalPriceChanged: this._itemTotalPriceChanged,
      totalPriceChanged: this._totalPriceChanged,
    } satisfies SingleBargainResult);
  }

  /**
   * Callers write their request onto the sheet first, since the trigger makes the service
   * calculate what is there. The error of an earlier calculation stays in the state until takeOver
   * replaces it.
   */
  private calculate(): void {
    this.innerState.calculating = true;
    this.update();
    this._calculatePriceTrigger.next();
  }

  private takeOver(calculated: ChargeCalculateRspData | undefined, error?: unknown): void {
    // A success passes no error, which clears an earlier failure.
    Object.assign(this.innerState, { calculating: false, calculateFailed: error });
    // The answer is written into the existing sheet, so lines and forms held by the dialog stay
    // valid. After a failure the old prices remain, and the requests stay on the sheet for the
    // next calculation.
    if (calculated) syncChargeInvoiceDetail(this.innerState.detailData, calculated);
    this.update();
  }
}
