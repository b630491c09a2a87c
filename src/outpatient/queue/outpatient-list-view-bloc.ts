import { catchError, filter, from, map, merge, of, Subject, switchMap, throttleTime } from "rxjs";
import { errorSummary } from "@/base-business/error-text";
import { onlineMessageManager } from "@/base-business/online-message/online-message-manager";
import { session } from "@/base-business/session";
import { Toast } from "@/base-ui/toast/toast";
import type { Filters } from "@/base-ui/widgets/filter/filters";
import { BaseLoadingState } from "@/bloc/base-loading-state";
import { Bloc, BlocEvent, type EventHandler } from "@/bloc/bloc";
import type { Patient } from "@/data/patient/patient";
import { PatientAgent } from "@/data/patient/patient-agent";
import { OutpatientDraftManager } from "../data/consultation-drafts";
import type { OutpatientConsultationItem, OutpatientInvoiceDetail } from "../data/consultation-sheet";
import { imService } from "../data/im-service";
import { OutpatientAgent, type VisitStatusChange } from "../data/outpatient-agent";
import { OutpatientTabId } from "../data/outpatient-codes";
import type { OutpatientListItem, OutpatientOrderSearchResult } from "../data/outpatient-replies";
import { withDrafts } from "./queue-rows";

export interface OutpatientListOptions {
  /** none: visits and online consultations alike */
  tab?: OutpatientTabId | undefined;
  /** Given: the list searches all days for it, and is empty as long as it is. */
  searchContent?: string | undefined;
}

const pageSize = 20;

export class State extends BaseLoadingState {
  override loading = true;
  keyword = "";
  /** none: today, with what is left of the days before */
  day: Date | undefined;
  sheets: readonly OutpatientListItem[] = [];
  drafts: readonly OutpatientInvoiceDetail[] = [];
  hasMore = false;
  /** how much later it is on the service than here */
  clockLead = 0;

  get rows(): OutpatientListItem[] {
    return withDrafts(this.sheets, this.drafts);
  }

  clone(): State {
    return Object.assign(new State(), this);
  }
}

class _EventInit extends BlocEvent {}
class _EventReloadData extends BlocEvent {}
class _EventLoadMore extends BlocEvent {}
class _EventLoadDataWithOutLoading extends BlocEvent {}
class _EventChangeFilter extends BlocEvent {
  constructor(readonly filter: Filters) {
    super();
  }
}
class _EventSearchPatient extends BlocEvent {
  constructor(readonly keyword: string) {
    super();
  }
}
class _EventModifyStatus extends BlocEvent {
  constructor(readonly data: VisitStatusChange) {
    super();
  }
}

interface Reply {
  offset: number;
  page?: OutpatientOrderSearchResult | undefined;
  error?: unknown;
}

/** The rows of one queue, or of a search, kept as they are on the service. */
export class OutpatientListViewBloc extends Bloc<State> {
  readonly innerState = new State();
  private readonly _loadDataTrigger = new Subject<number>();
  /** how many sheets the list shall hold once it has loaded */
  private wanted = pageSize;
  /** The loaded sheets may have changed: the next load begins with the first one. */
  private isOutdated = true;

  constructor(private readonly options: OutpatientListOptions) {
    super();
    this.innerState.keyword = options.searchContent ?? "";
    void this.dispatch(new _EventInit());
  }

  override initialState(): State {
    return this.innerState;
  }

  override createEventHandlers(): Map<typeof BlocEvent, EventHandler<State>> {
    return new Map<any, EventHandler<State>>([
      [_EventInit, this._mapEventInit],
      [_EventReloadData, this._mapEventReloadData],
      [_EventLoadMore, this._mapEventLoadMore],
      [_EventLoadDataWithOutLoading, this._mapEventLoadDataWithOutLoading],
      [_EventChangeFilter, this._mapEventChangeFilter],
      [_EventSearchPatient, this._mapEventSearchPatient],
      [_EventModifyStatus, this._mapEventModifyStatus],
    ]);
  }

  requestReloadDate(): Promise<void> {
    return this.dispatch(new _EventReloadData());
  }
  requestLoadMore(): Promise<void> {
    return this.dispatch(new _EventLoadMore());
  }
  /** Loads anew while the rows stay on the screen. */
  requestLoadDataWithOutLoading(): Promise<void> {
    return this.dispatch(new _EventLoadDataWithOutLoading());
  }
  /** `filter`: the selection of a search bar, whose time choice is the day */
  requestChangeFilter(filter: Filters): Promise<void> {
    return this.dispatch(new _EventChangeFilter(filter));
  }
  requestSearchPatient(keyword: string): Promise<void> {
    return this.dispatch(new _EventSearchPatient(keyword));
  }
  requestModifyStatus(data: VisitStatusChange): Promise<void> {
    return this.dispatch(new _EventModifyStatus(data));
  }

  private async _mapEventInit(): Promise<void> {
    this._loadDataTrigger
      .pipe(switchMap((offset) => this.loadPage(offset)))
      .subscribe((reply) => this.take(reply))
      .addToDisposableBag(this);
    merge(OutpatientAgent.changeObserver, onlineMessageManager.outpatientMsgObserver)
      // one step on the service can be told several times
      .pipe(throttleTime(300, undefined, { leading: true, trailing: true }))
      .subscribe(() => this.reloadQuietly())
      .addToDisposableBag(this);
    OutpatientDraftManager.clinicInstance.observer.subscribe(() => this.loadDraft()).addToDisposableBag(this);
    PatientAgent.changeObserver.subscribe((patient) => this.replacePatient(patient)).addToDisposableBag(this);
    this.followChats();
    this.startAnew();
  }

  private async _mapEventReloadData(): Promise<void> {
    this.startAnew();
  }

  private async _mapEventLoadMore(): Promise<void> {
    const { loading, hasMore, sheets } = this.innerState;
    if (loading || !hasMore) return;
    this.wanted = sheets.length + pageSize;
    this.load();
  }

  private async _mapEventLoadDataWithOutLoading(): Promise<void> {
    this.isOutdated = true;
    this.load();
  }

  private async _mapEventChangeFilter({ filter }: _EventChangeFilter): Promise<void> {
    this.innerState.day = filter.getTimeRanges()?.start;
    this.startAnew();
  }

  private async _mapEventSearchPatient({ keyword }: _EventSearchPatient): Promise<void> {
    this.innerState.keyword = keyword;
    this.startAnew();
  }

  private async _mapEventModifyStatus({ data }: _EventModifyStatus): Promise<void> {
    try {
      const changed = await OutpatientAgent.putOutpatientInvoiceStatus(data);
      const row = this.innerState.sheets.find(({ id }) => id === changed?.id);
      if (!row || !changed) return;
      const { status, statusName, statusLastModified } = changed;
      Object.assign(row, { status, statusName, statusLastModified });
      this.publish();
    } catch (error) {
      void Toast.show(errorSummary(error), { warning: true });
    }
  }

  // ------------------------------------------------------------ loading

  private startAnew(): void {
    Object.assign(this.innerState, { sheets: [], drafts: [], hasMore: false });
    this.wanted = pageSize;
    this.isOutdated = true;
    this.load();
  }

  private load(): void {
    this.innerState.startLoading();
    this.publish();
    this.ask();
  }

  private reloadQuietly(): void {
    this.isOutdated = true;
    this.ask();
  }

  /** Whatever is still on its way is no longer waited for: this load brings it as well. */
  private ask(): void {
    this._loadDataTrigger.next(this.isOutdated ? 0 : this.innerState.sheets.length);
  }

  private loadPage(offset: number) {
    const { keyword, day } = this.innerState;
    if (this.options.searchContent !== undefined && !keyword) return of<Reply>({ offset });
    const { tab } = this.options;
    const query = { keyword, tab, offset, pageSize: this.wanted - offset, beginDate: day, endDate: day };
    return from(Promise.all([OutpatientAgent.getOutpatientList(query), this.loadDraft()])).pipe(
      map(([page]): Reply => ({ offset, page })),
      catchError((error) => of<Reply>({ offset, error })),
    );
  }

  private take({ offset, page, error }: Reply): void {
    const state = this.innerState;
    if (error !== undefined) {
      // nobody has asked for a quiet reload, and the next one makes up for it
      if (!state.loading) return;
      state.setLoadingError(error);
      if (state.rows.length > 0 && offset === 0) void Toast.show(errorSummary(error), { warning: true });
    } else {
      const { result = [], totalCount = 0, currentTime } = page ?? {};
      const before = state.sheets.slice(0, offset);
      // someone who has come meanwhile moves the others on by one
      const known = new Set(before.map(({ id }) => id));
      state.sheets = [...before, ...result.filter(({ id }) => !known.has(id))];
      state.hasMore = result.length > 0 && offset + result.length < totalCount;
      if (currentTime) state.clockLead = currentTime.getTime() - Date.now();
      this.isOutdated = false;
      state.stopLoading();
    }
    this.publish();
  }

  /** Drafts stand in today's queue: they are what the doctor still has to finish. */
  private _includeDraft(): boolean {
    const { tab, searchContent } = this.options;
    return tab === OutpatientTabId.normal && searchContent === undefined && !this.innerState.day;
  }

  private async loadDraft(): Promise<void> {
    const drafts = this._includeDraft() ? await OutpatientDraftManager.clinicInstance.getAllDrafts().catchIgnore() : [];
    // the day may have been changed meanwhile
    this.innerState.drafts = (this._includeDraft() && drafts) || [];
    if (!this.innerState.loading) this.publish();
  }

  // ------------------------------------------------------------ what happens elsewhere

  private replacePatient(patient: Patient): void {
    const rows = this.innerState.sheets.filter((row) => row.patient?.id === patient.id);
    for (const row of rows) row.patient = patient;
    if (rows.length > 0) this.publish();
  }

  private followChats(): void {
    imService.allNewMessageObserver
      .pipe(filter(({ fromUserId }) => fromUserId !== session.employeeId))
      .subscribe(({ conversationId }) => {
        const row = this.countUnread(conversationId, (count) => count + 1);
        if (!row) return;
        const { sheets } = this.innerState;
        this.innerState.sheets = [row, ...sheets.filter((other) => other !== row)];
        this.publish();
      })
      .addToDisposableBag(this);
    imService.allReadObserver.subscribe((id) => this.countUnread(id, () => 0)).addToDisposableBag(this);
    imService.markAsReadObserver
      .subscribe(({ conversationId }) => this.countUnread(conversationId, (count) => Math.max(count - 1, 0)))
      .addToDisposableBag(this);
  }

  private countUnread(conversationId: string | undefined, change: (count: number) => number) {
    const isMeant = (chat: OutpatientConsultationItem | undefined) => !!chat && chat.conversationId === conversationId;
    const row = this.innerState.sheets.find(({ consultation }) => isMeant(consultation));
    if (!row) return undefined;
    row.consultation!.unReadCount = change(row.consultation!.unReadCount ?? 0);
    this.publish();
    return row;
  }

  private publish(): void {
    this.emitState(this.innerState.clone());
  }
}
