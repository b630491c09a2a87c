import type { Range } from "@/base-ui/utils/collections";
import { CommonFilterId, type Filters } from "@/base-ui/widgets/filter/filters";
import { Bloc, BlocEvent, type EventHandler } from "@/bloc/bloc";
import { type ListPage, PagedList } from "@/bloc/paged-list";
import { RevisitAgent } from "@/data/revisit/revisit-agent";
import { RevisitTab, RevisitType } from "@/data/revisit/revisit-codes";
import type { RevisitRecordDetail } from "@/data/revisit/revisit-records";

export interface RevisitListOptions {
  tab?: RevisitTab | undefined;
  /** Given: the list searches the whole tab for it, and is empty as long as it is. */
  searchContent?: string | undefined;
}

export class State {
  keyword = "";
  timeRange: Range<Date> | undefined;
  revisitType: RevisitType | undefined;

  constructor(readonly list: PagedList<RevisitRecordDetail>) {}

  clone(): State {
    return Object.assign(new State(this.list), this);
  }
}

class _EventInit extends BlocEvent {}
class _EventSearchPatient extends BlocEvent {
  constructor(readonly keyword: string) {
    super();
  }
}
class _EventModifyFilters extends BlocEvent {
  constructor(readonly filters: Filters) {
    super();
  }
}

/** The follow-ups of one tab, or of a search in it. */
export class RevisitListViewBloc extends Bloc<State> {
  private readonly innerState = new State(
    new PagedList(
      (offset, limit) => this.query(offset, limit),
      () => this.emitState(this.innerState.clone()),
    ),
  );
  private readonly tab: RevisitTab;
  private readonly isSearch: boolean;

  constructor({ tab = RevisitTab.waiting, searchContent }: RevisitListOptions) {
    super();
    this.tab = tab;
    this.isSearch = searchContent !== undefined;
    this.innerState.keyword = searchContent ?? "";
    if (!this.isSearch && tab !== RevisitTab.notifiedToMe) this.innerState.revisitType = RevisitType.wait;
    void this.dispatch(new _EventInit());
  }

  override initialState(): State {
    return this.innerState;
  }

  override createEventHandlers(): Map<typeof BlocEvent, EventHandler<State>> {
    return new Map<any, EventHandler<State>>([
      [_EventInit, this._mapEventInit],
      [_EventSearchPatient, this._mapEventSearchPatient],
      [_EventModifyFilters, this._mapEventModifyFilters],
    ]);
  }

  requestSearchPatient(keyword: string): Promise<void> {
    return this.dispatch(new _EventSearchPatient(keyword));
  }
  /** `filters`: the selection of a search bar */
  requestModifyFilters(filters: Filters): Promise<void> {
    return this.dispatch(new _EventModifyFilters(filters));
  }

  private async _mapEventInit(): Promise<void> {
    const { list } = this.innerState;
    list.follow(RevisitAgent.revisitStatusPublisher).addToDisposableBag(this);
    await list.reload();
  }

  private async _mapEventSearchPatient({ keyword }: _EventSearchPatient): Promise<void> {
    this.innerState.keyword = keyword;
    await this.innerState.list.restart();
  }

  private async _mapEventModifyFilters({ filters }: _EventModifyFilters): Promise<void> {
    const days = filters.getFilterItemById(CommonFilterId.asyncFilter);
    this.innerState.timeRange = days?.timeRange;
    this.innerState.revisitType = days ? undefined : filters.getCurrentItems()[0]?.id;
    await this.innerState.list.restart();
  }

  private async query(offset: number, limit: number): Promise<ListPage<RevisitRecordDetail>> {
    const { keyword, revisitType, timeRange } = this.innerState;
    if (this.isSearch && !keyword) return { rows: [], totalCount: 0 };
    const { result = [], totalCount = 0 } =
      (await RevisitAgent.getRevisitRecordList({
        tab: this.tab,
        revisitType,
        beginDate: timeRange?.start,
        endDate: timeRange?.end,
        keyword: keyword || undefined,
        offset,
        limit,
      })) ?? {};
    return { rows: result, totalCount };
  }
}
