import { merge } from "rxjs";
import { onlineMessageManager } from "@/base-business/online-message/online-message-manager";
import type { Filters } from "@/base-ui/widgets/filter/filters";
import { actionEvent, Bloc, BlocEvent, type EventHandler } from "@/bloc/bloc";
import { type ListPage, PagedList } from "@/bloc/paged-list";
import type { ChargeInvoiceDetailData } from "@/charge/data/charge-records";
import { ExecuteInvoiceDraftManager } from "../data/execute-drafts";
import { ExecuteSourceType, ExecuteTabType } from "../data/nurse-codes";
import { PatientOrderDataAgent } from "../data/patient-order-data-agent";
import { ExecuteFilter, matchesDraft, queryOf } from "./execute-filter";

export interface ExecuteListOptions {
  /** nothing: sheets of any kind are searched */
  tabType?: ExecuteTabType | undefined;
  sourceType?: ExecuteSourceType | undefined;
  /** of a search, which is empty as long as it is */
  initialValue?: string | undefined;
}

export class State {
  keyword = "";
  /** the selection in force */
  filter: Filters | undefined;
  /** those of this device that the selection lets through */
  drafts: readonly ChargeInvoiceDetailData[] = [];

  constructor(readonly list: PagedList<ChargeInvoiceDetailData>) {}

  get rows(): readonly ChargeInvoiceDetailData[] {
    return [...this.drafts, ...this.list.rows];
  }

  clone(): State {
    return Object.assign(new State(this.list), this);
  }
}

class _EventInit extends BlocEvent {}
class _EventReload extends BlocEvent {}
class _EventSearchPatient extends BlocEvent {
  constructor(readonly keyword: string) {
    super();
  }
}
class _EventChangeFilter extends BlocEvent {
  constructor(readonly filter: Filters) {
    super();
  }
}

/** The execution sheets of one tab, or of a search. */
export class ExecuteListViewBloc extends Bloc<State> {
  readonly innerState = new State(
    new PagedList(
      (offset, limit) => this.query(offset, limit),
      () => this.update(),
    ),
  );

  constructor(private readonly options: ExecuteListOptions) {
    super();
    const { tabType, initialValue = "" } = options;
    this.innerState.keyword = initialValue;
    if (tabType !== undefined) this.innerState.filter = new ExecuteFilter(tabType).getSelection();
    void this.dispatch(new _EventInit());
  }

  override initialState(): State {
    return this.innerState;
  }

  /** Handlers are bound by `actionEvent`. */
  override createEventHandlers(): Map<any, EventHandler<State>> {
    return new Map();
  }

  private update(): void {
    this.emitState(this.innerState.clone());
  }

  requestReload(): Promise<void> {
    return this.dispatch(new _EventReload());
  }
  requestSearchPatient(keyword: string): Promise<void> {
    return this.dispatch(new _EventSearchPatient(keyword));
  }
  /** `filter`: a selection of `ExecuteFilter` */
  requestChangeFilter(filter: Filters): Promise<void> {
    return this.dispatch(new _EventChangeFilter(filter));
  }

  @actionEvent(_EventInit)
  protected async _mapEventInit(): Promise<void> {
    const { list } = this.innerState;
    const { sPatientOrderExecutePublisher, patientOrderExecuteInvoicePublisher } = PatientOrderDataAgent;
    // executed on this device; paid, changed or executed elsewhere
    const changes = merge(
      sPatientOrderExecutePublisher,
      patientOrderExecuteInvoicePublisher,
      onlineMessageManager.chargeMsgObserver,
    );
    list.follow(changes).addToDisposableBag(this);
    ExecuteInvoiceDraftManager.instance.changeListener.subscribe(() => this.loadDraft()).addToDisposableBag(this);
    await Promise.all([list.reload(), this.loadDraft()]);
  }

  /** Drafts stand among the sheets that were opened: not among executions, and not in a search. */
  private async loadDraft(): Promise<void> {
    const { tabType } = this.options;
    if (tabType === undefined || tabType === ExecuteTabType.myExecute) return;
    const drafts = (await ExecuteInvoiceDraftManager.instance.getAllDrafts().catchIgnore()) ?? [];
    const query = queryOf(tabType, this.innerState.filter!);
    this.innerState.drafts = drafts.filter((draft) => matchesDraft(query, draft));
    this.update();
  }

  @actionEvent(_EventReload)
  protected _mapEventReload(): Promise<void> {
    return this.innerState.list.reload();
  }

  @actionEvent(_EventSearchPatient)
  protected async _mapEventSearchPatient({ keyword }: _EventSearchPatient): Promise<void> {
    if (keyword === this.innerState.keyword) return;
    this.innerState.keyword = keyword;
    await this.innerState.list.restart();
  }

  @actionEvent(_EventChangeFilter)
  protected async _mapEventChangeFilter({ filter }: _EventChangeFilter): Promise<void> {
    this.innerState.filter = filter;
    await Promise.all([this.innerState.list.restart(), this.loadDraft()]);
  }

  private async query(offset: number, limit: number): Promise<ListPage<ChargeInvoiceDetailData>> {
    const { tabType, sourceType = ExecuteSourceType.clinic } = this.options;
    const { keyword, filter } = this.innerState;
    if (tabType === undefined && !keyword) return { rows: [], totalCount: 0 };
    const { result = [], totalCount = 0 } = await PatientOrderDataAgent.getPatientOrderList({
      ...(tabType !== undefined && filter && { tab: tabType, ...queryOf(tabType, filter) }),
      ...{ source: sourceType, keyword, offset, limit },
    });
    return { rows: result, totalCount };
  }
}
