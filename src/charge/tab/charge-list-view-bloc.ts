import { merge } from "rxjs";
import { onlineMessageManager } from "@/base-business/online-message/online-message-manager";
import type { FilterItem, Filters } from "@/base-ui/widgets/filter/filters";
import { DefaultFiltersWithRecent } from "@/base-ui/widgets/filter/time-filters";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import type { ListPage } from "@/bloc/paged-list";
import { PagedListBloc, PagedListState } from "@/bloc/paged-list-bloc";
import { ChargeAgent } from "../data/charge-agent";
import { ChargeListViewTabId } from "../data/charge-codes";
import type { ChargeInvoiceDetailData } from "../data/charge-records";
import { DirectChargeDraftManager } from "../data/retail-drafts";

export interface ChargeListOptions {
  tab?: ChargeListViewTabId | undefined;
  /** If given, the list shows the search results of all sheets, or all of them while the text is empty. */
  searchContent?: string | undefined;
}

export class State extends PagedListState<ChargeInvoiceDetailData> {
  /** The chosen period. Its days are calculated with each load, because the list may stay open overnight. */
  period: FilterItem | undefined;
  drafts: readonly ChargeInvoiceDetailData[] = [];

  /** The drafts of this device come first, because the cashier still has to finish them. */
  get rows(): readonly ChargeInvoiceDetailData[] {
    return [...this.drafts, ...this.list.rows];
  }
}

class _EventChangeFilter extends BlocEvent {
  constructor(readonly filter: Filters) {
    super();
  }
}

/** The charge sheets of one tab, or of a search. */
export class ChargeListViewBloc extends PagedListBloc<ChargeInvoiceDetailData, State> {
  constructor(private readonly options: ChargeListOptions) {
    super(State, options.searchContent);
    // Only this tab has a period. Debts and sales on hold are shown however old they are.
    if (options.tab === ChargeListViewTabId.tabNormal)
      this.innerState.period = new DefaultFiltersWithRecent().getCurrentItems()[0];
  }

  /** `filter`: the selection of a search bar whose first group is the period */
  requestChangeFilter(filter: Filters): Promise<void> {
    return this.dispatch(new _EventChangeFilter(filter));
  }

  protected override get findsAll(): boolean {
    return true;
  }

  protected followChanges(): void {
    const { list } = this.innerState;
    list
      .follow(merge(ChargeAgent.chargeStatusPublisher, onlineMessageManager.chargeMsgObserver))
      .addToDisposableBag(this);
    if (this._includeDraft()) {
      DirectChargeDraftManager.instance.changeListener.subscribe(() => this.loadDraft()).addToDisposableBag(this);
      void this.loadDraft();
    }
  }

  @actionEvent(_EventChangeFilter)
  protected async _mapEventChangeFilter({ filter }: _EventChangeFilter): Promise<void> {
    this.innerState.period = filter.filters[0]?.filters[0];
    await this.innerState.list.restart();
  }

  protected async query(offset: number, limit: number): Promise<ListPage<ChargeInvoiceDetailData>> {
    const { tab } = this.options;
    const { keyword, period } = this.innerState;
    const timeRange = period?.timeRange;
    const request = { keyword, offset, limit, ...(tab !== undefined && { tab }), ...(timeRange && { timeRange }) };
    const { result = [], totalCount } = await ChargeAgent.getChargeInvoiceList(request);
    return { rows: result, totalCount };
  }

  private _includeDraft(): boolean {
    return this.options.tab === ChargeListViewTabId.tabNormal;
  }

  private async loadDraft(): Promise<void> {
    this.innerState.drafts = (await DirectChargeDraftManager.instance.getAllDrafts().catchIgnore()) ?? [];
    this.update();
  }
}
