import { errorSummary } from "@/base-business/error-text";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { BarcodeScanner } from "@/base-ui/host-views/barcode-scanner";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { GoodsAgent } from "@/data/goods/goods-agent";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { kindText } from "@/data/goods/goods-texts";
import { InventoryInMedicineCreateViewBloc } from "@/inventory/inventory-goods/archive/create/inventory-in-medicine-create-view-bloc";
import { userAgrees } from "@/inventory/orders/sheet/order-requests";
import { ModuleIds } from "@/user-center/clinic-codes";
import { mayEnter } from "@/user-center/module-access";
import { userCenter } from "@/user-center/user-center";
import { chooseOne } from "../choose-one";
import { type InventoryDraft, InventoryMedicineItem } from "../data/stock-in-drafts";
import { InventoryInMedicineAddEditViewBloc } from "../line-editor/inventory-in-medicine-add-edit-view-bloc";
import { validateDelivery } from "../line-editor/line-rules";
import { receivableGoods } from "../receivable-goods";
import { StockInBloc } from "../stock-in-bloc";

export interface ScanOptions {
  /** the order to which the goods are added */
  detail: InventoryDraft;
  pharmacyNo?: number | undefined;
  /** If it is undefined, the scanner opens first. */
  barCode?: string | undefined;
  onOneItemAdded?: ((item: InventoryMedicineItem) => void) | undefined;
}

export class State {
  qrcode: string | undefined;
  /** whether no code was scanned yet */
  firstScan = true;
  searching = false;
  searchError: unknown;
  notFound = false;
  canCreateMedicine = false;
  /** Set after a failed check of a new goods' first delivery: rows then show what is wrong. */
  showErrorHint = false;

  /** Whether there is a form to fill in. */
  get hasForm(): boolean {
    return !this.firstScan && !this.searching && !this.searchError && (!this.notFound || this.canCreateMedicine);
  }
}

/** Whether new goods can be created here. All clinics of a chain share them, so branches can't. */
function mayCreateGoods(): boolean {
  const { clinic } = userCenter;
  if (!clinic?.isChainAdminClinic && !clinic?.isNormalClinic) return false;
  return mayEnter(clinic, [ModuleIds.MODULE_ID_INVENTORY, ModuleIds.MODULE_ID_INVENTORY_MEDICINE]);
}

class _EventInit extends BlocEvent {}
class _EventRequestSave extends BlocEvent {
  constructor(readonly scansNext: boolean) {
    super();
  }
}
class _EventContinueScan extends BlocEvent {}
class _EventRetry extends BlocEvent {}

/** Adds a goods to the order by its bar code. If the clinic doesn't have the goods, it is created first. */
export class InventoryInQrcodeScanPageBloc extends StockInBloc<State> {
  protected readonly innerState = new State();
  readonly editBloc: InventoryInMedicineAddEditViewBloc;
  /** only set if the code is unknown and the employee can create goods */
  createMedicineBloc: InventoryInMedicineCreateViewBloc | undefined;
  private isScanning = false;

  constructor(private readonly options: ScanOptions) {
    super();
    this.editBloc = new InventoryInMedicineAddEditViewBloc({
      isYiBaoCollect: options.detail.extendData?.isYiBaoCollect,
    });
    this.addDisposable(this.editBloc);
    this.innerState.canCreateMedicine = mayCreateGoods();
    void this.dispatch(new _EventInit());
  }

  /** Hands the line over; then the page closes, or the next code is scanned. */
  requestSave(scansNext = false): Promise<void> {
    return this.dispatch(new _EventRequestSave(scansNext));
  }
  requestContinueScan(): Promise<void> {
    return this.dispatch(new _EventContinueScan());
  }
  requestRetry(): Promise<void> {
    return this.dispatch(new _EventRetry());
  }

  @actionEvent(_EventInit)
  protected _mapEventInit(): Promise<void> {
    const { barCode } = this.options;
    return barCode ? this._searchWithQRCode(barCode) : this._startScan();
  }

  @actionEvent(_EventContinueScan)
  protected async _mapEventContinueScan(): Promise<void> {
    if (this.hasUnsavedWork && !(await userAgrees("重新扫码将清空已填写的药品资料，是否继续？"))) return;
    await this._startScan();
  }

  @actionEvent(_EventRetry)
  protected async _mapEventRetry(): Promise<void> {
    const { qrcode, searching } = this.innerState;
    if (qrcode && !searching) await this._searchWithQRCode(qrcode);
  }

  @actionEvent(_EventRequestSave)
  protected async _mapEventSave({ scansNext }: _EventRequestSave): Promise<void> {
    const state = this.innerState;
    if (!state.hasForm || this.createMedicineBloc?.isSaving || !this._validateForm()) return;
    const archive = this.createMedicineBloc;
    const line = archive ? await this._createMedicine(archive) : this.editBloc.currentState.toInventoryMedicineItem();
    if (!line) return;
    // so that a second tap doesn't save the line again
    state.firstScan = true;
    this.options.onOneItemAdded?.(line);
    if (!scansNext) return this.close();
    this.update();
    await this._startScan();
  }

  private _validateForm(): boolean {
    const archive = this.createMedicineBloc;
    if (!archive) return this.editBloc.validateForm();
    if (!archive.validateForm()) return false;
    this.innerState.showErrorHint = !validateDelivery(archive.currentState);
    this.update();
    return !this.innerState.showErrorHint;
  }

  private async _createMedicine(
    archive: InventoryInMedicineCreateViewBloc,
  ): Promise<InventoryMedicineItem | undefined> {
    try {
      const goodsInfo = await archive.requestCreateMedicine();
      if (goodsInfo) return Object.assign(archive.currentState.toInventoryMedicineItem(), { goodsInfo });
      await showConfirmDialog("", "创建药品失败:请重试");
    } catch (error) {
      await showConfirmDialog("", `创建药品失败:${errorSummary(error)}`);
    }
    return undefined;
  }

  /** Starts the scanner. If the user cancels it, the current form stays open; without a form the page closes. */
  private async _startScan(): Promise<void> {
    if (this.isScanning || this.innerState.searching) return;
    this.isScanning = true;
    const code = (await BarcodeScanner.scan({ title: "扫描条形码" }).catchIgnore())?.trim();
    this.isScanning = false;
    if (code) await this._searchWithQRCode(code);
    else if (this.innerState.firstScan) this.close();
  }

  private async _searchWithQRCode(qrcode: string): Promise<void> {
    const state = this.innerState;
    this.createMedicineBloc?.dispose();
    this.createMedicineBloc = undefined;
    Object.assign(state, { qrcode, firstScan: false, searching: true, searchError: undefined, showErrorHint: false });
    this.update();
    try {
      const { pharmacyNo } = this.options;
      const found = await GoodsAgent.searchWithInStockByQRCode({ ...receivableGoods, key: qrcode, pharmacyNo });
      if (this.isDisposed) return;
      state.notFound = found.length === 0;
      if (state.notFound) this.describeNewGoods(qrcode);
      else {
        const goodsInfo = found.length === 1 ? found[0] : await chooseGoods(found);
        if (!goodsInfo) return this.close();
        await this.editBloc.requestUpdateFromItem(Object.assign(new InventoryMedicineItem(), { goodsInfo, qrcode }));
      }
    } catch (error) {
      state.searchError = error;
    }
    state.searching = false;
    this.update();
  }

  /** Only new goods count as unsaved work, because a known goods can easily be scanned again. */
  override get hasUnsavedWork(): boolean {
    return !!this.createMedicineBloc?.hasUnsavedWork;
  }

  private describeNewGoods(barcode: string): void {
    if (!this.innerState.canCreateMedicine) return;
    this.createMedicineBloc = new InventoryInMedicineCreateViewBloc({ barcode });
    this.addDisposable(this.createMedicineBloc);
  }

  private close(): void {
    closePageOf(this);
  }
}

async function chooseGoods(found: readonly GoodsInfo[]): Promise<GoodsInfo | undefined> {
  const nameOf = (goods: GoodsInfo) =>
    [goods.displayName, kindText(goods), goods.manufacturer].filter(Boolean).join(" ");
  const entries = found.map((goods) => ({ goods, name: nameOf(goods) }));
  return (await chooseOne("药品", entries, () => false))?.goods;
}
