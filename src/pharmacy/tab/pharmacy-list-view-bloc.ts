import { onlineMessageManager } from "@/base-business/online-message/online-message-manager";
import type { FilterItem, Filters } from "@/base-ui/widgets/filter/filters";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import type { ListPage } from "@/bloc/paged-list";
import { PagedListBloc, PagedListState } from "@/bloc/paged-list-bloc";
import { DispensingSheet } from "../data/dispensing-sheet";
import type { DispensingStatus, PharmacyTabType } from "../data/pharmacy-codes";
import { PharmacyDataAgent } from "../data/pharmacy-data-agent";
import { type PharmacyDataEvent, PharmacyDataEventDispense, PharmacyDataEventRefund } from "../data/pharmacy-replies";
import { chosenPharmacy, type PharmacyChoice, PharmacyListFilters } from "./pharmacy-filters";

export interface PharmacyListOptions {
  tab?: PharmacyTabType | undefined;
  /** If given, the list shows the search results of all sheets. It is empty while the text is. */
  keywords?: string | undefined;
  /** the pharmacy that is shown first; undefined for all */
  pharmacyInfo?: PharmacyChoice | undefined;
}

export class State extends PagedListState<DispensingSheet> {
  /** undefined for all */
  statusFilters: DispensingStatus[] | undefined;
  /** The chosen period. Its days are calculated with each load, because the list may stay open overnight. */
  period: FilterItem | undefined;
  pharmacyInfo: PharmacyChoice | undefined;
}

class _EventChangeTab extends BlocEvent {}
class _EventChangeFilter extends BlocEvent {
  constructor(readonly filter: Filters) {
    super();
  }
}
class _EventChangePharmacy extends BlocEvent {
  constructor(readonly filter: Filters) {
    super();
  }
}

/** The dispensing sheets of one tab, or of a search. */
export class PharmacyListViewBloc extends PagedListBloc<DispensingSheet, State> {
  constructor(private readonly options: PharmacyListOptions) {
    super(State, options.keywords);
    const { tab, pharmacyInfo } = options;
    this.innerState.pharmacyInfo = pharmacyInfo;
    if (tab !== undefined) this.takeFilter(new PharmacyListFilters(tab).getSelection());
  }

  /** Call it when the list is shown again. */
  requestChangeTab(): Promise<void> {
    return this.dispatch(new _EventChangeTab());
  }
  /** `filter`: a selection of `PharmacyListFilters` */
  requestChangeFilter(filter: Filters): Promise<void> {
    return this.dispatch(new _EventChangeFilter(filter));
  }
  /** `filter`: a selection of `pharmacyFilters` */
  requestChangePharmacy(filter: Filters): Promise<void> {
    return this.dispatch(new _EventChangePharmacy(filter));
  }

  protected followChanges(): void {
    const { list } = this.innerState;
    PharmacyDataAgent.publisher.subscribe((event) => this.follow(event)).addToDisposableBag(this);
    // a payment adds sheets to the list
    list.follow(onlineMessageManager.chargeMsgObserver).addToDisposableBag(this);
  }

  @actionEvent(_EventChangeTab)
  protected _mapEventChangeTab(): Promise<void> {
    return this.innerState.list.reload();
  }

  @actionEvent(_EventChangeFilter)
  protected async _mapEventChangeFilter({ filter }: _EventChangeFilter): Promise<void> {
    this.takeFilter(filter);
    await this.innerState.list.restart();
  }

  @actionEvent(_EventChangePharmacy)
  protected async _mapEventChangePharmacy({ filter }: _EventChangePharmacy): Promise<void> {
    this.innerState.pharmacyInfo = chosenPharmacy(filter);
    await this.innerState.list.restart();
  }

  private takeFilter({ filters: [periods, statuses] }: Filters): void {
    this.innerState.period = periods?.filters[0];
    this.innerState.statusFilters = statuses?.filters.map(({ info }) => info);
  }

  protected async query(offset: number, limit: number): Promise<ListPage<DispensingSheet>> {
    const { tab } = this.options;
    const { keyword, statusFilters: status, period, pharmacyInfo } = this.innerState;
    const { result = [], totalCount } = await PharmacyDataAgent.getDispensingList({
      keyword,
      tab,
      status,
      offset,
      limit,
      pharmacyNo: pharmacyInfo?.no,
      timeRange: period?.timeRange,
    });
    return { rows: result, totalCount };
  }

  /**
   * Updates a row at once after a change on this device. If it doesn't match the filter any more, the next load removes
   * it.
   */
  private follow(event: PharmacyDataEvent): void {
    if (!(event instanceof PharmacyDataEventDispense || event instanceof PharmacyDataEventRefund)) return;
    const { id, status, statusName } = event.rsp;
    const { list } = this.innerState;
    if (!id || !list.rows.some((row) => row.id === id)) return;
    list.rows = list.rows.map((row) =>
      row.id === id ? Object.assign(new DispensingSheet(), row, { status, statusName }) : row,
    );
    this.update();
  }
}
