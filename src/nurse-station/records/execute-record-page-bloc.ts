/*
 * Keeps the execution history of one charge sheet up to date for its page. The init event sets up
 * one long-lived stream that does all the loading; a requested reload only pushes the trigger that
 * feeds it, and news about executions or bills enters the same stream. Undoing changes no state
 * here, as the new status arrives with the next load. One state object is changed in place and
 * emitted again after each change.
 */
import { catchError, defer, filter, from, map, merge, of, Subject, switchMap } from "rxjs";
import { onlineMessageManager } from "@/base-business/online-message/online-message-manager";
import { OneRequest } from "@/base-ui/toast/one-request";
import { BaseLoadingState } from "@/bloc/base-loading-state";
import { actionEvent, Bloc, BlocEvent } from "@/bloc/bloc";
import { newsOf } from "@/bloc/page-news";
import type { ChargeInvoiceDetailData } from "@/charge/data/charge-records";
import { KIVError } from "@/common-base-module/errors";
import type { ExecuteRecordItem, GetExecuteRecordRsp } from "../data/execute-records";
import { PatientOrderDataAgent } from "../data/patient-order-data-agent";
import { undoExecution } from "./undo-execution";

export class State extends BaseLoadingState {
  executeDetail: GetExecuteRecordRsp | undefined;
  items: readonly ExecuteRecordItem[] = [];
  /** whether to name the clinics, because something was executed in another one */
  showChainName = false;
  editing = false;

  constructor(readonly detailData: ChargeInvoiceDetailData) {
    super();
  }
}

abstract class _Event extends BlocEvent {}
class _EventInit extends _Event {}
class _EventToggleEditMode extends _Event {}
class _EventReload extends _Event {}
class _EventUndoExecuteRecord extends _Event {
  constructor(readonly executeRecordItem: ExecuteRecordItem) {
    super();
  }
}

export class ExecuteRecordPageBloc extends Bloc<State> {
  private readonly _innerState: State;
  /**
   * A plain Subject keeps nothing for later subscribers, so a push counts only once the init
   * handler has subscribed.
   */
  private readonly _executeRecordTrigger = new Subject<void>();
  private readonly slowStep = new OneRequest(this);

  constructor(detailData: ChargeInvoiceDetailData) {
    super();
    this._innerState = new State(detailData);
    // Set before the first event is dispatched, so that the initial state already counts as
    // loading and not as an empty history.
    this._innerState.startLoading();
    void this.dispatch(new _EventInit());
  }

  initialState(): State {
    return this._innerState;
  }

  requestReload(): void {
    void this.dispatch(new _EventReload());
  }
  requestToggleEditMode(): void {
    void this.dispatch(new _EventToggleEditMode());
  }
  requestUndoExecuteRecord(record: ExecuteRecordItem): Promise<void> {
    return this.dispatch(new _EventUndoExecuteRecord(record));
  }

  @actionEvent(_EventInit)
  protected _mapEventInit(): void {
    const state = this._innerState;
    // Bill messages are narrowed to this sheet. The agent's publisher isn't filtered, so what it
    // publishes about another sheet loads this page again too.
    const news = newsOf(
      PatientOrderDataAgent.patientOrderExecuteInvoicePublisher,
      onlineMessageManager.chargeMsgObserver.pipe(filter((bill) => bill.chargeSheetId === state.detailData.id)),
    );
    // A new trigger makes switchMap drop the load still under way, so a slow older reply can't
    // overwrite a newer one.
    merge(this._executeRecordTrigger, news)
      .pipe(
        switchMap(() => {
          // the known records stay visible while newer ones are loading
          if (!state.executeDetail) state.startLoading();
          this.emitState(state);
          // The error is caught inside the inner stream. Caught further out, one failed load would
          // end the subscription, and later reloads would do nothing. With defer, even an
          // exception thrown before there is a promise takes this path.
          return defer(() => from(PatientOrderDataAgent.getExecuteRecordList(state.detailData.id ?? ""))).pipe(
            map((detail) => ({ detail, error: undefined })),
            catchError((error: unknown) => of({ detail: undefined, error: new KIVError(error) })),
          );
        }),
      )
      .subscribe(({ detail, error }) => {
        // A failed refresh leaves the known records as they are. Loading wasn't started in that
        // case, so there is nothing to stop or emit.
        if (error && state.executeDetail) return;
        if (error) state.setLoadingError(error);
        else {
          state.stopLoading();
          state.executeDetail = detail;
          state.items = detail?.executeRecords ?? [];
          state.showChainName = !!detail?.existCrossExecuteClinic;
        }
        this.emitState(state);
      })
      .addToDisposableBag(this);
    // Has to follow the subscription above, or the first load would never start.
    this._executeRecordTrigger.next();
  }

  @actionEvent(_EventReload)
  protected _mapEventReload(): void {
    this._executeRecordTrigger.next();
  }

  @actionEvent(_EventToggleEditMode)
  protected _mapEventToggleEditMode(): void {
    // Loads don't touch this flag, so the edit mode outlasts the reload after an undo.
    this._innerState.editing = !this._innerState.editing;
    this.emitState(this._innerState);
  }

  /** Cancels an execution. The agent then publishes the change, and the page loads again. */
  @actionEvent(_EventUndoExecuteRecord)
  protected async _mapEventUndoExecuteRecord({ executeRecordItem }: _EventUndoExecuteRecord): Promise<void> {
    await undoExecution(executeRecordItem, this.slowStep);
  }
}
