import { merge } from "rxjs";
import { onlineMessageManager } from "@/base-business/online-message/online-message-manager";
import type { FilterItem, Filters } from "@/base-ui/widgets/filter/filters";
import { DefaultFiltersWithRecent } from "@/base-ui/widgets/filter/time-filters";
import { Bloc, BlocEvent, type EventHandler } from "@/bloc/bloc";
import { type ListPage, PagedList } from "@/bloc/paged-list";
import { ChargeAgent } from "../data/charge-agent";
import { ChargeListViewTabId } from "../data/charge-codes";
import type { ChargeInvoiceDetailData } from "../data/charge-records";
import { DirectChargeDraftManager } from "../data/retail-drafts";

export interface ChargeListOptions {
  tab?: ChargeListViewTabId | undefined;
  /** Given: the list searches all sheets for it, and is empty as long as it is. */
  searchContent?: string | undefined;
}

export class State {
  keyword = "";
  /** The chosen period. Its days are those of the moment of each load: the list may stay open overnight. */
  period: FilterItem | undefined;
  drafts: readonly ChargeInvoiceDetailData[] = [];

  constructor(readonly list: PagedList<ChargeInvoiceDetailData>) {}

  /** Sales that were begun on this device come first: the cashier still has to finish them. */
  get rows(): readonly ChargeInvoiceDetailData[] {
    return [...this.drafts, ...this.list.rows];
  }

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
class _EventChangeFilter extends BlocEvent {
  constructor(readonly filter: Filters) {
    super();
  }
}

/** The charge sheets of one tab, or of a search. */
export class ChargeListViewBloc extends Bloc<State> {
  readonly innerState = new State(
    new PagedList(
      (offset, limit) => this.query(offset, limit),
      () => this.publish(),
    ),
  );

  constructor(private readonly options: ChargeListOptions) {
    super();
    this.innerState.keyword = options.searchContent ?? "";
    // Only there the period can be changed. A debt or a sale on hold isn't settled because it is old.
    if (options.tab === ChargeListViewTabId.tabNormal)
      this.innerState.period = new DefaultFiltersWithRecent().getCurrentItems()[0];
    void this.dispatch(new _EventInit());
  }

  override initialState(): State {
    return this.innerState;
  }

  override createEventHandlers(): Map<typeof BlocEvent, EventHandler<State>> {
    return new Map<any, EventHandler<State>>([
      [_EventInit, this._mapEventInit],
      [_EventSearchPatient, this._mapEventSearchPatient],
      [_EventChangeFilter, this._mapEventChangeFilter],
    ]);
  }

  requestSearchPatient(keyword: string): Promise<void> {
    return this.dispatch(new _EventSearchPatient(keyword));
  }
  /** `filter`: the selection of a search bar whose first group is the period */
  requestChangeFilter(filter: Filters): Promise<void> {
    return this.dispatch(new _EventChangeFilter(filter));
  }

  private async _mapEventInit(): Promise<void> {
    const { list } = this.innerState;
    list
      .follow(merge(ChargeAgent.chargeStatusPublisher, onlineMessageManager.chargeMsgObserver))
      .addToDisposableBag(this);
    if (this._includeDraft()) {
      DirectChargeDraftManager.instance.changeListener.subscribe(() => this.loadDraft()).addToDisposableBag(this);
      void this.loadDraft();
    }
    await list.reload();
  }

  private async _mapEventSearchPatient({ keyword }: _EventSearchPatient): Promise<void> {
    this.innerState.keyword = keyword;
    await this.innerState.list.restart();
  }

  private async _mapEventChangeFilter({ filter }: _EventChangeFilter): Promise<void> {
    this.innerState.period = filter.filters[0]?.filters[0];
    await this.innerState.list.restart();
  }

  private async query(offset: number, limit: number): Promise<ListPage<ChargeInvoiceDetailData>> {
    const { tab, searchContent } = this.options;
    const { keyword, period } = this.innerState;
    if (searchContent !== undefined && !keyword) return { rows: [], totalCount: 0 };
    const timeRange = period?.timeRange;
    const request = { keyword, offset, limit, ...(tab !== undefined && { tab }), ...(timeRange && { timeRange }) };
    const { result = [], totalCount = 0 } = await ChargeAgent.getChargeInvoiceList(request);
    return { rows: result, totalCount };
  }

  private _includeDraft(): boolean {
    return this.options.tab === ChargeListViewTabId.tabNormal;
  }

  private async loadDraft(): Promise<void> {
    this.innerState.drafts = (await DirectChargeDraftManager.instance.getAllDrafts().catchIgnore()) ?? [];
    this.publish();
  }

  private publish(): void {
    this.emitState(this.innerState.clone());
  }
}
