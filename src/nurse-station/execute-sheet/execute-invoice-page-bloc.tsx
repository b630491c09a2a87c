/*
 * Runs the page of one execution sheet: it loads the sheet, keeps it up to date and carries out
 * what the nurse taps. Views call the `request…` methods, which dispatch events to the handlers,
 * and these change one shared `State` and emit it again. Loads pass through a single stream,
 * started by `_executorTrigger` or by charge messages, and end in `take`. Handlers that change
 * something on the service publish through `PatientOrderDataAgent`, and the page's own
 * subscription to that publisher brings the reload. The subscriptions must exist before the first
 * trigger, because a plain subject doesn't repeat what nobody heard.
 */
import { catchError, defer, EMPTY, filter, from, map, merge, of, Subject, switchMap } from "rxjs";
import { errorSummary } from "@/base-business/error-text";
import { onlineMessageManager } from "@/base-business/online-message/online-message-manager";
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { openLate } from "@/base-ui/toast/load-to-open";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import { BaseLoadingState } from "@/bloc/base-loading-state";
import { actionEvent, Bloc, BlocEvent } from "@/bloc/bloc";
import { newsOf } from "@/bloc/page-news";
import { ChargeAgent } from "@/charge/data/charge-agent";
import { ChargeFormItemStatus, ChargeStatus } from "@/charge/data/charge-codes";
import type { ChargeFormItem, SkinTest } from "@/charge/data/charge-form-item";
import type { ChargeInvoiceDetailData } from "@/charge/data/charge-records";
import { PushScanSceneType } from "@/charge/data/payment/push-scan-codes";
import { KIVError } from "@/common-base-module/errors";
import { isOn } from "@/data/settings/switches";
import { KIVApiError } from "@/net/api-errors";
import { delivered, isGone } from "@/net/refusal";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { userCenter } from "@/user-center/user-center";
import { openCreatePage } from "../create/open-create-page";
import type { GetExecuteRecordRsp } from "../data/execute-records";
import { PatientOrderDataAgent } from "../data/patient-order-data-agent";
import { openExecuteForm } from "../execute-form/open-execute-form";
import { ExecuteRecordPage } from "../records/execute-record-page";
import { AstExecuteDialog } from "./ast-execute-dialog";
import { deleteExecuteSheet, removeFromService } from "./delete-execute-sheet";
import { choiceOf, type ExecuteProductMap, isSameInfusion } from "./execute-choice";
import { executeSheetCanModified, isExecuted, itemsOf, needExecutive, replacesResult } from "./execute-rules";
import { PatientOrderExecuteProductDialog } from "./patient-order-execute-product-dialog";

/**
 * One mutable object that lives as long as the BLoC. The getters compute from `detailData` on each
 * call, so they need no update after a load.
 */
export class State extends BaseLoadingState {
  detailData: ChargeInvoiceDetailData | undefined;
  /** whether patients can pay on their phones */
  canSendToPatient = false;
  /** Whether the employee may not see this sheet. */
  isForbidden = false;
  /** the clinic that has created the sheet; undefined if that is unknown */
  clinicId: string | undefined;

  /** whether the sheet belongs to another clinic of the chain */
  get isCross(): boolean {
    // An unknown clinic counts as the employee's own, so a failed lookup doesn't take away the
    // right to change the sheet.
    return !!this.clinicId && this.clinicId !== userCenter.clinic?.clinicId;
  }

  get items(): ChargeFormItem[] {
    return itemsOf(this.detailData);
  }

  get canPay(): boolean {
    // Before the sheet is loaded the status is undefined, which fits neither case, so nothing can
    // be paid.
    const { status, isClosed } = this.detailData ?? {};
    return !isClosed && (status === ChargeStatus.unCharged || status === ChargeStatus.partCharged);
  }

  /** Whether the sheet can be deleted or changed. */
  get executeSheetCanDelete(): boolean {
    return !!this.detailData && executeSheetCanModified(this.detailData) && !this.isCross;
  }

  /** How a line is paid. If none waits for its first payment, a partly paid sheet has a part of the price of each. */
  paymentOf({ status }: ChargeFormItem): ChargeFormItemStatus | undefined {
    // On a partly paid sheet whose lines are all charged, each charged line is shown as partly
    // charged. If one line is still uncharged, the payment is taken to belong to the others, and
    // they stay charged.
    const isInPart =
      this.detailData?.status === ChargeStatus.partCharged &&
      this.items.every((item) => item.status !== ChargeFormItemStatus.unCharged);
    return isInPart && status === ChargeFormItemStatus.charged ? ChargeFormItemStatus.partCharged : status;
  }

  /**
   * Adds the state of the sheet to the rule for a line: a closed sheet allows nothing, and the
   * clinic's wish to be paid first is passed on.
   */
  canExecute(item: ChargeFormItem): boolean {
    return !this.detailData?.isClosed && needExecutive(item, this.detailData?.onlyExecuteAfterPaid);
  }
}

abstract class _Event extends BlocEvent {}
class _EventInit extends _Event {}
class _EventReload extends _Event {}
class _EventExecuteTap extends _Event {
  constructor(readonly formItem: ChargeFormItem) {
    super();
  }
}
class _EventAstTap extends _Event {
  constructor(readonly formItem: ChargeFormItem) {
    super();
  }
}
class _EventViewExecuteRecord extends _Event {}
class _EventBatchExecute extends _Event {}
class _EventPushToScan extends _Event {}
class _EventModifyInvoice extends _Event {}
class _EventDeleteInvoice extends _Event {}

/** One execution sheet, as nurses see it. */
export class ExecuteInvoicePageBloc extends Bloc<State> {
  private readonly _innerState = new State();
  /**
   * Asks for a load whose failure is shown, unlike one caused by a charge message.
   */
  private readonly _executorTrigger = new Subject<void>();
  /**
   * Shared by saving a skin test and deleting the sheet.
   */
  private readonly slowStep = new OneRequest(this);

  constructor(private readonly executeInvoiceId: string) {
    super();
    this._innerState.startLoading();
    void this.dispatch(new _EventInit());
  }

  initialState(): State {
    return this._innerState;
  }

  requestReload(): void {
    void this.dispatch(new _EventReload());
  }
  requestExecute(formItem: ChargeFormItem): void {
    void this.dispatch(new _EventExecuteTap(formItem));
  }
  requestExecuteAst(formItem: ChargeFormItem): void {
    void this.dispatch(new _EventAstTap(formItem));
  }
  requestViewExecuteRecord(): void {
    void this.dispatch(new _EventViewExecuteRecord());
  }
  requestBatchExecute(): void {
    void this.dispatch(new _EventBatchExecute());
  }
  requestPushToScan(): void {
    void this.dispatch(new _EventPushToScan());
  }
  requestModifyInvoice(): void {
    void this.dispatch(new _EventModifyInvoice());
  }
  requestDeleteInvoice(): void {
    void this.dispatch(new _EventDeleteInvoice());
  }

  @actionEvent(_EventInit)
  protected async _mapEventInit(): Promise<void> {
    const state = this._innerState;
    // others may charge the sheet or execute its items meanwhile
    const news = newsOf(
      onlineMessageManager.chargeMsgObserver.pipe(filter((bill) => bill.chargeSheetId === state.detailData?.id)),
    ).pipe(filter(() => !!state.detailData?.id));
    // The flag tells whether the load is quiet: false if it was asked for here or by a publisher,
    // true for a charge message. Messages count only once a sheet with an id is there; otherwise a
    // message without an id would match the missing one.
    merge(this._executorTrigger.pipe(map(() => false)), news.pipe(map(() => true)))
      .pipe(
        switchMap((isQuiet) => {
          // the old sheet stays visible while a newer one is loading
          if (!state.detailData) state.startLoading();
          this.emitState(state);
          // Errors are caught inside the inner stream, because an error that reached the outer one
          // would end it and stop later reloads. A quiet load that fails leaves the page as it is,
          // unless the sheet is gone. A new trigger makes `switchMap` drop the result of the load
          // before it, so an older answer can't overwrite a newer one.
          return defer(() => from(this.load())).pipe(
            map((detail) => ({ detail, error: undefined })),
            catchError((error: unknown) =>
              isQuiet && !isGone(error) ? EMPTY : of({ detail: undefined, error: new KIVError(error) }),
            ),
          );
        }),
      )
      .subscribe(({ detail, error }) => this.take(detail, error))
      .addToDisposableBag(this);
    PatientOrderDataAgent.patientOrderExecuteInvoicePublisher
      .subscribe(() => this._executorTrigger.next())
      .addToDisposableBag(this);
    // Comes after the subscriptions, or the first load would never start.
    this._executorTrigger.next();
    // Asked after the load has been triggered, so the sheet doesn't wait for it. If the request
    // fails, sending to the patient is not offered.
    state.canSendToPatient = (await ChargeAgent.canShowChargePush().catchIgnore()) ?? false;
    this.emitState(state);
  }

  @actionEvent(_EventReload)
  protected _mapEventReload(): void {
    this._executorTrigger.next();
  }

  /**
   * Reads the sheet without touching the state, so that a skin test can also be compared with what
   * the service holds now.
   */
  private readSheet(): Promise<ChargeInvoiceDetailData> {
    return PatientOrderDataAgent.getPatientOrderDetailInfo(this.executeInvoiceId);
  }

  private async load(): Promise<ChargeInvoiceDetailData> {
    const state = this._innerState;
    // Both requests run side by side. If the sheet fails, the load fails; if only the rights fail,
    // the load goes on without them.
    const [sheet, config] = await Promise.all([
      this.readSheet(),
      // also needed to know whether the employee may see the patient's mobile number
      ClinicAgent.getEmployeesMeConfig().catchIgnore(),
    ]);
    // Rights and clinic are worked out while no sheet is held, so a reload of a visible sheet
    // skips them and keeps the earlier values.
    if (state.detailData) return sheet;
    // Loads the history of a finished sheet if the employee may only see his own work. If the rights are unknown,
    // everything is allowed.
    const isLimited = !!config && !isOn(config.employeeDataPermission?.nurse?.historySheet) && isExecuted(sheet);
    const readHistory = () => PatientOrderDataAgent.getExecuteRecordList(sheet.id ?? "");
    // A failure here isn't caught, so a limited employee gets a loading error rather than a sheet
    // whose access couldn't be checked.
    const history = isLimited ? await readHistory() : undefined;
    state.isForbidden = isLimited && !hasTakenPart(history);
    // Takes the clinic from the sheet, else from the history already read, else from a history
    // read just for this. That last request may fail, which leaves the clinic unknown.
    state.clinicId = sheet.clinicId ?? (history ?? (await readHistory().catchIgnore()))?.chargeSheetCreateClinicId;
    return sheet;
  }

  /**
   * Ends each load in one of four ways: a new sheet replaces the old one; a failure that doesn't
   * mean the sheet is gone gives a message beside the old one; a 403 closes the view without a
   * loading error; anything else drops the sheet and shows the error.
   */
  private take(detail: ChargeInvoiceDetailData | undefined, error: KIVError | undefined): void {
    const state = this._innerState;
    if (detail) {
      // Lines are later used as a flat list, so each one gets the id and type of its form.
      // `isSameInfusion` compares the form id, and the grouping by prescription needs both.
      for (const form of detail.chargeForms ?? [])
        for (const item of form.chargeFormItems ?? [])
          Object.assign(item, { chargeFormId: form.id, sourceFormType__: form.sourceFormType });
      state.detailData = detail;
      state.stopLoading();
    } else if (state.detailData && !isGone(error)) void Toast.show(errorSummary(error), { warning: true });
    else if (error?.detailError instanceof KIVApiError && error.detailError.code === 403) {
      state.isForbidden = true;
      state.stopLoading();
    } else {
      // Without this a deleted sheet would stay visible. The next load then starts with the
      // loading state and checks the rights again.
      state.detailData = undefined;
      state.setLoadingError(error);
    }
    this.emitState(state);
  }

  /** Opens the form with the tapped item chosen, together with the other medicines of its infusion. */
  @actionEvent(_EventExecuteTap)
  protected _mapEventExecuteTap({ formItem }: _EventExecuteTap): void {
    const state = this._innerState;
    // The other items that can be executed are offered too, but unchecked.
    if (state.canExecute(formItem)) this.execute(this.choice((item) => isSameInfusion(item, formItem)));
    else if (needExecutive(formItem)) {
      // Reached only if the line itself is still due, so the sheet is either closed or not yet
      // paid. A line with nothing left to do gets no message.
      void Toast.show(state.detailData?.isClosed ? "单据已关闭，不能执行" : "收费后才能执行", { warning: true });
      // another clinic may have taken the money, and nobody tells this one
      this._executorTrigger.next();
    }
  }

  @actionEvent(_EventBatchExecute)
  protected async _mapEventBatchExecute(): Promise<void> {
    // The nurse edits the choice in the dialog first; without a result the form isn't opened.
    const choice = await PatientOrderExecuteProductDialog.show(this.choice(() => true));
    if (choice) this.execute(choice);
  }

  /** All items that can be executed now. `isChosen` decides which are chosen. */
  private choice(isChosen: (item: ChargeFormItem) => boolean): ExecuteProductMap {
    const state = this._innerState;
    const open = state.items.filter((item) => state.canExecute(item));
    // `choiceOf` has one flag for its whole list, so it is called for each item separately. The
    // entries are joined in the order of the sheet, and parts of a package deal get the flag of
    // their package.
    return new Map(open.flatMap((item) => [...choiceOf([item], isChosen(item))]));
  }

  private execute(executeProductMap: ExecuteProductMap): void {
    openExecuteForm(this._innerState.detailData!, { executeProductMap });
  }

  @actionEvent(_EventAstTap)
  protected async _mapEventAstTap({ formItem }: _EventAstTap): Promise<void> {
    // Keeps the result that the nurse saw when she tapped, to be compared later with the one the
    // service holds.
    const { id = "", astResult: shown } = formItem;
    const answer = await AstExecuteDialog.show(formItem);
    if (!answer) return;
    try {
      // a colleague may have noted another result while the dialog was open
      const read = async () => itemsOf(await this.readSheet()).find((item) => item.id === id)?.astResult;
      const known = await this.slowStep.run("正在保存", read);
      // Turns a successful save into true, so that `isSaved` doesn't depend on what the service
      // returns.
      const save = () => PatientOrderDataAgent.astExecute(id, answer.result, answer.description).then(() => true);
      // Tells whether the service already has this very answer. A missing description equals an
      // empty one, so 阴性 without a remark matches 阴性 with "". If it doesn't match, the result is
      // undefined rather than false.
      const isNoted = async () => {
        const { result, description = "" } = (await read()) ?? {};
        return (result === answer.result && description === (answer.description ?? "")) || undefined;
      };
      // The question is asked only if another result would be replaced. If the nurse keeps the old
      // one, the save is never started.
      const isSaved =
        (!replacesResult(known, shown, answer) || (await askToReplace(known!, answer))) &&
        (await this.slowStep.complete("正在保存", () => delivered(save, isNoted)));
      // Publishing reloads this page through its own subscription and tells other listeners too.
      // If nothing was saved, only this page reloads, to show the result that was kept.
      if (isSaved) PatientOrderDataAgent.patientOrderExecuteInvoicePublisher.next();
      else this._executorTrigger.next();
    } catch (error) {
      void Toast.show(errorSummary(error), { warning: true });
      // After an error the page may show an outdated result, so it is read again.
      this._executorTrigger.next();
    }
  }

  @actionEvent(_EventViewExecuteRecord)
  protected _mapEventViewExecuteRecord(): void {
    const { detailData } = this._innerState;
    if (detailData) void KIVNavigator.navigateToPage(<ExecuteRecordPage detailData={detailData} />);
  }

  @actionEvent(_EventPushToScan)
  protected async _mapEventPushToScan(): Promise<void> {
    // The dialog gets the values from the moment of the tap, even if the sheet is reloaded while
    // the dialog's code is being fetched.
    const { detailData, canSendToPatient } = this._innerState;
    await openLate(
      () => import("@/views/push-to-pay/push-to-pay-dialog"),
      ({ PushToPayDialog }) =>
        PushToPayDialog.show({
          patientOrderId: detailData?.patientOrderId,
          type: PushScanSceneType.performStaion,
          isShowSendBtn: canSendToPatient,
          onPaySuccess: () => PatientOrderDataAgent.patientOrderExecuteInvoicePublisher.next(),
        }),
    );
  }

  /** Opens the sheet for changes, which are published by the agent. */
  @actionEvent(_EventModifyInvoice)
  protected async _mapEventModifyInvoice(): Promise<void> {
    if ((await openCreatePage({ chargeSheetId: this._innerState.detailData?.id })) === "deleted") this.leaveDeleted();
  }

  @actionEvent(_EventDeleteInvoice)
  protected async _mapEventDeleteInvoice(): Promise<void> {
    // The id is read when the removal runs, not when the handler starts.
    const remove = () => removeFromService(this._innerState.detailData?.id ?? "");
    if (await deleteExecuteSheet(remove, this.slowStep)) this.leaveDeleted();
  }

  /**
   * Used after a deletion here and after one on the page for changes. Other listeners are told
   * last, when this page no longer reacts.
   */
  private leaveDeleted(): void {
    // stop listening first, because this page can't load the deleted sheet
    this.closeDisposables();
    closePageOf(this);
    PatientOrderDataAgent.patientOrderExecuteInvoicePublisher.next();
  }
}

/**
 * Names on the button what would change: the same result means only the remark is replaced, while
 * a known 阳 性 and a new 阴性 give 改为阴性. Any answer but the positive button keeps the old result.
 */
async function askToReplace(known: SkinTest, { result }: SkinTest): Promise<boolean> {
  const change = result === known.result ? "替换备注" : `改为${result}`;
  const answer = await showQueryDialog(`已有皮试结果：${known.result}`, known.description, change, "保留");
  return answer === DialogIndex.positive;
}

/**
 * A missing history, record list or executor list counts as not having taken part, so a limited
 * employee is refused.
 */
const hasTakenPart = (history: GetExecuteRecordRsp | undefined): boolean =>
  !!history?.executeRecords?.some(({ executors }) => executors?.some((one) => one.id === userCenter.employee?.id));
