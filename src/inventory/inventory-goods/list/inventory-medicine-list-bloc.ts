import { onlineMessageManager } from "@/base-business/online-message/online-message-manager";
import { openLate } from "@/base-ui/toast/load-to-open";
import type { Filters } from "@/base-ui/widgets/filter/filters";
import { BaseLoadingState } from "@/bloc/base-loading-state";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { type ListPage, PagedList } from "@/bloc/paged-list";
import { WorkingStateBloc } from "@/bloc/working-state-bloc";
import type {
  GetGoodsInventoryInfoRsp,
  GoodsInventoryInfo,
  GoodsInventoryQuery,
} from "@/data/goods/goods-inventory-info";
import type { InventoryClinicConfig } from "@/data/goods/inventory-clinic-config";
import type { WarnType } from "@/data/goods/stock-codes";
import { type ChainClinicRow, ClinicAgent } from "@/user-center/clinic-agent";
import { ClinicSettingsAgent } from "@/user-center/clinic-settings-agent";
import type { EmployeesMeConfig } from "@/user-center/employees-me-config";
import { userCenter } from "@/user-center/user-center";
import { InventoryAgent } from "../../data/inventory-agent";
import { InventoryInPublisher } from "../../data/inventory-events";
import { StoreRooms } from "../../data/store-rooms";
import { goodsQueryOf, InventoryMedicineListPageFilters } from "./inventory-medicine-filters";
import { pickStockPlace, type StockPlace, stockPlaces } from "./stock-places";

export class State extends BaseLoadingState {
  queryParams: GoodsInventoryQuery = {};
  keyword = "";
  /** The first page. It contains the totals, which later pages don't have. */
  lastSearchResponse: GetGoodsInventoryInfoRsp | undefined;
  pharmacyInfoConfig: InventoryClinicConfig | undefined;
  employeesMeConfig: EmployeesMeConfig | undefined;
  rooms = new StoreRooms(undefined);
  /** the chain's clinics, for its head office */
  clinicList: ChainClinicRow[] = [];

  constructor(readonly list: PagedList<GoodsInventoryInfo>) {
    super();
  }

  clone(): State {
    return Object.assign(new State(this.list), this);
  }

  /** Whether the user can choose whose stock is shown. */
  get hasMorePharmacy(): boolean {
    return this.rooms.choices.length > 1 || this.clinicList.length > 1;
  }

  get places(): StockPlace[] {
    return stockPlaces(this.rooms.choices, this.clinicList);
  }
  /** Whether the stock of this place is shown. */
  isShown({ clinicId, pharmacy }: StockPlace): boolean {
    const shown = this.queryParams.clinicId;
    return clinicId === shown && (!!shown || pharmacy.no === this.rooms.queriedNo());
  }
  get placeName(): string {
    return this.places.find((place) => this.isShown(place))?.name ?? "本地药房";
  }

  get checkDrugMaterialCost(): boolean {
    return !!this.employeesMeConfig?.employeeDataPermission?.inventory?.isCanSeeGoodsCost;
  }
  get checkDrugMaterialProfit(): boolean {
    return !!this.employeesMeConfig?.employeeDataPermission?.inventory?.isCanSeeGoodsProfit;
  }
}

class _EventInit extends BlocEvent {}
class _EventReload extends BlocEvent {}
class _EventSearch extends BlocEvent {
  constructor(readonly keyword: string) {
    super();
  }
}
class _EventChangeFilter extends BlocEvent {
  constructor(readonly filters: Filters) {
    super();
  }
}
class _EventModifyMedicineInfo extends BlocEvent {
  constructor(readonly medicine: GoodsInventoryInfo) {
    super();
  }
}
class _EventModifyPharmacyType extends BlocEvent {}

/** The goods in stock: in the employee's store room, or for a head office in its clinics. */
export class InventoryMedicineListBloc extends WorkingStateBloc<State> {
  readonly innerState = new State(
    new PagedList(
      (offset, limit) => this.query(offset, limit),
      () => this.update(),
    ),
  );
  private latestQuery: object | undefined;

  constructor(queryParams: GoodsInventoryQuery = {}) {
    super();
    this.innerState.queryParams = queryParams;
    this.innerState.startLoading();
    void this.dispatch(new _EventInit());
  }

  requestReload(): Promise<void> {
    return this.dispatch(new _EventReload());
  }
  requestSearch(keyword: string): Promise<void> {
    return this.dispatch(new _EventSearch(keyword));
  }
  /** `filters`: the selection in `InventoryMedicineListPageFilters` */
  requestChangeFilter(filters: Filters): Promise<void> {
    return this.dispatch(new _EventChangeFilter(filters));
  }
  /** The goods with a scanned code. */
  async findScanned(keyword: string): Promise<GoodsInventoryInfo | undefined> {
    const rsp = await InventoryAgent.getGoodsInventoryInfo({ ...this.placeQuery(), keyword, offset: 0, limit: 1 });
    return rsp?.rows?.[0];
  }
  /** How many goods the list shows when it is opened with a warning. */
  async countWarned(type: WarnType): Promise<number | undefined> {
    const query = { ...goodsQueryOf(new InventoryMedicineListPageFilters(type)), ...this.placeQuery() };
    const page = { offset: 0, limit: 1, noNeedCalSummeryInfo: 1 };
    return (await InventoryAgent.getGoodsInventoryInfo({ ...query, ...page }))?.total;
  }
  /** Opens the goods' own page. */
  requestModifyMedicineInfo(medicine: GoodsInventoryInfo): Promise<void> {
    return this.dispatch(new _EventModifyMedicineInfo(medicine));
  }
  /** Lets the user choose whose stock is shown. */
  requestModifyPharmacyType(): Promise<void> {
    return this.dispatch(new _EventModifyPharmacyType());
  }

  /** Updates the page. Once something is shown, the list itself shows that it is loading. */
  protected override update(): void {
    const state = this.innerState;
    const { loading, error, rows } = state.list;
    // after a failed search, or for another store room, the former totals would be wrong
    if (error !== undefined && rows.length === 0) state.lastSearchResponse = undefined;
    if (state.lastSearchResponse) state.stopLoading();
    else if (loading) state.startLoading();
    else if (error !== undefined) state.setLoadingError(error);
    super.update();
  }

  @actionEvent(_EventInit)
  protected async _mapEventInit(): Promise<void> {
    const { list } = this.innerState;
    list.follow(InventoryAgent.medicineRefreshPublisher).addToDisposableBag(this);
    list.follow(InventoryInPublisher).addToDisposableBag(this);
    // dispensing changes the stock, and is announced as a change of the bill
    list.follow(onlineMessageManager.chargeMsgObserver).addToDisposableBag(this);
    await list.reload();
  }

  @actionEvent(_EventReload)
  protected _mapEventReload(): Promise<void> {
    return this.innerState.list.reload();
  }

  @actionEvent(_EventSearch)
  protected async _mapEventSearch({ keyword }: _EventSearch): Promise<void> {
    this.innerState.keyword = keyword;
    await this.innerState.list.restart();
  }

  @actionEvent(_EventChangeFilter)
  protected async _mapEventChangeFilter({ filters }: _EventChangeFilter): Promise<void> {
    const { clinicId } = this.innerState.queryParams;
    this.innerState.queryParams = { ...goodsQueryOf(filters), ...(clinicId && { clinicId }) };
    await this.innerState.list.restart();
  }

  @actionEvent(_EventModifyMedicineInfo)
  protected async _mapEventModifyMedicineInfo({ medicine }: _EventModifyMedicineInfo): Promise<void> {
    const { isChainAdminClinic, clinicId: ownId = "" } = userCenter.clinic ?? {};
    const clinicId = this.placeQuery().clinicId || (isChainAdminClinic ? "" : ownId);
    await openLate(
      () => import("../detail/inventory-medicine-invoice"),
      ({ InventoryMedicineInvoice }) =>
        InventoryMedicineInvoice.show({ goodsId: medicine.id!, clinicId, isShowPosition: isChainAdminClinic }),
    );
  }

  @actionEvent(_EventModifyPharmacyType)
  protected async _mapEventModifyPharmacyType(): Promise<void> {
    const state = this.innerState;
    const chosen = await pickStockPlace(
      state.clinicList.length > 0 ? "选择门店或库房" : "选择药房",
      state.places,
      (place) => state.isShown(place),
    );
    if (!chosen) return;
    const { clinicId: _, ...others } = state.queryParams;
    state.queryParams = { ...others, ...(chosen.clinicId && { clinicId: chosen.clinicId }) };
    InventoryAgent.setCurrentPharmacy(chosen.pharmacy);
    await state.list.restart();
  }

  private async query(offset: number, limit: number): Promise<ListPage<GoodsInventoryInfo>> {
    const query = {};
    this.latestQuery = query;
    const state = this.innerState;
    await this.loadSettings();
    // another page may have changed it
    state.rooms = new StoreRooms(state.pharmacyInfoConfig);
    const rsp = await InventoryAgent.getGoodsInventoryInfo({
      ...state.queryParams,
      ...(state.keyword && { keyword: state.keyword }),
      ...this.placeQuery(),
      ...(offset > 0 && { noNeedCalSummeryInfo: 1 }),
      offset,
      limit,
    });
    if (offset === 0 && query === this.latestQuery) state.lastSearchResponse = rsp;
    return { rows: rsp?.rows ?? [], totalCount: rsp?.total };
  }

  /** Loads the settings. If this fails, the list shows the error, and its next load tries again. */
  private async loadSettings(): Promise<void> {
    const state = this.innerState;
    if (state.pharmacyInfoConfig) return;
    const { clinic } = userCenter;
    const isHeadOffice = !!clinic?.isChainAdminClinic;
    const [config, employee, clinics] = await Promise.all([
      userCenter.getInventoryChainConfig(),
      ClinicSettingsAgent.getEmployeesMeConfig(true),
      isHeadOffice ? ClinicAgent.getChainClinics(true) : [],
    ]);
    state.employeesMeConfig = employee;
    state.clinicList = clinics;
    state.pharmacyInfoConfig = config;
  }

  /**
   * The part of the query for the clinic or the store room. For the latter, a head office has to send its own id too,
   * because no id means the whole chain.
   */
  private placeQuery(): GoodsInventoryQuery {
    const { queryParams, rooms } = this.innerState;
    if (queryParams.clinicId) return { clinicId: queryParams.clinicId };
    const pharmacyNo = rooms.queriedNo();
    if (pharmacyNo === undefined) return {};
    const { isChainAdminClinic, clinicId } = userCenter.clinic ?? {};
    return { pharmacyNo, ...(isChainAdminClinic && clinicId && { clinicId }) };
  }
}
