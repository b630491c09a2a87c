/*
 * Loads the insurance statements of one month, reveals them in steps and opens a chosen one as a
 * PDF. Requests become events, and the handlers change the state by emitting copies. Reloads and
 * changes of month both pass through load, which clears the list and pushes the period into a
 * Subject; the subscription made in the constructor fetches it and emits the result. Showing more
 * rows needs no request, since the whole month is already in the state.
 */
import { Subject, switchMap } from "rxjs";
import { errorToStr } from "@/base-business/error-text";
import { urlLauncher } from "@/base-business/native/url-launcher";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import type { FilterGroup } from "@/base-ui/widgets/filter/filters";
import { BaseLoadingState } from "@/bloc/base-loading-state";
import { actionEvent, Bloc, BlocEvent } from "@/bloc/bloc";
import { KIVError } from "@/common-base-module/errors";
import { SettlementAgent, type SettlementPeriod, type SettlementStatement } from "./data/settlement-agent";
import { pastMonth } from "./settlement-months";

/**
 * Also the number of rows that the list view draws at first.
 */
const pageSize = 10;

export class State extends BaseLoadingState {
  override loading = true;
  allSettlementList: readonly SettlementStatement[] = [];
  /** the number of statements shown */
  currentDisplayIndex = 0;
  paramOptions: SettlementPeriod = pastMonth(1).info;

  /**
   * currentDisplayIndex may exceed the number of statements: with 12 of them and an index of 20,
   * slice returns the 12 and hasMore is false.
   */
  get settlementList(): readonly SettlementStatement[] {
    return this.allSettlementList.slice(0, this.currentDisplayIndex);
  }

  get hasMore(): boolean {
    return this.currentDisplayIndex < this.allSettlementList.length;
  }

  /**
   * Copies the fields, then the change, in which an explicit undefined overwrites, as load does to
   * clear loadError. The getters live on the prototype and are computed anew from the copy. Don't
   * put settlementList or hasMore into a change: assigning to a getter without a setter throws.
   */
  clone(change: Partial<State> = {}): State {
    return Object.assign(new State(), this, change);
  }
}

class _EventReload extends BlocEvent {}
class _EventLoadMore extends BlocEvent {}
class _EventChangeFilter extends BlocEvent {
  constructor(readonly filters: FilterGroup) {
    super();
  }
}
class _EventPreviewSettlementPdf extends BlocEvent {
  constructor(readonly data: SettlementStatement) {
    super();
  }
}

export class ShebaoSettlementListBloc extends Bloc<State> {
  private readonly _loadTrigger = new Subject<SettlementPeriod>();
  private readonly preview = new OneRequest(this);

  constructor() {
    super();
    // switchMap drops the answer for an earlier month once another is requested. The catch stands
    // inside it and turns a failure into a value, because an error in the outer stream would end
    // the subscription, and later reloads would have no effect.
    this._loadTrigger
      .pipe(switchMap((period) => SettlementAgent.getStatements(period).catch((error: unknown) => new KIVError(error))))
      .subscribe((result) =>
        this.change(
          result instanceof KIVError
            ? { loading: false, loadError: result.detailError }
            : { loading: false, allSettlementList: result, currentDisplayIndex: pageSize },
        ),
      )
      .addToDisposableBag(this);
    // Has to follow the subscription, because a Subject doesn't keep values for those who
    // subscribe later.
    this.requestReload();
  }

  override initialState(): State {
    return new State();
  }

  requestReload(): void {
    void this.dispatch(new _EventReload());
  }
  requestLoadMore(): void {
    void this.dispatch(new _EventLoadMore());
  }
  requestChangeFilter(filters: FilterGroup): void {
    void this.dispatch(new _EventChangeFilter(filters));
  }
  requestPreviewSettlementPdf(data: SettlementStatement): void {
    void this.dispatch(new _EventPreviewSettlementPdf(data));
  }

  private change(change: Partial<State>): void {
    this.emitState(this.currentState.clone(change));
  }

  @actionEvent(_EventReload)
  protected load(month: Partial<State> = {}): void {
    // The old rows go at once, so they can't stand under another month or remain after a failure.
    // A new period has to be in the state before the next line reads it.
    this.change({ ...month, allSettlementList: [], currentDisplayIndex: 0, loading: true, loadError: undefined });
    this._loadTrigger.next(this.currentState.paramOptions);
  }

  @actionEvent(_EventLoadMore)
  protected _mapEventLoadMore(): void {
    // While a month is loading, index and length are both 0, so hasMore is false and scrolling
    // changes nothing.
    const { hasMore, currentDisplayIndex } = this.currentState;
    if (hasMore) this.change({ currentDisplayIndex: currentDisplayIndex + pageSize });
  }

  @actionEvent(_EventChangeFilter)
  protected _mapEventChangeFilter({ filters }: _EventChangeFilter): void {
    const [month] = filters.getCurrentItems();
    // With no month selected, the period is empty rather than the former one.
    this.load({ paramOptions: month?.info ?? {} });
  }

  @actionEvent(_EventPreviewSettlementPdf)
  protected async _mapEventPreviewSettlementPdf({ data: { id } }: _EventPreviewSettlementPdf): Promise<void> {
    // The address is requested by id, so a tap on a statement without one does nothing.
    if (!id) return;
    try {
      // opened outside the client, because not every web view can show PDFs
      await this.preview.run("正在打开", async () => urlLauncher.launch(await SettlementAgent.getStatementPdfUrl(id)));
    } catch (error) {
      void Toast.show(`无法打开清算单：${errorToStr(error)}`, { warning: true });
    }
  }
}
