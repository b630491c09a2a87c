import { filter, merge } from "rxjs";
import { errorSummary } from "@/base-business/error-text";
import { onlineMessageManager } from "@/base-business/online-message/online-message-manager";
import { session } from "@/base-business/session";
import { Toast } from "@/base-ui/toast/toast";
import type { Filters } from "@/base-ui/widgets/filter/filters";
import { Bloc, BlocEvent, type EventHandler } from "@/bloc/bloc";
import { type ListPage, PagedList } from "@/bloc/paged-list";
import type { Patient } from "@/data/patient/patient";
import { PatientAgent } from "@/data/patient/patient-agent";
import { OutpatientDraftManager } from "../data/consultation-drafts";
import type { OutpatientConsultationItem, OutpatientInvoiceDetail } from "../data/consultation-sheet";
import { imService } from "../data/im-service";
import { OutpatientAgent, type VisitStatusChange } from "../data/outpatient-agent";
import { OutpatientTabId } from "../data/outpatient-codes";
import type { OutpatientListItem } from "../data/outpatient-replies";
import { withDrafts } from "./queue-rows";

export interface OutpatientListOptions {
  /** none: visits and online consultations alike */
  tab?: OutpatientTabId | undefined;
  /** Given: the list searches all days for it, and is empty as long as it is. */
  searchContent?: string | undefined;
}

export class State {
  keyword = "";
  /** none: today, with what is left of the days before */
  day: Date | undefined;
  drafts: readonly OutpatientInvoiceDetail[] = [];
  /** how much later it is on the service than here */
  clockLead = 0;

  constructor(readonly list: PagedList<OutpatientListItem>) {}

  get rows(): OutpatientListItem[] {
    return withDrafts(this.list.rows, this.drafts);
  }

  clone(): State {
    return Object.assign(new State(this.list), this);
  }
}

class _EventInit extends BlocEvent {}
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

/** The rows of one queue, or of a search, kept as they are on the service. */
export class OutpatientListViewBloc extends Bloc<State> {
  readonly innerState = new State(
    new PagedList(
      (offset, limit) => this.query(offset, limit),
      () => this.publish(),
    ),
  );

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
      [_EventChangeFilter, this._mapEventChangeFilter],
      [_EventSearchPatient, this._mapEventSearchPatient],
      [_EventModifyStatus, this._mapEventModifyStatus],
    ]);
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
    const { list } = this.innerState;
    list
      .follow(merge(OutpatientAgent.changeObserver, onlineMessageManager.outpatientMsgObserver))
      .addToDisposableBag(this);
    OutpatientDraftManager.clinicInstance.observer.subscribe(() => this.loadDraft()).addToDisposableBag(this);
    PatientAgent.changeObserver.subscribe((patient) => this.replacePatient(patient)).addToDisposableBag(this);
    this.followChats();
    await list.reload();
  }

  private async _mapEventChangeFilter({ filter }: _EventChangeFilter): Promise<void> {
    this.innerState.day = filter.getTimeRanges()?.start;
    await this.innerState.list.restart();
  }

  private async _mapEventSearchPatient({ keyword }: _EventSearchPatient): Promise<void> {
    this.innerState.keyword = keyword;
    await this.innerState.list.restart();
  }

  private async _mapEventModifyStatus({ data }: _EventModifyStatus): Promise<void> {
    try {
      const changed = await OutpatientAgent.putOutpatientInvoiceStatus(data);
      const row = this.innerState.list.rows.find(({ id }) => id === changed?.id);
      if (!row || !changed) return;
      const { status, statusName, statusLastModified } = changed;
      Object.assign(row, { status, statusName, statusLastModified });
      this.publish();
    } catch (error) {
      void Toast.show(errorSummary(error), { warning: true });
    }
  }

  // ------------------------------------------------------------ loading

  private async query(offset: number, pageSize: number): Promise<ListPage<OutpatientListItem>> {
    const { tab, searchContent } = this.options;
    const { keyword, day } = this.innerState;
    if (searchContent !== undefined && !keyword) return { rows: [], totalCount: 0 };
    const query = { keyword, tab, offset, pageSize, beginDate: day, endDate: day };
    const [page] = await Promise.all([OutpatientAgent.getOutpatientList(query), this.loadDraft()]);
    const { result = [], totalCount = 0, currentTime } = page ?? {};
    if (currentTime) this.innerState.clockLead = currentTime.getTime() - Date.now();
    return { rows: result, totalCount };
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
    this.publish();
  }

  // ------------------------------------------------------------ what happens elsewhere

  private replacePatient(patient: Patient): void {
    const rows = this.innerState.list.rows.filter((row) => row.patient?.id === patient.id);
    for (const row of rows) row.patient = patient;
    if (rows.length > 0) this.publish();
  }

  private followChats(): void {
    imService.allNewMessageObserver
      .pipe(filter(({ fromUserId }) => fromUserId !== session.employeeId))
      .subscribe(({ conversationId }) => {
        const row = this.countUnread(conversationId, (count) => count + 1);
        if (!row) return;
        const { list } = this.innerState;
        list.rows = [row, ...list.rows.filter((other) => other !== row)];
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
    const row = this.innerState.list.rows.find(({ consultation }) => isMeant(consultation));
    if (!row) return undefined;
    row.consultation!.unReadCount = change(row.consultation!.unReadCount ?? 0);
    this.publish();
    return row;
  }

  private publish(): void {
    this.emitState(this.innerState.clone());
  }
}
