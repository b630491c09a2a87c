import { merge } from "rxjs";
import { errorSummary } from "@/base-business/error-text";
import { onlineMessageManager } from "@/base-business/online-message/online-message-manager";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import type { Filters } from "@/base-ui/widgets/filter/filters";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import type { ListPage } from "@/bloc/paged-list";
import { PagedListBloc, PagedListState } from "@/bloc/paged-list-bloc";
import type { Patient } from "@/data/patient/patient";
import { PatientAgent } from "@/data/patient/patient-agent";
import { OutpatientDraftManager } from "../data/consultation-drafts";
import type { OutpatientInvoiceDetail } from "../data/consultation-sheet";
import { imService } from "../data/online/im-service";
import type { OutpatientConsultationItem } from "../data/online/online-consultation";
import { OutpatientAgent, type VisitStatusChange } from "../data/outpatient-agent";
import { OutpatientTabId } from "../data/outpatient-codes";
import type { OutpatientListItem } from "../data/outpatient-replies";
import { withDrafts } from "./queue-rows";

export interface OutpatientListOptions {
  /** without it, the list has both visits and online consultations */
  tab?: OutpatientTabId | undefined;
  /** If given, the list shows the search results of all days. It is empty while the text is. */
  searchContent?: string | undefined;
}

export class State extends PagedListState<OutpatientListItem> {
  filter: Filters | undefined;
  _drafts: readonly OutpatientInvoiceDetail[] = [];
  /** by how many milliseconds the service's clock is ahead of this device's */
  clockLead = 0;

  /**
   * Without it, the list shows today and what is left of earlier days. It is worked out anew each time, because the list
   * may stay open past midnight.
   */
  get day(): Date | undefined {
    return this.filter?.getTimeRanges()?.start;
  }

  get rows(): OutpatientListItem[] {
    return withDrafts(this.list.rows, this._drafts);
  }
}

class _EventChangeFilter extends BlocEvent {
  constructor(readonly filter: Filters) {
    super();
  }
}
class _EventModifyStatus extends BlocEvent {
  constructor(readonly data: VisitStatusChange) {
    super();
  }
}

/** The rows of a queue or a search. They follow changes on the service. */
export class OutpatientListViewBloc extends PagedListBloc<OutpatientListItem, State> {
  private readonly changing = new OneRequest(this);

  constructor(private readonly options: OutpatientListOptions) {
    super(State, options.searchContent);
  }

  /** `filter` is the selection of a search bar, whose time is the day to show. */
  requestChangeFilter(filter: Filters): Promise<void> {
    return this.dispatch(new _EventChangeFilter(filter));
  }
  requestModifyStatus(data: VisitStatusChange): Promise<void> {
    return this.dispatch(new _EventModifyStatus(data));
  }

  protected followChanges(): void {
    const { list } = this.innerState;
    const { outpatientMsgObserver, patientOrderSheetLockMsgObserver } = onlineMessageManager;
    // a visit counts as begun while somebody works on its sheet
    const news = merge(OutpatientAgent.changeObserver, outpatientMsgObserver, patientOrderSheetLockMsgObserver);
    list.follow(news).addToDisposableBag(this);
    OutpatientDraftManager.clinicInstance.observer.subscribe(() => this.loadDraft()).addToDisposableBag(this);
    PatientAgent.changeObserver.subscribe((patient) => this.replacePatient(patient)).addToDisposableBag(this);
    this.followChats();
  }

  @actionEvent(_EventChangeFilter)
  protected async _mapEventChangeFilter({ filter }: _EventChangeFilter): Promise<void> {
    this.innerState.filter = filter;
    await this.innerState.list.restart();
  }

  @actionEvent(_EventModifyStatus)
  protected async _mapEventModifyStatus({ data }: _EventModifyStatus): Promise<void> {
    try {
      const changed = await this.changing.run("正在提交", () => OutpatientAgent.putOutpatientInvoiceStatus(data));
      const row = this.innerState.list.rows.find(({ id }) => id === changed?.id);
      if (!row || !changed) return;
      const { status, statusName, statusLastModified } = changed;
      Object.assign(row, { status, statusName, statusLastModified });
      this.update();
    } catch (error) {
      void Toast.show(errorSummary(error), { warning: true });
    }
  }

  // ------------------------------------------------------------ loading

  protected async query(offset: number, pageSize: number): Promise<ListPage<OutpatientListItem>> {
    const { tab } = this.options;
    const { keyword, day } = this.innerState;
    const query = { keyword, tab, offset, pageSize, beginDate: day, endDate: day };
    const [page] = await Promise.all([OutpatientAgent.getOutpatientList(query), this.loadDraft()]);
    const { result = [], totalCount, currentTime } = page ?? {};
    if (currentTime) this.innerState.clockLead = currentTime.getTime() - Date.now();
    // the service's draft id may belong to a draft on another device
    for (const row of result) row.draftId = undefined;
    return { rows: result, totalCount };
  }

  /** Drafts are only shown in today's queue, because the doctor still has to finish them. */
  private _includeDraft(): boolean {
    const { tab, searchContent } = this.options;
    return tab === OutpatientTabId.normal && searchContent === undefined && !this.innerState.day;
  }

  private async loadDraft(): Promise<void> {
    const drafts = this._includeDraft() ? await OutpatientDraftManager.clinicInstance.getAllDrafts().catchIgnore() : [];
    // the day may have been changed meanwhile
    this.innerState._drafts = (this._includeDraft() && drafts) || [];
    this.update();
  }

  // ------------------------------------------------------------ what happens elsewhere

  private replacePatient(patient: Patient): void {
    const rows = this.innerState.list.rows.filter((row) => row.patient?.id === patient.id);
    for (const row of rows) row.patient = patient;
    if (rows.length > 0) this.update();
  }

  private followChats(): void {
    imService.writtenObserver
      .subscribe(({ conversationId }) => {
        const row = this.countUnread(conversationId, (count) => count + 1);
        if (!row) return;
        const { list } = this.innerState;
        list.rows = [row, ...list.rows.filter((other) => other !== row)];
        this.update();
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
    this.update();
    return row;
  }
}
