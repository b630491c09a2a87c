import type { Observable } from "rxjs";
import { errorSummary } from "@/base-business/error-text";
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { Toast } from "@/base-ui/toast/toast";
import type { Filters } from "@/base-ui/widgets/filter/filters";
import { actionEvent, Bloc, BlocEvent, type EventHandler } from "@/bloc/bloc";
import { type ListPage, PagedList } from "@/bloc/paged-list";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { evenWithoutStock } from "@/data/goods/goods-search-agent";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import { ClinicSettingsAgent } from "@/user-center/clinic-settings-agent";
import type { EmployeesMeConfig } from "@/user-center/employees-me-config";
import { userCenter } from "@/user-center/user-center";
import { InventoryAgent } from "../../data/inventory-agent";
import type { InventoryClinicConfig } from "../../data/inventory-clinic-config";
import { InventoryMedicineSearchPage } from "../../inventory-goods/list/inventory-medicine-search-page";
import type { OnlineDrafts } from "../data/online-drafts";
import type { OrderDraftStore } from "../data/order-draft-store";
import type { SheetOrder } from "../data/sheet-order";

export interface OrderRow {
  id?: string | undefined;
  /** of a draft on this device */
  __draftId?: string | undefined;
  isOnlineDraft?: boolean | undefined;
}

export const isDraftRow = (row: OrderRow): boolean => !!row.__draftId || !!row.isOnlineDraft;

export interface OrderPage {
  /** of all pages */
  count?: number | undefined;
  rows?: OrderRow[] | undefined;
}

export type RowOf<Page extends OrderPage> = NonNullable<Page["rows"]>[number];

/** What every list of orders asks the service. */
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

/** For lists of what has come once: their goods needn't be in stock any more. */
export const searchWithoutStock: GoodsSearch = { displayStock: false, searchParams: evenWithoutStock };

export class OrderListState<Page extends OrderPage> {
  draftList: readonly RowOf<Page>[] = [];
  /** why some drafts are missing or out of date */
  draftError: unknown;
  /** the latest answer, whose count and sums are those of all orders found */
  detail: Page | undefined;
  /** Only orders with this goods are listed. */
  goods: GoodsInfo | undefined;
  pharmacyInfoConfig: InventoryClinicConfig | undefined;
  employeesMeConfig: EmployeesMeConfig | undefined;
  currentPharmacy: PharmacyListItem | undefined;

  constructor(
    readonly list: PagedList<RowOf<Page>>,
    /** a selection */
    public filters: Filters,
  ) {}

  clone(): OrderListState<Page> {
    return Object.assign(new OrderListState<Page>(this.list, this.filters), this);
  }

  get rows(): readonly RowOf<Page>[] {
    const drafts = new Set(this.draftList.map(({ id }) => id));
    // a service may have its drafts among its orders, too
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

/** The `drafts` of a list: those of the device, then those of the service. */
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

/** The orders of one kind in the store room that the employee works in: drafts first, then the service's, page by page. */
export abstract class OrderListBloc<Page extends OrderPage> extends Bloc<OrderListState<Page>> {
  protected readonly innerState: OrderListState<Page>;
  private latestQuery = 0;
  /** of each place where drafts are kept */
  private readonly latestDrafts: number[] = [];
  private draftsByPlace: { rows: readonly RowOf<Page>[]; error?: unknown }[] = [];

  constructor(
    filters: Filters,
    /** another store room than the one that the employee works in */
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

  /** Tells that orders were made or changed. */
  protected abstract readonly orderChanges: Observable<unknown>;
  protected abstract loadOrders(query: OrderQuery, filters: Filters): Promise<Page>;

  /** A list without them shows no drafts. */
  protected readonly drafts?: {
    /** where drafts are kept: a service that is away doesn't hide those of the device */
    places: readonly { changes: Observable<unknown>; load(): Promise<readonly RowOf<Page>[]> }[];
    remove(row: RowOf<Page>): Promise<unknown>;
  };

  /** where the goods is looked for that the list is narrowed to */
  protected goodsSearch(): GoodsSearch {
    return {};
  }

  override initialState(): OrderListState<Page> {
    return this.innerState;
  }

  /** Handlers are bound by `actionEvent`. */
  override createEventHandlers(): Map<any, EventHandler<OrderListState<Page>>> {
    return new Map();
  }

  /** Lets the user narrow the list to one goods, or widens it again. */
  requestSearchGoods(): Promise<void> {
    return this.dispatch(new _EventSearchGoods());
  }
  requestChangeFilter(filters: Filters): Promise<void> {
    return this.dispatch(new _EventChangeFilter(filters));
  }
  requestDeleteDraft(row: RowOf<Page>): Promise<void> {
    return this.dispatch(new _EventDeleteDraft(row));
  }

  protected update(): void {
    this.emitState(this.innerState.clone());
  }

  /** Whether a draft of this store room belongs into the list. */
  protected isHere(pharmacyNo: number | undefined): boolean {
    const here = this.innerState.currentPharmacy?.no;
    return here === undefined || pharmacyNo === undefined || pharmacyNo === here;
  }

  /** Other orders are looked for: the rows and sums so far go. */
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
    // a draft that is being written changes with each input: that is no reason to ask the service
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
      pharmacyNo: state.currentPharmacy?.no,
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
    // other drafts are looked for meanwhile
    if (known !== this.draftsByPlace) return;
    state.draftList = known.flatMap(({ rows }) => rows);
    state.draftError = known.find((drafts) => drafts?.error !== undefined)?.error;
    this.update();
  }

  /** The list works without them: what is missing is asked for again with the next load. */
  private async loadSettings(): Promise<void> {
    const state = this.innerState;
    const [config, employee] = await Promise.all([
      state.pharmacyInfoConfig ?? userCenter.getInventoryChainConfig().catchIgnore(),
      state.employeesMeConfig ?? ClinicSettingsAgent.getEmployeesMeConfig(true).catchIgnore(),
    ]);
    state.pharmacyInfoConfig = config;
    state.employeesMeConfig = employee;
    state.currentPharmacy = InventoryAgent.listedPharmacy(config, this.pharmacyNo);
  }
}
