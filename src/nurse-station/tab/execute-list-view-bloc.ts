/*
 * Loads the execution sheets of a tab, or those found by a search, page by page. Whether there is
 * a `tabType` decides between the two: a tab has a filter and may have drafts, a search has a
 * keyword and neither of them. The state holds the current selection, and the query is built from
 * it again for each page. Published changes go to the paged list, while drafts are loaded on their
 * own and shown in front of its rows.
 */
import { merge } from "rxjs";
import { onlineMessageManager } from "@/base-business/online-message/online-message-manager";
import type { Filters } from "@/base-ui/widgets/filter/filters";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import type { ListPage } from "@/bloc/paged-list";
import { PagedListBloc, PagedListState } from "@/bloc/paged-list-bloc";
import type { ChargeInvoiceDetailData } from "@/charge/data/charge-records";
import { ExecuteInvoiceDraftManager } from "../data/execute-drafts";
import { ExecuteSourceType, ExecuteTabType } from "../data/nurse-codes";
import { PatientOrderDataAgent } from "../data/patient-order-data-agent";
import { ExecuteFilter, matchesDraft, queryOf } from "./execute-filter";

export interface ExecuteListOptions {
  /** undefined for a search in all kinds of sheets */
  tabType?: ExecuteTabType | undefined;
  sourceType?: ExecuteSourceType | undefined;
  /** for a search: the first text; the list is empty while the text is */
  initialValue?: string | undefined;
}

export class State extends PagedListState<ChargeInvoiceDetailData> {
  /** the current selection */
  filter: Filters | undefined;
  /** the drafts of this device that match the selection */
  drafts: readonly ChargeInvoiceDetailData[] = [];

  /**
   * Drafts come first but stay outside `list`, whose rows are paged by offset on the service.
   */
  get rows(): readonly ChargeInvoiceDetailData[] {
    return [...this.drafts, ...this.list.rows];
  }
}

class _EventReload extends BlocEvent {}
class _EventChangeFilter extends BlocEvent {
  constructor(readonly filter: Filters) {
    super();
  }
}

/** The execution sheets of one tab, or of a search. */
export class ExecuteListViewBloc extends PagedListBloc<ChargeInvoiceDetailData, State> {
  constructor(private readonly options: ExecuteListOptions) {
    // Gives the base class a keyword for a search, an empty one if need be, and undefined for a
    // tab.
    super(State, options.tabType === undefined ? (options.initialValue ?? "") : undefined);
    const { tabType } = options;
    // A search keeps an undefined filter, which makes `query` send no conditions from one.
    if (tabType !== undefined) this.innerState.filter = new ExecuteFilter(tabType).getSelection();
  }

  requestReload(): Promise<void> {
    return this.dispatch(new _EventReload());
  }
  /** `filter`: a selection of `ExecuteFilter` */
  requestChangeFilter(filter: Filters): Promise<void> {
    return this.dispatch(new _EventChangeFilter(filter));
  }

  protected followChanges(): void {
    const { list } = this.innerState;
    const { sPatientOrderExecutePublisher, patientOrderExecuteInvoicePublisher } = PatientOrderDataAgent;
    // changes made on this device, and changes made elsewhere
    const changes = merge(
      sPatientOrderExecutePublisher,
      patientOrderExecuteInvoicePublisher,
      onlineMessageManager.chargeMsgObserver,
    );
    list.follow(changes).addToDisposableBag(this);
    // Drafts have a listener of their own, so a change to them reads the drafts again without a
    // request for the sheets.
    ExecuteInvoiceDraftManager.instance.changeListener.subscribe(() => this.loadDraft()).addToDisposableBag(this);
    void this.loadDraft();
  }

  /** Loads the drafts. They aren't shown in a search, nor in the list of executions. */
  private async loadDraft(): Promise<void> {
    const { tabType } = this.options;
    // This also guarantees the filter used below, since the constructor sets one for each defined
    // tab.
    if (tabType === undefined || tabType === ExecuteTabType.myExecute) return;
    // Drafts that can't be read count as none, and the sheets still appear.
    const drafts = (await ExecuteInvoiceDraftManager.instance.getAllDrafts().catchIgnore()) ?? [];
    // Built after the wait, so that a selection changed in the meantime applies to these drafts.
    const query = queryOf(tabType, this.innerState.filter!);
    this.innerState.drafts = drafts.filter((draft) => matchesDraft(query, draft));
    this.update();
  }

  @actionEvent(_EventReload)
  protected _mapEventReload(): Promise<void> {
    return this.innerState.list.reload();
  }

  protected override async _mapEventSearchPatient(event: { keyword: string }): Promise<void> {
    // The same text again is ignored, which saves loading the same result twice.
    if (event.keyword !== this.innerState.keyword) await super._mapEventSearchPatient(event);
  }

  @actionEvent(_EventChangeFilter)
  protected async _mapEventChangeFilter({ filter }: _EventChangeFilter): Promise<void> {
    // Must be set before the two loads, as both read it. They run side by side, and the event is
    // finished when both are.
    this.innerState.filter = filter;
    await Promise.all([this.innerState.list.restart(), this.loadDraft()]);
  }

  protected async query(offset: number, limit: number): Promise<ListPage<ChargeInvoiceDetailData>> {
    const { tabType, sourceType = ExecuteSourceType.clinic } = this.options;
    const { keyword, filter } = this.innerState;
    // For a tab the period is worked out anew with each page; a search gets an empty query.
    const query = tabType !== undefined && filter ? queryOf(tabType, filter) : {};
    // The nurse's own executions come from another request, which takes just the period and the
    // page. Status, source and keyword go to the general list only.
    const page = await (tabType === ExecuteTabType.myExecute
      ? PatientOrderDataAgent.getMyExecuteList({
          beginDate: query.timeRange?.start,
          endTime: query.timeRange?.end,
          limit,
          offset,
        })
      : PatientOrderDataAgent.getPatientOrderList({
          ...(tabType !== undefined && { tab: tabType }),
          ...query,
          source: sourceType,
          keyword,
          offset,
          limit,
        }));
    // A missing reply becomes an empty page.
    return { rows: page?.result ?? [], totalCount: page?.totalCount };
  }
}
