import { catchError, EMPTY, filter, firstValueFrom, map, of, Subject, switchMap, timer } from "rxjs";
import { errorSummary, errorToStr } from "@/base-business/error-text";
import { onlineMessageManager } from "@/base-business/online-message/online-message-manager";
import { PatientOrderLockType } from "@/base-business/online-message/patient-order-lock";
import { closePageOf, isOnTop } from "@/base-ui/navigator/close-page-of";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { TransitionType } from "@/base-ui/navigator/route";
import { SureRequest } from "@/base-ui/toast/sure-request";
import { Toast } from "@/base-ui/toast/toast";
import type { BlocEvent } from "@/bloc/bloc";
import { newsOf } from "@/bloc/page-news";
import type { DeferredUpdateBloc } from "@/bloc/working-state-bloc";
import type { DisposableBag, DisposableLike } from "@/common-base-module/disposable";
import { VisitLocks } from "@/data/patient-order/visit-locks";
import { isGone } from "@/net/refusal";
import { ChargeAgent } from "../../data/charge-agent";
import { ChargeCalculateRspData } from "../../data/charge-calculation";
import { ChargeStatus } from "../../data/charge-codes";
import type { ChargeForm, ChargeFormItem, ChargeInvoiceDetailData } from "../../data/charge-records";
import { dropIdleServices, isLeftOut, letProcessingFollow } from "../../data/form-preparer";
import type { ChargePayData } from "../../data/payment/payment-records";
import { refreshGoods } from "../../stock-check/unsellable-items";
import { isOpenSale, salePage } from "../../tab/charge-kiv-url-utils";
import { fixAirPharmacyPrescription } from "../../utils/air-pharmacy-orders";
import { ChargeItemModifyUtils } from "../../utils/charge-item-modify-utils";
import { checkDeliveryAndDecoctionForCharge } from "../../utils/delivery";
import { tooFewDoses } from "../../utils/herbal-forms";
import { calculatingPrice, syncChargeInvoiceDetail } from "../../utils/sheet-calculation";
import { loadPageConfig } from "./page-config";
import { sheetPages as pages } from "./sheet-pages";
import { chargesTheSame, executionsOf, firstImpossible, knownAmounts, takeExecutions } from "./sheet-rules";
import { isSelected, lockOfOthers, ScrollToErrorViewState, State } from "./sheet-state";
import { ToldSteps } from "./told-steps";

/** milliseconds to wait for further changes before calculating */
const patience = 200;

type Calculated = { rsp: ChargeCalculateRspData } | { error: unknown };

const tellCalculationError = (reason: string): void => void Toast.show(`计算费用失败：${reason}`, { warning: true });

const tellOfChange = (): void => void Toast.show("收费单刚刚有变化，请核对", { warning: true });

/**
 * The bill that a page has open: its state, who may change it now, and what follows a change. All that the subjects of
 * the page know of each other. The constructor must not call what a sale overrides.
 */
export class OpenBill implements DisposableBag {
  readonly state = new State();
  readonly slowStep = new SureRequest(this);
  /** the same for steps whose failure the cashier is told */
  readonly told = new ToldSteps(this.slowStep);
  readonly locks = new VisitLocks((key, lock) => {
    if (key !== PatientOrderLockType.chargeSheet || !this.state.detailData) return;
    const locks = lockOfOthers(lock);
    this.sheet.copyPatientOrderLocks = locks;
    // or its keyboard would open by itself once the lock ends
    if (locks.length > 0) this.state.focusMedicineItem = undefined;
    this.update();
  });
  /** Whether a failed calculation is told at once. Otherwise it is shown above the lines. */
  protected readonly tellsCalculationErrors: boolean = false;
  /** the sheet that is shown, as the service has sent it */
  private received = "";
  /** of the lines, as the service has sent them */
  private knownAmounts: ReadonlySet<string> = new Set();
  /** of the treatments on it, as the service has last told */
  private executions: ReadonlyMap<string, number> = new Map();
  /** a newer version of the sheet that arrived while the cashier was editing */
  private news: ChargeInvoiceDetailData | undefined;
  /** how many edits are still open on pages of their own */
  private openEdits = 0;
  private readonly calculations = new Subject<ChargeInvoiceDetailData>();

  /** `id`: empty as long as the service doesn't know the sheet */
  constructor(
    private readonly page: DeferredUpdateBloc<State>,
    public id: string,
  ) {
    this.calculations
      .pipe(
        // a new change drops the answer to the former one
        switchMap((sheet) =>
          timer(patience).pipe(
            // without lines there is nothing to calculate
            switchMap(() => (sheet.chargeForms?.length ? calculatingPrice(sheet) : of(new ChargeCalculateRspData()))),
            map((rsp): Calculated => ({ rsp })),
            catchError((error: unknown) => of<Calculated>({ error })),
            filter(() => sheet === this.state.detailData),
          ),
        ),
      )
      .subscribe((calculated) => this.takePrices(calculated))
      .addToDisposableBag(this);
    this.addDisposable(this.locks);
    newsOf(onlineMessageManager.chargeMsgObserver.pipe(filter(({ chargeSheetId }) => chargeSheetId === this.id)))
      .pipe(
        filter(() => !!this.id && !!this.state.detailData),
        switchMap(() =>
          ChargeAgent.getChargeInvoiceDetail(this.id)
            .toObservable()
            .pipe(
              catchError((error: unknown) => {
                // a colleague has deleted it: no money may be taken for it any more
                this.state.isOutdated ||= isGone(error);
                this.update();
                return EMPTY;
              }),
            ),
        ),
      )
      .subscribe((sheet) => this.takeNews(sheet))
      .addToDisposableBag(this);
    newsOf()
      .subscribe(() => void this.refreshLines())
      .addToDisposableBag(this);
  }

  get sheet(): ChargeInvoiceDetailData {
    return this.state.detailData!;
  }

  /**
   * The group as the sheet has it now. Use it for what the cashier was asked about: the sheet may have been loaded again
   * meanwhile.
   */
  formNow(form: ChargeForm): ChargeForm | undefined {
    const now = this.sheet.chargeForms?.find((one) => one === form || (!!one.id && one.id === form.id));
    if (!now) tellOfChange();
    return now;
  }

  get isDisposed(): boolean {
    return this.page.isDisposed;
  }

  get routeKey(): string {
    return this.page.routeKey;
  }

  /** Opens a page above the sheet. A sale's draft has what is written there, by `put`. */
  whileWriting<Answer>(
    open: () => Promise<Answer | undefined>,
    _put: (sheet: ChargeInvoiceDetailData, answer: Answer) => void,
  ): Promise<Answer | undefined> {
    return open();
  }

  /** Whether something would be lost if the page closed now. */
  get hasUnsavedWork(): boolean {
    return this.state.hasChanged;
  }

  addDisposable(item: DisposableLike): void {
    this.page.addDisposable(item);
  }

  update(): void {
    this.page.update();
  }

  scrollTo(viewKey: string): void {
    this.page.emitState(ScrollToErrorViewState.fromState(this.state, viewKey));
  }

  /** Moves the focus to the line's amount. */
  focusOn(item: ChargeFormItem): void {
    this.state.focusMedicineItem = item;
    this.scrollTo(item.compareKey());
  }

  close(): void {
    void closePageOf(this);
  }

  // ------------------------------------------------------------ who may change it

  /** Use it for every change of what is still to be charged. */
  edit(event: BlocEvent, isAllowed = this.state.canEdit): void {
    if (isAllowed) void this.finishEdit(event);
    // the page offers no edit that isn't allowed: it has become so while the cashier was asked
    else if (this.state.detailData && !this.tellWhyNot()) tellOfChange();
  }

  /** Whether the cashier works on the sheet. A line that he has only opened gives way to what others have changed. */
  private isEditing({ dataSignature }: ChargeInvoiceDetailData): boolean {
    const { hasChanged, focusMedicineItem } = this.state;
    return hasChanged || this.openEdits > 0 || (!!focusMedicineItem && dataSignature === this.sheet.dataSignature);
  }

  private async finishEdit(event: BlocEvent): Promise<void> {
    this.openEdits++;
    try {
      await this.page.dispatch(event);
    } finally {
      this.openEdits--;
      if (this.news && !this.isDisposed && !this.isEditing(this.news)) this.show(this.news);
    }
  }

  /**
   * Use it for operations on the whole sheet. Only one runs at a time, and further taps are ignored. With `sendsLines`,
   * it first checks that all amounts are possible.
   */
  async operate(event: BlocEvent, sendsLines = false): Promise<void> {
    if (!this.state.detailData || this.state.isOperating) return;
    this.tellWhyNot();
    if (!this.sheet.canEditChargeSheet || !this.isCurrent() || (sendsLines && !this.hasPossibleAmounts())) return;
    this.state.isOperating = true;
    await this.page.dispatch(event);
    this.state.isOperating = false;
    this.update();
  }

  /** If somebody else has changed the bill, the cashier is told to load it first. */
  isCurrent(): boolean {
    const { isOutdated } = this.state;
    if (isOutdated) void Toast.show("收费单已在别处修改，请先刷新", { warning: true });
    return !isOutdated;
  }

  /** If the sheet is locked, tells why. */
  private tellWhyNot(): boolean {
    const { isDisabledOperate, disabledOperateReason } = this.sheet;
    const reason = (isDisabledOperate && disabledOperateReason) || this.state.lockHint;
    if (reason) void Toast.show(reason, { warning: true });
    return !!reason;
  }

  /** Whether all amounts are possible. If not, shows the first line with an impossible one. */
  private hasPossibleAmounts(): boolean {
    const item = firstImpossible(this.sheet, this.knownAmounts);
    if (!item) return true;
    void Toast.show(`${item.displayName}的数量不正确`, { warning: true });
    this.focusOn(item);
    return false;
  }

  // ------------------------------------------------------------ what follows a change

  /** Call it after changes that don't affect prices. */
  changed(): void {
    this.state.hasChanged = true;
    this.update();
  }

  /**
   * Call it after changes that affect prices. It removes the requested total, which was for the former sheet, but keeps
   * the amount of the reduction.
   */
  pricesChanged(clearAdjustmentFee = true): void {
    const { chargeSheetSummary } = this.sheet;
    if (clearAdjustmentFee && chargeSheetSummary) chargeSheetSummary.expectedTotalPrice__ = undefined;
    this.state.hasChanged = true;
    this.calculate();
  }

  /**
   * Call it after changes of what is charged. It also unselects the points, which may not fit any more, and ends
   * processing and delivery if nothing is left for them.
   */
  linesChanged(): void {
    dropIdleServices(this.sheet);
    this.sheet.markPatientPointsInfoChecked(false);
    this.pricesChanged();
  }

  /** Call it when the sheet names another doctor, with those whom it named before. */
  doctorChanged(_former: Pick<ChargeInvoiceDetailData, "doctorId" | "departmentId">): void {
    this.changed();
  }

  /** Converts a typed amount to the members of the line. */
  countsOf(_item: ChargeFormItem, unitCount: number): Pick<ChargeFormItem, "unitCount" | "eqUnitCount"> {
    return { unitCount };
  }

  /** Calculates the prices, also for another try after a failure. */
  calculate(): void {
    this.state.calculatingCharge = true;
    this.update();
    this.calculations.next(this.sheet);
  }

  private takePrices(calculated: Calculated): void {
    const { state } = this;
    state.calculatingCharge = false;
    state.calculateChargeError = undefined;
    if ("rsp" in calculated) syncChargeInvoiceDetail(this.sheet, calculated.rsp);
    else {
      const { error } = calculated;
      state.calculateChargeError = error;
      if (this.tellsCalculationErrors) tellCalculationError(errorToStr(error));
    }
    this.update();
  }

  /** Waits for the current prices, and tries again after a failure. If there are none, the cashier is told why. */
  async hasPrices(): Promise<boolean> {
    const { state, page } = this;
    if (state.calculateChargeError && !state.calculatingCharge) this.calculate();
    if (state.calculatingCharge) {
      // check `state`, because the last published state may be older than the change
      await firstValueFrom(page.state.pipe(filter(() => !state.calculatingCharge)), { defaultValue: undefined });
    }
    const error = state.calculateChargeError;
    if (error && !this.tellsCalculationErrors) tellCalculationError(errorSummary(error));
    return !error && isOnTop(this);
  }

  /** Call it when the lines may have been written a while ago. */
  protected async refreshLines(): Promise<void> {
    if (!this.state.isOpen) return;
    await refreshGoods(this.sheet).catchIgnore();
    if (!this.isDisposed) this.update();
  }

  // ------------------------------------------------------------ how it is charged

  /** The kind of payment, which decides the request to use. */
  get payKind(): Pick<ChargePayData, "reCharge" | "directCharge"> {
    return { reCharge: !!this.sheet.reCharge__ };
  }

  /** Whether everything needed for charging is there. If not, tells the cashier what is missing. */
  async isReadyToCharge(): Promise<boolean> {
    const { sheet } = this;
    if (!this.hasLargeOrders() || !checkDeliveryAndDecoctionForCharge(sheet)) return false;
    const due = this.state.selectedChargeItems
      .values()
      .flat()
      .filter(({ status }) => !status);
    // the nurse station may have carried out more than is charged now
    if (!(await ChargeItemModifyUtils.checkModifyChargeItemsUnitCount(due))) return false;
    const canBeSold = await pages.stockCheck({ detailData: sheet });
    // the check has read the stock again
    this.update();
    // the cashier may have gone on to something else meanwhile
    return !!canBeSold && isOnTop(this);
  }

  /** Whether outside pharmacies will take the orders. If not, shows the first that is too small. */
  private hasLargeOrders(): boolean {
    const { chargeForms = [] } = this.sheet;
    const order = chargeForms.find((form) => !form.status && !isLeftOut(form, chargeForms) && tooFewDoses(form));
    if (!order) return true;
    void Toast.show(tooFewDoses(order)!, { warning: true });
    this.scrollTo(order.compareKey());
    return false;
  }

  // ------------------------------------------------------------ the service's version

  loadConfig(): Promise<void> {
    return loadPageConfig(this.state);
  }

  read(): Promise<ChargeInvoiceDetailData> {
    return ChargeAgent.getChargeInvoiceDetail(this.id);
  }

  /** Loads the sheet again. Unsaved changes are lost. */
  async reload(): Promise<void> {
    const sheet = await this.told.run("正在刷新", () =>
      this.read().catch((error) => {
        if (!isGone(error)) throw error;
        this.lose(error);
      }),
    );
    if (sheet) this.show(sheet);
  }

  /** Nothing can be done with what a colleague has deleted: the page only says so. */
  lose(error: unknown): void {
    Object.assign(this.state, { detailData: undefined, loadingDetailError: error });
    this.update();
  }

  /** Shows the sheet as the service has it now. A sale that is open again goes on where its lines can be changed. */
  show(sheet: ChargeInvoiceDetailData): void {
    const { state } = this;
    if (!state.hasLineButtons && isOpenSale(sheet) && isOnTop(this)) {
      const sale = salePage({ networkDraftChargeId: sheet.id, detailData: sheet });
      void KIVNavigator.navigateToPage(sale, { replace: true, transitionType: TransitionType.none });
      return;
    }
    this.news = undefined;
    this.received = JSON.stringify(sheet);
    sheet.fillKeyIds();
    letProcessingFollow(sheet);
    this.knownAmounts = knownAmounts(sheet);
    this.executions = executionsOf(sheet);
    const { id, reCharge__ } = state.detailData ?? {};
    // who has paid an unpaid sheet before has his money back, and is charged anew
    const isChargedAnew = (reCharge__ && id === sheet.id) || !!sheet.chargeTransactions?.length;
    if (isChargedAnew && sheet.status === ChargeStatus.unCharged) sheet.reCharge__ = true;
    // the service only sends an address; `deliveryType__` is this device's switch for delivery
    if (sheet.deliveryInfo) sheet.deliveryType__ ??= 1;
    sheet.copyPatientOrderLocks = sheet.copyPatientOrderLocks?.flatMap(lockOfOthers) ?? [];
    Object.assign(state, {
      detailData: sheet,
      hasChanged: false,
      isOutdated: false,
      calculatingCharge: false,
      calculateChargeError: undefined,
      focusMedicineItem: undefined,
    });
    this.update();
    if (sheet.patientOrderId) void this.locks.follow(sheet.patientOrderId).catchIgnore();
    if (sheet.isSheBaoAbnormal) void this.loadSettlementExceptions();
    for (const form of sheet.chargeForms?.filter((one) => one.isAirPharmacy) ?? []) {
      void fixAirPharmacyPrescription(form).then(() => !this.isDisposed && this.update());
    }
  }

  private async loadSettlementExceptions(): Promise<void> {
    const list = ChargeAgent.getChargeSettlementExceptionList(this.id);
    this.state.settlementExceptionList = await list.catchIgnore();
    this.update();
  }

  /** Shows a newer version of the sheet. While the cashier is editing, he decides when to load it. */
  private takeNews(sheet: ChargeInvoiceDetailData): void {
    const { state } = this;
    // or the steps that are under way would take it for another one
    if (JSON.stringify(sheet) === this.received) return;
    if (this.isEditing(sheet)) {
      this.news = sheet;
      // the newer version may be what was saved here, although its reply was lost
      if (this.slowStep.isUnsure && chargesTheSame(sheet, this.sheet)) this.sheet.dataSignature = sheet.dataSignature;
      // or the nurses' work on what the cashier has taken off would never be paid
      const executed = takeExecutions(this.sheet, this.executions, executionsOf(sheet));
      const isUnpaid = executed.some((item) => !item || !isSelected(item));
      this.executions = executionsOf(sheet);
      state.isOutdated ||= isUnpaid || sheet.dataSignature !== this.sheet.dataSignature;
      this.sheet.lockStatus = sheet.lockStatus;
      this.update();
    } else this.show(sheet);
  }
}
