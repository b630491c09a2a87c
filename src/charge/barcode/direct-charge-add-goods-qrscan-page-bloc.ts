/*
 * Runs a series of scans and gathers the goods found for a sale. Creating the bloc opens the
 * scanner; a code leads to a search, and the goods found become the current ones, whose unit and
 * count can be changed. They move into confirmGoods only with the next scan or on finishing, so
 * the collection is one step behind the screen. Finishing closes the page with confirmGoods as the
 * answer. The handlers change one inner state in place and publish it with update.
 */
import { BarcodeScanner } from "@/base-ui/host-views/barcode-scanner";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { BaseLoadingState } from "@/bloc/base-loading-state";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { WorkingStateBloc } from "@/bloc/working-state-bloc";
import { LogUtils } from "@/common-base-module/log";
import { GoodsAgent } from "@/data/goods/goods-agent";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { DirectChargeMedicineAddInfo, DirectChargeUsage } from "../data/picked-goods";

/** `loading` means that the last scanned code is being looked up. */
export class State extends BaseLoadingState {
  qrcode: string | undefined;
  /** the goods with this code */
  goodsInfo: GoodsInfo | undefined;
  unit: string | undefined;
  /** absent while the field is empty */
  count: number | undefined;
  readonly confirmGoods = new DirectChargeMedicineAddInfo();

  /**
   * Also true if the code was found but none of its goods is for sale, since goodsInfo stays
   * undefined then too.
   */
  get notFound(): boolean {
    return !!this.qrcode && !this.loading && !this.loadError && !this.goodsInfo;
  }

  clone(): State {
    // The reference to confirmGoods is copied as well, so all clones share one collection.
    return Object.assign(new State(), this);
  }
}

class _EventInit extends BlocEvent {}
class _EventScanNext extends BlocEvent {}
class _EventSearch extends BlocEvent {}
class _EventUpdateSellCount extends BlocEvent {
  constructor(readonly count: number) {
    super();
  }
}
class _EventUpdateSellUnit extends BlocEvent {
  constructor(readonly unit: string) {
    super();
  }
}
class _EventFinish extends BlocEvent {}

/** The unit in which a scanned goods is sold: the package, unless less than one is left. */
function usualUnit(goods: GoodsInfo): string | undefined {
  const { sellUnits, packageUnit } = goods;
  // With half a package left, the count is below 1 and the first of sellUnits is used. If
  // sellUnits is empty, the unit is undefined.
  const isWhole = packageUnit && sellUnits.includes(packageUnit) && goods.canSellCountWithUnit(packageUnit) >= 1;
  return isWhole ? packageUnit : sellUnits[0];
}

/** Collects goods by their codes, one after the other. */
export class DirectChargeAddGoodsQRScanPageBloc extends WorkingStateBloc<State> {
  protected readonly innerState = new State();
  /**
   * True while the scanner is open, so that a second tap doesn't open another one.
   */
  private isScanning = false;

  /** `chosen`: what the sale has already */
  constructor(private readonly chosen = new DirectChargeMedicineAddInfo()) {
    super();
    void this.dispatch(new _EventInit());
  }

  requestScanNext(): Promise<void> {
    return this.dispatch(new _EventScanNext());
  }
  /** Looks the same code up again. */
  requestSearch(): Promise<void> {
    return this.dispatch(new _EventSearch());
  }
  requestUpdateSellCount(count: number): Promise<void> {
    return this.dispatch(new _EventUpdateSellCount(count));
  }
  requestUpdateSellUnit(unit: string): Promise<void> {
    return this.dispatch(new _EventUpdateSellUnit(unit));
  }
  requestFinish(): Promise<void> {
    return this.dispatch(new _EventFinish());
  }

  /** Scanned goods are only added to the sale when the page is closed. */
  override get hasUnsavedWork(): boolean {
    // Current goods count although they aren't collected yet. Goods out of stock don't, because
    // they would not be saved anyway.
    const { confirmGoods, goodsInfo } = this.innerState;
    return confirmGoods.goods.length > 0 || !!goodsInfo?.hasStock;
  }

  @actionEvent(_EventInit)
  protected async _doScanQRCode(): Promise<void> {
    if (this.isScanning) return;
    this.isScanning = true;
    // The flag is also cleared if the scanner fails; otherwise no further scan could start.
    const barcode = await BarcodeScanner.scan().finally(() => (this.isScanning = false));
    LogUtils.d("_doScanQRCode barCode, barcode=", barcode);
    // The page may have been closed while the scanner was open.
    if (this.isDisposed) return;
    // Without a code, the page closes only if nothing is collected. Goods in stock that were on
    // the screen count here, because scanning the next one saves them first.
    if (barcode) {
      this.innerState.qrcode = barcode;
      await this._searchWithQRCode();
    } else if (this.innerState.confirmGoods.inputCounts.size === 0) closePageOf(this);
  }

  @actionEvent(_EventSearch)
  protected async _searchWithQRCode(): Promise<void> {
    const state = this.innerState;
    const { qrcode: key = "" } = state;
    // Cleared before the wait, so that the previous goods can't be saved again while the new code
    // is being looked up.
    Object.assign(state, { goodsInfo: undefined, unit: undefined, count: undefined });
    state.startLoading();
    this.update();
    try {
      const found = await GoodsAgent.searchWithInStockByQRCode({ key, withStock: "1", disable: 0 });
      // Another code may have been scanned during the wait. The late answer is dropped without
      // ending the loading, which belongs to the newer search.
      if (key !== state.qrcode) return;
      // what the clinic only uses itself has no price
      const goods = found.find(({ isSell }) => isSell !== 0);
      // The first match that is for sale is taken; goods without a value for isSell pass, as only
      // 0 excludes them.
      if (goods) this.show(goods);
      state.stopLoading();
    } catch (error) {
      if (key !== state.qrcode) return;
      state.setLoadingError(error);
    }
    this.update();
  }

  /**
   * The unit and count come from the first source that has them: this visit's collection, then the
   * sale, then the usual unit with a count of 1.
   */
  private show(goods: GoodsInfo): void {
    const { confirmGoods } = this.innerState;
    // The goods from the search are compared with equals, and the sale's own object is then used
    // to read its usage.
    const pick = this.chosen.goods.find((one) => one.equals(goods));
    const { unit, count } =
      confirmGoods.usageOf(goods) ??
      (pick ? confirmGoods.usageFrom(this.chosen, pick) : { unit: usualUnit(goods), count: 1 });
    Object.assign(this.innerState, { goodsInfo: goods, unit, count });
  }

  @actionEvent(_EventScanNext)
  protected async _mapEventScanNext(): Promise<void> {
    // Must run before the scan, since the search clears the goods, unit and count.
    this._saveCurrentGoodsInfo();
    await this._doScanQRCode();
  }

  @actionEvent(_EventUpdateSellCount)
  protected async _mapEventUpdateSellCount({ count }: _EventUpdateSellCount): Promise<void> {
    this.innerState.count = Number.isNaN(count) ? undefined : count;
    this.update();
  }

  @actionEvent(_EventUpdateSellUnit)
  protected async _mapEventUpdateSellUnit({ unit }: _EventUpdateSellUnit): Promise<void> {
    const { goodsInfo, count } = this.innerState;
    this.innerState.unit = unit;
    // The count is capped, not converted: 20 of a small unit become 3 if only 3 packages are left,
    // and 2 stay 2. An empty field stays empty. A unit can only be chosen while goods are shown,
    // so goodsInfo is set.
    if (count !== undefined) this.innerState.count = Math.min(count, goodsInfo!.canSellCountWithUnit(unit));
    this.update();
  }

  @actionEvent(_EventFinish)
  protected async _mapEventFinish(): Promise<void> {
    // The goods on the screen aren't in confirmGoods yet and would be missing from the answer.
    this._saveCurrentGoodsInfo();
    closePageOf(this, this.innerState.confirmGoods);
  }

  private _saveCurrentGoodsInfo(): void {
    const { goodsInfo, unit, count, confirmGoods } = this.innerState;
    // Goods that were collected before get the new usage and no second entry. The count may be
    // undefined if the field was left empty.
    if (goodsInfo?.hasStock) confirmGoods.put(goodsInfo, new DirectChargeUsage(unit, count));
  }
}
