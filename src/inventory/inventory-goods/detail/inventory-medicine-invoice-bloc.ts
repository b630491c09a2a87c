/*
 * Loads one goods with its figures, rights and stock batches, and carries out what the user asks
 * for on its page. The constructor starts the loading: first the store rooms are set up, then the
 * paged list asks `query` for batches, and the first page also brings the goods through
 * `loadGoods`. `State` keeps the loaded values and derives from them what may be changed and where
 * an order begins. Requests become events, whose handlers open a dialog or another page. After a
 * save, the handler announces the change to the publisher's side instead of editing the state.
 */
import { failedChange } from "@/base-business/error-text";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { openLate } from "@/base-ui/toast/load-to-open";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { type ListPage, PagedList } from "@/bloc/paged-list";
import { WorkingStateBloc } from "@/bloc/working-state-bloc";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsAgent } from "@/data/goods/goods-agent";
import type { GoodsBatchInfo } from "@/data/goods/goods-batch-info";
import type { GoodsInfo } from "@/data/goods/goods-info";
import type { GoodsInventoryInfo } from "@/data/goods/goods-inventory-info";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import type { InventoryGoodsAdjustInfo } from "@/data/goods/price-adjustment";
import type { GoodsPurchaseInfo } from "@/data/goods/purchase-info";
import { OnlinePropertyConfigProvider } from "@/data/settings/online-property-config-provider";
import { type ChainClinicRow, ClinicAgent } from "@/user-center/clinic-agent";
import { ModuleIds } from "@/user-center/clinic-codes";
import type { EmployeeDataPermissionConfig } from "@/user-center/employees-me-config";
import { mayEnter } from "@/user-center/module-access";
import { userCenter } from "@/user-center/user-center";
import { InventoryAgent } from "../../data/inventory-agent";
import { allPharmacies } from "../../data/inventory-codes";
import { type OrdersOfRoom, StoreRooms } from "../../data/store-rooms";
import { InventoryChangePriceDialog } from "../price/inventory-change-price-dialog";
import { stockPages } from "./stock-pages";

export interface GoodsDetailOptions {
  goodsId: string;
  /** the clinic whose stock is shown; empty means the whole chain */
  clinicId: string;
  /** whether to show the goods' place in the store room */
  isShowPosition?: boolean | undefined;
}

/**
 * A row without a batch is the page's head, which scrolls with the list.
 */
export interface BatchRow {
  id: string | undefined;
  batch?: GoodsBatchInfo;
}

export class State {
  goodsDetail: GoodsInventoryInfo | undefined;
  purchaseInfo: GoodsPurchaseInfo | undefined;
  adjustPriceInfo: InventoryGoodsAdjustInfo | undefined;
  /**
   * Undefined until loaded, or if the employee's settings couldn't be read. Costs are then hidden
   * and the archives can't be edited.
   */
  rights: EmployeeDataPermissionConfig["inventory"];
  hasPriceRight = true;
  /**
   * An empty stand-by until the clinic's configuration has arrived; queries must not start before
   * it is replaced.
   */
  rooms = new StoreRooms(undefined);
  /** the chain's clinics, if the stock of all of them is shown */
  clinics: ChainClinicRow[] = [];

  constructor(
    readonly batches: PagedList<BatchRow>,
    /**
     * whether a head office is looking at a branch's goods: then it can't be changed, because that would affect the
     * whole chain
     */
    readonly isOtherClinic: boolean,
  ) {}

  /**
   * Copies the fields onto a new `State`, so the getters keep working. The copy is shallow: both
   * states share the same list of batches.
   */
  clone(): State {
    return Object.assign(new State(this.batches, this.isOtherClinic), this);
  }

  get canEdit(): boolean {
    return !!this.goodsDetail && !this.isOtherClinic;
  }
  get canEditPrice(): boolean {
    return this.hasPriceRight && !this.pendingChange;
  }
  /** Why nobody can change the price at the moment; empty if everybody with the right can. */
  get pendingChange(): string {
    // An open price adjustment is named before an approval of the archives, so if both exist the
    // user reads about the adjustment. Without an order number the text simply closes up, as in
    // "调价单未完成，暂不能改价".
    const { isPending, orderNo = "", statusName = "" } = this.adjustPriceInfo ?? {};
    if (isPending) return `调价单${orderNo}${statusName}，暂不能改价`;
    return this.goodsDetail?.gspModifyStatus ? "修改档案审批中，暂不能改价" : "";
  }
  get canCheck(): boolean {
    return this.mayMoveStock(ModuleIds.MODULE_ID_INVENTORY_STOCK, "enableCheckInOnlyView");
  }
  get canTakeOut(): boolean {
    return this.mayMoveStock(ModuleIds.MODULE_ID_INVENTORY_LOSS_OUT, "enableLossOutInOnlyView");
  }

  /** What is shown, for the title; undefined if it goes beyond the clinic, or the clinic has only one store room. */
  get placeName(): string | undefined {
    return this.isOtherClinic || this.clinics.length > 0 ? undefined : this.rooms.name;
  }

  /** Where a batch is. Empty if all of them are in the same place. */
  placeOf({ clinicId, pharmacyName = "" }: GoodsBatchInfo): string {
    // `clinics` is empty unless the whole chain is shown. Then no name is found, and the trim
    // removes the leading space: " 中药房" becomes "中药房". With a clinic found it is, for example,
    // "滨江诊所 药房".
    const { shortName, name = "" } = this.clinics.find(({ id }) => id === clinicId) ?? {};
    const isOneRoom = !this.isOtherClinic && !this.clinics.length && this.rooms.scope === "one";
    return isOneRoom ? "" : `${shortName || name} ${pharmacyName}`.trim();
  }

  /** Whether the employee can create such orders here. Only store rooms of the clinic itself allow this. */
  private mayMoveStock(moduleId: ModuleIds, orders: OrdersOfRoom): boolean {
    const modules = [ModuleIds.MODULE_ID_INVENTORY, moduleId];
    // Three conditions must hold: the goods belongs here, a room accepts such orders, and the
    // employee may enter the modules. The clinic is read anew on each call, so changed modules
    // take effect without loading again.
    return this.canEdit && this.rooms.mayWrite(orders) && mayEnter(userCenter.clinic, modules);
  }

  /** The store room for such an order: the shown one, or else one that has the goods. */
  roomFor(orders: OrdersOfRoom): PharmacyListItem | undefined {
    const { rooms, batches } = this;
    // A room the user is already looking at wins, even if it holds none of the goods.
    if (rooms.here) return rooms.here;
    const here = userCenter.clinic?.clinicId;
    // Batches of other clinics are left out, because their store room numbers could match a room
    // here by chance. A batch without a clinic id counts as the own clinic's.
    const own = batches.rows.flatMap(({ batch }) => (batch && (batch.clinicId ?? here) === here ? batch : []));
    // Opened packages count as stock too: 0 packages and 3 pieces is enough.
    const stocked = own.filter(({ packageCount, pieceCount }) => packageCount || pieceCount);
    const writable = rooms.writable(orders);
    // Batches with stock go first, then the own ones again as a second choice; the repeats do no
    // harm because just the first hit is used. If room 1 has an empty batch and room 2 a full one,
    // the order is 2, 1, 2, so room 2 is taken. Batches in rooms that don't accept the order drop
    // out.
    const holding = [...stocked, ...own].flatMap(
      ({ pharmacyNo }) => writable.find(({ no }) => no === pharmacyNo) ?? [],
    );
    // If no batch lies in a suitable room, the first suitable room is used; without one the result
    // is undefined.
    return holding[0] ?? writable[0];
  }
}

/**
 * The events carry no data. Their handlers take what they need from the options and the state at
 * the time they run.
 */
class _EventInit extends BlocEvent {}
class _EventTemporaryCheck extends BlocEvent {}
class _EventInventoryOut extends BlocEvent {}
class _EventModifyGoodsPrice extends BlocEvent {}
class _EventModifyGoodsBaseInfo extends BlocEvent {}

const batchesPerPage = 10;

/** Identifies a row. The same batch can be in several store rooms. */
const placeOf = ({ batchId, clinicId, pharmacyNo }: GoodsBatchInfo) =>
  batchId && [clinicId, pharmacyNo, batchId].join("/");

/** One goods with its figures and batches. */
export class InventoryMedicineInvoiceBloc extends WorkingStateBloc<State> {
  protected readonly innerState: State;
  private readonly saving = new OneRequest(this);
  /**
   * The mark of the newest `loadGoods` call, compared by identity to recognise results that have
   * been overtaken.
   */
  private latestQuery: object | undefined;

  constructor(private readonly options: GoodsDetailOptions) {
    super();
    // The list fetches its rows through `query` and reports its changes through `update`, so new
    // goods figures are shown along with the list's own changes.
    const batches = new PagedList(
      (offset, limit) => this.query(offset, limit),
      () => this.update(),
      batchesPerPage,
    );
    // An empty clinic id means the whole chain and gives false here, so a head office can edit in
    // that view.
    this.innerState = new State(batches, !!options.clinicId && options.clinicId !== userCenter.clinic?.clinicId);
    // Comes last, because the handler works on `innerState`.
    void this.dispatch(new _EventInit());
  }

  requestTemporaryCheck(): Promise<void> {
    return this.dispatch(new _EventTemporaryCheck());
  }
  requestInventoryOut(): Promise<void> {
    return this.dispatch(new _EventInventoryOut());
  }
  requestModifyGoodsBaseInfo(): Promise<void> {
    return this.dispatch(new _EventModifyGoodsBaseInfo());
  }
  requestModifyGoodsPrice(): Promise<void> {
    return this.dispatch(new _EventModifyGoodsPrice());
  }

  @actionEvent(_EventInit)
  protected async _mapEventInit(): Promise<void> {
    const state = this.innerState;
    // each clinic numbers its store rooms itself, so the choice only applies to the own clinic
    const chosen = this.options.clinicId === userCenter.clinic?.clinicId ? undefined : allPharmacies;
    // Must be finished before the first load, since `query` asks these rooms for the store room
    // number to search in.
    state.rooms = new StoreRooms(await userCenter.getInventoryChainConfig(), chosen);
    // The subscription is handed to the bloc's disposable bag, so that it ends together with the
    // bloc.
    state.batches.follow(InventoryAgent.medicineRefreshPublisher).addToDisposableBag(this);
    await state.batches.reload();
  }

  @actionEvent(_EventTemporaryCheck)
  protected async _mapEventTemporaryCheck(): Promise<void> {
    // The order page gets a copy of the goods, so what it does to its object doesn't alter the
    // state shown here.
    const { goodsDetail, batches } = this.innerState;
    if (batches.rows.length === 0) await Toast.show("当前商品未进行过入库，无法盘点", { warning: true });
    else if (goodsDetail)
      await stockPages.check(JsonMapper.copy(goodsDetail), this.innerState.roomFor("enableCheckInOnlyView"));
  }

  @actionEvent(_EventInventoryOut)
  protected async _mapEventInventoryOut(): Promise<void> {
    const { goodsDetail, batches } = this.innerState;
    if (!goodsDetail) return;
    await stockPages.takeOut(JsonMapper.copy(goodsDetail), this.innerState.roomFor("enableLossOutInOnlyView"));
    // Runs once the user has left the order, as the stock may be different by then.
    await batches.reload();
  }

  @actionEvent(_EventModifyGoodsBaseInfo)
  protected async _mapEventModifyGoodsBaseInfo(): Promise<void> {
    // The base info page opens for everyone who sees the goods. Missing rights just make it
    // read-only, and undefined `rights` count as missing.
    const { canEdit, rights, hasPriceRight } = this.innerState;
    const { goodsId: id, clinicId } = this.options;
    await openLate(
      () => import("../base-info/inventory-medicine-base-info-page"),
      ({ InventoryMedicineBaseInfoPage }) =>
        InventoryMedicineBaseInfoPage.show({
          id,
          branchId: this.innerState.isOtherClinic ? clinicId : undefined,
          disable: !canEdit || !rights?.isCanOperateGoodsArchives,
          hasPriceRight,
        }),
    );
  }

  @actionEvent(_EventModifyGoodsPrice)
  protected async _mapEventModifyGoodsPrice(): Promise<void> {
    const { goodsDetail, canEditPrice, pendingChange } = this.innerState;
    if (!goodsDetail) return;
    // These goods have no price dialog here, so the user gets a short notice and nothing is
    // opened.
    if (goodsDetail.isMaterial && !goodsDetail.isMedicalMaterial) return void Toast.show("非医药物资，无价格修改");
    if (goodsDetail.isGlasses) return void Toast.show("当前版本暂不支持修改价格，请到电脑端修改");
    // A locked price doesn't keep the dialog shut: it opens disabled and gives the reason. The
    // values are taken once and also apply when the dialog is shown again.
    const rights = { disable: !canEditPrice, disableReason: pendingChange };
    // If 13.13 is typed and the save fails, the next dialog starts with 13.13, while `goodsDetail`
    // remains the goods as first opened and is still what the save is given for comparison.
    // Closing the dialog without a result ends the loop.
    let edited = await InventoryChangePriceDialog.show({ goodsInfo: goodsDetail, ...rights });
    // what was typed isn't lost with a failed save
    while (edited && !(await this.save(edited, goodsDetail)) && !this.isDisposed)
      edited = await InventoryChangePriceDialog.show({ goodsInfo: edited, ...rights });
  }

  /** Returns false if the user should try to save again. */
  private async save(goods: GoodsInfo, opened: GoodsInfo): Promise<boolean> {
    try {
      // The success message depends on the result of the request. Without a result nothing is
      // announced, yet the method returns true, so the dialog doesn't come back.
      if (await this.saving.complete("正在保存", () => GoodsAgent.updateGoodsInfo(goods, opened)))
        void Toast.show("保存成功", { success: true });
      return true;
    } catch (error) {
      // Awaited so that the price dialog reopens after this message has been closed, not on top of
      // it.
      await showConfirmDialog(...failedChange("保存失败", error));
      return false;
    } finally {
      // Also done after a failure, because a request that ended in an error may still have reached
      // the service.
      InventoryAgent.tellGoodsChange();
    }
  }

  /** Loads the first batches together with the goods, so that all figures match. */
  private async query(offset: number, limit: number): Promise<ListPage<BatchRow>> {
    const { goodsId, clinicId } = this.options;
    const pharmacyNo = this.innerState.rooms.queriedNo();
    // At offset 0 the goods is loaded alongside, and if that fails the whole page fails. Later
    // pages, such as offset 10, put a plain `false` in its place and leave the figures alone.
    const [page] = await Promise.all([
      GoodsAgent.searchGoodInfoBatch({ goodsId, clinicId, pharmacyNo, all: 1, offset, limit }),
      offset === 0 && this.loadGoods(pharmacyNo),
    ]);
    // An answer without a page gives no rows and an unknown total.
    return { rows: (page?.rows ?? []).map((batch) => ({ id: placeOf(batch), batch })), totalCount: page?.total };
  }

  private async loadGoods(pharmacyNo: number | undefined): Promise<void> {
    const query = {};
    this.latestQuery = query;
    const { goodsId, clinicId } = this.options;
    // The goods and its purchase figures are required, so their errors go on to the list. The
    // other calls may fail without stopping the page. The clinics are requested just for the whole
    // chain.
    const [goodsDetail, purchaseInfo, employee, dataPermission, clinics = []] = await Promise.all([
      GoodsAgent.getGoodsInfo(goodsId, { clinicId, pharmacyNo }),
      GoodsAgent.getGoodsInfoPurchaseInfo(goodsId, clinicId, pharmacyNo),
      ClinicAgent.getEmployeesMeConfig(false).catchIgnore(),
      OnlinePropertyConfigProvider.instance.getClinicDataPermission().catchIgnore(),
      clinicId ? [] : ClinicAgent.getChainClinics(true).catchIgnore(),
    ]);
    // Can't join the calls above, because it needs the goods they deliver.
    const adjustPriceInfo = await InventoryAgent.getPriceAdjustment(goodsDetail);
    // Placed after the last wait. If load A starts, then load B, and A finishes later, A finds B's
    // mark here and drops its results instead of covering newer ones.
    if (query !== this.latestQuery) return;
    const rights = employee?.employeeDataPermission?.inventory;
    const hasPriceRight = dataPermission?.canAdjustGoodsPrice ?? true;
    // Assigned in one step with no wait in between, so the getters never mix the goods of one load
    // with the rights of another.
    Object.assign(this.innerState, { goodsDetail, purchaseInfo, adjustPriceInfo, rights, hasPriceRight, clinics });
  }
}
