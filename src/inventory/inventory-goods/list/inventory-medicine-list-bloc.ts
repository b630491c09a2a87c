import { onlineMessageManager } from "@/base-business/online-message/online-message-manager";
import { session } from "@/base-business/session";
import { showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import type { Filters } from "@/base-ui/widgets/filter/filters";
import { BaseLoadingState } from "@/bloc/base-loading-state";
import { actionEvent, Bloc, BlocEvent, type EventHandler } from "@/bloc/bloc";
import { type ListPage, PagedList } from "@/bloc/paged-list";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import { type ChainClinicRow, ClinicAgent } from "@/user-center/clinic-agent";
import { ClinicSettingsAgent } from "@/user-center/clinic-settings-agent";
import type { EmployeesMeConfig } from "@/user-center/employees-me-config";
import { userCenter } from "@/user-center/user-center";
import type {
  GetGoodsInventoryInfoRsp,
  GoodsInventoryInfo,
  GoodsInventoryQuery,
} from "../../data/goods-inventory-info";
import { InventoryAgent } from "../../data/inventory-agent";
import type { InventoryClinicConfig } from "../../data/inventory-clinic-config";
import { InventoryInPublisher } from "../../data/inventory-events";
import { goodsQueryOf } from "./inventory-medicine-filters";

export class State extends BaseLoadingState {
  queryParams: GoodsInventoryQuery = {};
  keyword = "";
  /** The first page with its sums, which later pages don't bring. */
  lastSearchResponse: GetGoodsInventoryInfoRsp | undefined;
  pharmacyInfoConfig: InventoryClinicConfig | undefined;
  employeesMeConfig: EmployeesMeConfig | undefined;
  /** the store rooms that the employee may look at, in a clinic that has several */
  pharmacyList: PharmacyListItem[] = [];
  currentPharmacy: PharmacyListItem | undefined;
  /** of the chain, for its head office */
  clinicList: ChainClinicRow[] = [];

  constructor(readonly list: PagedList<GoodsInventoryInfo>) {
    super();
  }

  clone(): State {
    return Object.assign(new State(this.list), this);
  }

  /** There is a choice of whose stock is shown. */
  get hasMorePharmacy(): boolean {
    return this.pharmacyList.length > 1 || this.clinicList.length > 1;
  }

  /** Whose stock is shown. */
  get placeName(): string {
    if (this.clinicList.length === 0) return this.currentPharmacy?.name ?? "本地药房";
    const clinic = this.clinicList.find(({ id }) => id === this.queryParams.clinicId);
    return clinic ? nameOf(clinic) : wholeChain;
  }

  get checkDrugMaterialCost(): boolean {
    return !!this.employeesMeConfig?.employeeDataPermission?.inventory?.isCanSeeGoodsCost;
  }
  get checkDrugMaterialProfit(): boolean {
    return !!this.employeesMeConfig?.employeeDataPermission?.inventory?.isCanSeeGoodsProfit;
  }
}

const wholeChain = "全部门店";
const nameOf = ({ shortName, name = "" }: ChainClinicRow): string => shortName || name;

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

/** The goods in stock: of the store room that the employee works in, or of a chain's clinics for its head office. */
export class InventoryMedicineListBloc extends Bloc<State> {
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

  override initialState(): State {
    return this.innerState;
  }

  /** Handlers are bound by `actionEvent`. */
  override createEventHandlers(): Map<any, EventHandler<State>> {
    return new Map();
  }

  requestReload(): Promise<void> {
    return this.dispatch(new _EventReload());
  }
  requestSearch(keyword: string): Promise<void> {
    return this.dispatch(new _EventSearch(keyword));
  }
  /** `filters`: a selection of `InventoryMedicineListPageFilters` */
  requestChangeFilter(filters: Filters): Promise<void> {
    return this.dispatch(new _EventChangeFilter(filters));
  }
  /** Opens the goods' own page. */
  requestModifyMedicineInfo(medicine: GoodsInventoryInfo): Promise<void> {
    return this.dispatch(new _EventModifyMedicineInfo(medicine));
  }
  /** Lets the user choose whose stock is shown. */
  requestModifyPharmacyType(): Promise<void> {
    return this.dispatch(new _EventModifyPharmacyType());
  }

  /** Once there is something to show, the list itself tells of later loads. */
  private update(): void {
    const state = this.innerState;
    const { loading, error } = state.list;
    if (state.lastSearchResponse) state.stopLoading();
    else if (loading) state.startLoading();
    else if (error !== undefined) state.setLoadingError(error);
    this.emitState(state.clone());
  }

  @actionEvent(_EventInit)
  protected async _mapEventInit(): Promise<void> {
    const { list } = this.innerState;
    list.follow(InventoryAgent.medicineRefreshPublisher).addToDisposableBag(this);
    list.follow(InventoryInPublisher).addToDisposableBag(this);
    // what the pharmacy hands over or takes back is told as a change of the bill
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
    const clinicId = this.innerState.queryParams.clinicId || (isChainAdminClinic ? "" : ownId);
    const { InventoryMedicineInvoice } = await import("../detail/inventory-medicine-invoice");
    await InventoryMedicineInvoice.show({ goodsId: medicine.id!, clinicId, isShowPosition: isChainAdminClinic });
  }

  @actionEvent(_EventModifyPharmacyType)
  protected async _mapEventModifyPharmacyType(): Promise<void> {
    const { pharmacyList, clinicList, placeName, list, queryParams } = this.innerState;
    const isHeadOffice = clinicList.length > 0;
    const options = isHeadOffice ? [wholeChain, ...clinicList.map(nameOf)] : pharmacyList.map(({ name = "" }) => name);
    const [index] =
      (await showOptionsBottomSheet({
        title: isHeadOffice ? "选择门店" : "选择药房",
        options,
        initialSelectIndexes: [options.indexOf(placeName)],
      })) ?? [];
    if (index === undefined) return;
    if (isHeadOffice) {
      const { clinicId: _, ...others } = queryParams;
      const clinicId = clinicList[index - 1]?.id;
      this.innerState.queryParams = { ...others, ...(clinicId && { clinicId }) };
    } else InventoryAgent.setCurrentPharmacy(pharmacyList[index]);
    await list.restart();
  }

  private async query(offset: number, limit: number): Promise<ListPage<GoodsInventoryInfo>> {
    const query = {};
    this.latestQuery = query;
    const state = this.innerState;
    await this.loadSettings();
    // another page may have changed it
    state.currentPharmacy = InventoryAgent.workingPharmacy(state.pharmacyInfoConfig);
    const rsp = await InventoryAgent.getGoodsInventoryInfo({
      ...state.queryParams,
      ...(state.keyword && { keyword: state.keyword }),
      ...(state.currentPharmacy?.no !== undefined && { pharmacyNo: state.currentPharmacy.no }),
      ...(offset > 0 && { noNeedCalSummeryInfo: 1 }),
      offset,
      limit,
    });
    if (offset === 0 && query === this.latestQuery) state.lastSearchResponse = rsp;
    return { rows: rsp.rows ?? [], totalCount: rsp.total ?? 0 };
  }

  /** A failure is one of the list: the next load tries again. */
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
    if (!isHeadOffice && config?.isOpenMultiplePharmacy)
      state.pharmacyList = config.visiblePharmacyList(clinic, session.employeeId);
    state.pharmacyInfoConfig = config;
  }
}
