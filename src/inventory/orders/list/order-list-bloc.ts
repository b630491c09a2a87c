import type { Observable } from "rxjs";
import { errorSummary } from "@/base-business/error-text";
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { Toast } from "@/base-ui/toast/toast";
import type { Filters } from "@/base-ui/widgets/filter/filters";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { type ListPage, PagedList } from "@/bloc/paged-list";
import { WorkingStateBloc } from "@/bloc/working-state-bloc";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { evenWithoutStock } from "@/data/goods/goods-search-agent";
import type { InventoryClinicConfig } from "@/data/goods/inventory-clinic-config";
import { ClinicSettingsAgent } from "@/user-center/clinic-settings-agent";
import type { EmployeesMeConfig } from "@/user-center/employees-me-config";
import { userCenter } from "@/user-center/user-center";
import { StoreRooms } from "../../data/store-rooms";
import { InventoryMedicineSearchPage } from "../../inventory-goods/list/inventory-medicine-search-page";
import type { OnlineDrafts } from "../data/online-drafts";
import type { OrderDraftStore } from "../data/order-draft-store";
import type { SheetOrder } from "../data/sheet-order";

export interface OrderRow {
  id?: string | undefined;
  /** the id of a draft on this device */
  __draftId?: string | undefined;
  isOnlineDraft?: boolean | undefined;
}

export const isDraftRow = (row: OrderRow): boolean => !!row.__draftId || !!row.isOnlineDraft;

export interface OrderPage {
  /** the number of orders on all pages */
  count?: number | undefined;
  rows?: OrderRow[] | undefined;
}

export type RowOf<Page extends OrderPage> = NonNullable<Page["rows"]>[number];

/** The part of a query that all lists of orders have. */
export interface OrderQuery {
  offset: number;
  limit: number;
  begDate: Date | undefined;
  endDate: Date | undefined;
  pharmacyNo: number | undefined;
  withGoodsId: string | undefined;
  goodsName: string | undefined;
}

type GoodsSearch = Parameters<typeof InventoryMedicineSearchPage.show>[0];

/** For lists of received goods, which may no longer be in stock. */
export const searchWithoutStock: GoodsSearch = { displayStock: false, searchParams: evenWithoutStock };

export class OrderListState<Page extends OrderPage> {
  draftList: readonly RowOf<Page>[] = [];
  /** the error if some drafts couldn't be loaded or are outdated */
  draftError: unknown;
  /** the latest page from the service, with the totals of all matching orders */
  detail: Page | undefined;
  /** Only orders with this goods are listed. */
  goods: GoodsInfo | undefined;
  pharmacyInfoConfig: InventoryClinicConfig | undefined;
  employeesMeConfig: EmployeesMeConfig | undefined;
  rooms = new StoreRooms(undefined);

  constructor(
    readonly list: PagedList<RowOf<Page>>,
    /** the selected filters */
    public filters: Filters,
  ) {}

  clone(): OrderListState<Page> {
    return Object.assign(new OrderListState<Page>(this.list, this.filters), this);
  }

  get rows(): readonly RowOf<Page>[] {
    const drafts = new Set(this.draftList.map(({ id }) => id));
    // some services list drafts with the orders too
    return [...this.draftList, ...this.list.rows.filter((row) => !row.isOnlineDraft || !drafts.has(row.id))];
  }
}

class _EventInit extends BlocEvent {}
class _EventSearchGoods extends BlocEvent {}
class _EventChangeFilter extends BlocEvent {
  constructor(readonly filters: Filters) {
    super();
  }
}
class _EventDeleteDraft extends BlocEvent {
  constructor(readonly detail: OrderRow) {
    super();
  }
}

/** The `drafts` for a list: first those on the device, then those on the service. */
export const draftsOf = <Order extends SheetOrder>(
  local: OrderDraftStore<Order>,
  online: OnlineDrafts<Order>,
  isListed: (draft: Order) => boolean,
) => ({
  places: [
    { changes: local.draftObserver, load: async () => (await local.getAllDrafts()).filter(isListed) },
    { changes: online.changes, load: async () => (await online.list()).filter(isListed) },
  ],
  remove: ({ id = "", __draftId }: Order) => (__draftId ? local.removeDraft(__draftId) : online.remove(id)),
});

/** The orders of one kind in the employee's store room: first drafts, then the service's orders by page. */
export abstract class OrderListBloc<Page extends OrderPage> extends WorkingStateBloc<OrderListState<Page>> {
  protected readonly innerState: OrderListState<Page>;
  private latestQuery = 0;
  /** the number of the latest load for each place of drafts */
  private readonly latestDrafts: number[] = [];
  private draftsByPlace: { rows: readonly RowOf<Page>[]; error?: unknown }[] = [];

  constructor(
    filters: Filters,
    /** undefined means the store room in which the employee works */
    private readonly pharmacyNo?: number,
  ) {
    super();
    const list = new PagedList<RowOf<Page>>(
      (offset, limit) => this.query(offset, limit),
      () => this.update(),
    );
    this.innerState = new OrderListState<Page>(list, filters.getSelection());
    void this.dispatch(new _EventInit());
  }

  /** Emits when orders were created or changed. */
  protected abstract readonly orderChanges: Observable<unknown>;
  protected abstract loadOrders(query: OrderQuery, filters: Filters): Promise<Page>;

  /** Undefined if the list has no drafts. */
  protected readonly drafts?: {
    /** each place is loaded separately, so that the device's drafts are shown even if the service can't be reached */
    places: readonly { changes: Observable<unknown>; load(): Promise<readonly RowOf<Page>[]> }[];
    remove(row: RowOf<Page>): Promise<unknown>;
  };

  /** the options for searching the goods by which the list is filtered */
  protected goodsSearch(): GoodsSearch {
    return {};
  }

  /** Lets the user filter the list by a goods, or removes this filter. */
  requestSearchGoods(): Promise<void> {
    return this.dispatch(new _EventSearchGoods());
  }
  requestChangeFilter(filters: Filters): Promise<void> {
    return this.dispatch(new _EventChangeFilter(filters));
  }
  requestDeleteDraft(row: RowOf<Page>): Promise<void> {
    return this.dispatch(new _EventDeleteDraft(row));
  }

  /** Whether a draft with this store room belongs in the list. If the room is given up, it belongs in all. */
  protected isHere(pharmacyNo: number | undefined): boolean {
    const { rooms } = this.innerState;
    const here = rooms.here?.no;
    return here === undefined || pharmacyNo === undefined || pharmacyNo === here || rooms.lacks(pharmacyNo);
  }

  /** Loads the list from the beginning, after the filters have changed. */
  protected restart(): Promise<void> {
    this.innerState.detail = undefined;
    this.innerState.draftList = [];
    this.draftsByPlace = [];
    return this.innerState.list.restart();
  }

  @actionEvent(_EventInit)
  protected async _mapEventInit(): Promise<void> {
    const { list } = this.innerState;
    list.follow(this.orderChanges).addToDisposableBag(this);
    // only loads these drafts and not the orders, because a draft changes with every input
    for (const [place, { changes }] of (this.drafts?.places ?? []).entries())
      changes.subscribe(() => void this.refreshDrafts([place])).addToDisposableBag(this);
    await list.reload();
  }

  @actionEvent(_EventSearchGoods)
  protected async _mapEventSearchGoods(): Promise<void> {
    const state = this.innerState;
    const goods = state.goods ? undefined : await InventoryMedicineSearchPage.show(this.goodsSearch());
    if (goods === state.goods) return;
    state.goods = goods;
    await this.restart();
  }

  @actionEvent(_EventChangeFilter)
  protected async _mapEventChangeFilter({ filters }: _EventChangeFilter): Promise<void> {
    this.innerState.filters = filters;
    await this.restart();
  }

  @actionEvent(_EventDeleteDraft)
  protected async _mapEventDeleteDraft({ detail }: _EventDeleteDraft): Promise<void> {
    if ((await showQueryDialog("删除草稿？", "", "删除")) !== DialogIndex.positive) return;
    await this.drafts?.remove(detail).catch((error) => Toast.show(errorSummary(error), { warning: true }));
  }

  private async query(offset: number, limit: number): Promise<ListPage<RowOf<Page>>> {
    const request = ++this.latestQuery;
    const state = this.innerState;
    await this.loadSettings();
    const period = state.filters.getCurrentItems().find(({ timeRange }) => timeRange)?.timeRange;
    const query = {
      offset,
      limit,
      begDate: period?.start,
      endDate: period?.end,
      pharmacyNo: state.rooms.queriedNo(),
      withGoodsId: state.goods?.id,
      goodsName: state.goods?.displayName,
    };
    const drafts = offset === 0 && this.refreshDrafts();
    const page: Page | undefined = await this.loadOrders(query, state.filters).finally(() => drafts);
    if (request === this.latestQuery) state.detail = page;
    return { rows: page?.rows ?? [], totalCount: page?.count };
  }

  private async refreshDrafts(places = [...(this.drafts?.places ?? []).keys()]): Promise<void> {
    const { latestDrafts, draftsByPlace: known, innerState: state } = this;
    const read = async (place: number) => {
      const request = (latestDrafts[place] ?? 0) + 1;
      latestDrafts[place] = request;
      const drafts = await this.drafts!.places[place]!.load().then(
        (rows) => ({ rows }),
        (error) => ({ rows: known[place]?.rows ?? [], error }),
      );
      if (request === latestDrafts[place]) known[place] = drafts;
    };
    await Promise.all(places.map(read));
    // the list was restarted in the meantime, and loads its drafts itself
    if (known !== this.draftsByPlace) return;
    state.draftList = known.flatMap(({ rows }) => rows);
    state.draftError = known.find((drafts) => drafts?.error !== undefined)?.error;
    this.update();
  }

  /** Loads the settings. The list also works without them; missing ones are loaded again with the next page. */
  private async loadSettings(): Promise<void> {
    const state = this.innerState;
    const [config, employee] = await Promise.all([
      state.pharmacyInfoConfig ?? userCenter.getInventoryChainConfig().catchIgnore(),
      state.employeesMeConfig ?? ClinicSettingsAgent.getEmployeesMeConfig(true).catchIgnore(),
      // tells whether only the head office may buy
      userCenter.getClinicChainBasicConfig(),
    ]);
    state.pharmacyInfoConfig = config;
    state.employeesMeConfig = employee;
    state.rooms = new StoreRooms(config, this.pharmacyNo);
  }
}
