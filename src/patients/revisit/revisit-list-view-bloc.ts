/*
 * Pages through the follow-ups of one tab, either narrowed by filters or searched by a keyword.
 * Both ways end in `query`, which reads its criteria from the state and asks the agent for one
 * page. A filter change writes the state first and then restarts the list, so the new values must
 * be in place before the restart.
 */
import type { Range } from "@/base-ui/utils/collections";
import { CommonFilterId, type Filters } from "@/base-ui/widgets/filter/filters";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import type { ListPage } from "@/bloc/paged-list";
import { PagedListBloc, PagedListState } from "@/bloc/paged-list-bloc";
import { RevisitAgent } from "@/data/revisit/revisit-agent";
import { RevisitTab, RevisitType } from "@/data/revisit/revisit-codes";
import type { RevisitRecordDetail } from "@/data/revisit/revisit-records";

export interface RevisitListOptions {
  tab?: RevisitTab | undefined;
  /** If set, the whole tab is searched for this text. An empty text finds nothing. */
  searchContent?: string | undefined;
}

export class State extends PagedListState<RevisitRecordDetail> {
  timeRange: Range<Date> | undefined;
  revisitType: RevisitType | undefined;
}

class _EventModifyFilters extends BlocEvent {
  constructor(readonly filters: Filters) {
    super();
  }
}

/** The follow-ups in a tab, or the results of a search in it. */
export class RevisitListViewBloc extends PagedListBloc<RevisitRecordDetail, State> {
  private readonly tab: RevisitTab;

  constructor({ tab = RevisitTab.waiting, searchContent }: RevisitListOptions) {
    super(State, searchContent);
    this.tab = tab;
    // A search leaves the type open so that it covers the whole tab, and `notifiedToMe` starts
    // without a type too. Other lists start with `RevisitType.wait`, including the one for `done`.
    if (!this.isSearch && tab !== RevisitTab.notifiedToMe) this.innerState.revisitType = RevisitType.wait;
  }

  /** `filters`: the selection of a search bar */
  requestModifyFilters(filters: Filters): Promise<void> {
    return this.dispatch(new _EventModifyFilters(filters));
  }

  protected followChanges(): void {
    const { list } = this.innerState;
    list.follow(RevisitAgent.revisitStatusPublisher).addToDisposableBag(this);
  }

  @actionEvent(_EventModifyFilters)
  protected async _mapEventModifyFilters({ filters }: _EventModifyFilters): Promise<void> {
    // `filters` must hold just the selection: finding the item for the days at all counts as its
    // being chosen.
    const days = filters.getFilterItemById(CommonFilterId.asyncFilter);
    this.innerState.timeRange = days?.timeRange;
    // Days and a type exclude each other. With days the type is cleared; without them the id of
    // the first selected item becomes the type, and an empty selection leaves it undefined.
    this.innerState.revisitType = days ? undefined : filters.getCurrentItems()[0]?.id;
    await this.innerState.list.restart();
  }

  protected async query(offset: number, limit: number): Promise<ListPage<RevisitRecordDetail>> {
    const { keyword, revisitType, timeRange } = this.innerState;
    // A missing answer counts as a page without rows and without a total.
    const { result = [], totalCount } =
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
