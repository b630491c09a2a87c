/*
 * Lets the user search goods, choose some with an amount each, and hand the choice back on saving.
 * The `request` methods dispatch events, and the handler marked with the event's class changes
 * `innerState` and updates the view. Rows come from a `PagedList` that calls `query`, which reads
 * keyword and category from the state, so a change of either only has to restart the list. The
 * choice is a copy of what the caller passed in; it is changed in place, and the caller gets it
 * only when `validateForSave` and `onPreSave` let the page close.
 */
import { debounceTime, Subject } from "rxjs";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { openLate } from "@/base-ui/toast/load-to-open";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { type ListPage, PagedList } from "@/bloc/paged-list";
import { WorkingStateBloc } from "@/bloc/working-state-bloc";
import { FoundGoodsPages } from "@/data/goods/found-goods-pages";
import { GoodsAgent } from "@/data/goods/goods-agent";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { GoodsSubType, GoodsType } from "@/data/goods/goods-types";
import { sellsWithoutStock } from "@/data/goods/inventory-clinic-config";
import { add, multiply } from "@/data/goods/quantities";
import { userCenter } from "@/user-center/user-center";
import { DirectChargeMedicineAddInfo, DirectChargeUsage } from "../data/picked-goods";
import type { PickedGoods } from "../utils/charge-item-modify-utils";
import { allGoods, categoriesOf, type DirectChargeMedicineAddPageCategoryItem } from "./goods-categories";

/**
 * An empty object is valid: nothing is chosen yet, and nobody objects to removing or saving. Of
 * the two callbacks, only an explicit `false` stops the action; `undefined` lets it go on.
 */
export interface DirectChargeMedicineInvokeParams {
  /** the goods that are already chosen */
  medicineInfo?: DirectChargeMedicineAddInfo | undefined;
  /** without it, all kinds of goods are offered */
  goodsTypes?: readonly GoodsType[] | undefined;
  autoFocusSearch?: boolean | undefined;
  showCategorySearchNavi?: boolean | undefined;
  /** Called before goods are removed. Return false to keep them. */
  onDeleteItems?: ((goods: PickedGoods[]) => Promise<boolean | undefined>) | undefined;
  /** Called before saving. Return false to keep the page open. */
  onPreSave?: ((goods: PickedGoods[]) => Promise<boolean | undefined>) | undefined;
}

/**
 * Holds what was entered and loaded; prices, the current category and the totals are derived on
 * each access, so they can't get out of step with the choice.
 */
export class State {
  keyword = "";
  /** the `id` of a category */
  goodsType = allGoods;
  /** the chosen goods whose amount is being typed */
  focusGoodsInfo: GoodsInfo | undefined;
  /**
   * Filled once the first requests have ended. Until then, and if the request fails, it is empty
   * and there are no categories made from it.
   */
  clinicExamTreatList: readonly GoodsInfo[] = [];
  categories: readonly DirectChargeMedicineAddPageCategoryItem[] = [];
  /** Whether goods that are out of stock can be chosen. */
  allowZeroStockGoods = false;

  constructor(
    readonly list: PagedList<GoodsInfo>,
    /** shared by all copies, and changed in place */
    readonly picked: DirectChargeMedicineAddInfo,
  ) {}

  /**
   * A shallow copy: `list` and `picked` stay the same objects, so an older copy of the state also
   * shows later changes to the choice.
   */
  clone(): State {
    return Object.assign(new State(this.list, this.picked), this);
  }

  /** Whether there is a search, which is limited to the chosen category. */
  get isInSearchMode(): boolean {
    return this.keyword !== "";
  }

  /**
   * Undefined while no category has the chosen id; `query` then searches without kinds.
   */
  get category(): DirectChargeMedicineAddPageCategoryItem | undefined {
    return this.categories.find(({ id }) => id === this.goodsType);
  }

  get selectedMedicines(): readonly GoodsInfo[] {
    return this.picked.goods;
  }

  get dosageCount(): number {
    return this.picked.dosageCount ?? 1;
  }

  /** The record of these goods among the chosen ones. */
  pickOf(goods: GoodsInfo): GoodsInfo | undefined {
    return this.picked.goods.find((pick) => pick.equals(goods));
  }

  /**
   * Expects the record that is among the chosen goods. A row from a search may be another object
   * for the same goods, which is what `pickOf` is for. Goods that aren't chosen have no usage.
   */
  usageOf(pick: GoodsInfo): DirectChargeUsage | undefined {
    return this.picked.inputCounts.get(pick);
  }

  /**
   * `countsOf` turns the typed count into the one that is priced, and a missing count is taken as
   * 0. Herbs are typed per dose, so their price is multiplied by the doses: 10 g at 0.12 are 1.2,
   * and with 5 doses 6.
   */
  priceOf(pick: GoodsInfo): number {
    const { unit, count } = this.usageOf(pick) ?? {};
    const { unitCount } = this.picked.countsOf(pick, count ?? 0);
    const price = multiply(pick.unitPriceWithUnit(unit), unitCount);
    return pick.isChineseMedicine ? multiply(price, this.picked.dosesOf(pick)) : price;
  }

  get totalSelectPrice(): number {
    return add(...this.selectedMedicines.map((pick) => this.priceOf(pick)));
  }
}

/**
 * The class of an event selects its handler through `actionEvent`, so even events without data
 * have a class of their own.
 */
class _EventInit extends BlocEvent {}
class _EventUpdateSearchKeyWord extends BlocEvent {
  constructor(readonly keyword: string) {
    super();
  }
}
class _EventUpdateGoodsType extends BlocEvent {
  constructor(readonly type: string) {
    super();
  }
}
class _EventToggleMedicineSelectState extends BlocEvent {
  constructor(readonly goods: GoodsInfo) {
    super();
  }
}
/**
 * A count of `undefined` is an emptied input and differs from 0: on losing the focus, 0 removes
 * the goods while `undefined` keeps them.
 */
class _EventUpdateGoodsCount extends BlocEvent {
  constructor(
    readonly goods: GoodsInfo,
    readonly count: number | undefined,
  ) {
    super();
  }
}
class _EventUpdateGoodsUnit extends BlocEvent {
  constructor(
    readonly goods: GoodsInfo,
    readonly unit: string,
  ) {
    super();
  }
}
class _EventUpdateDosageCount extends BlocEvent {
  constructor(readonly count: number) {
    super();
  }
}
class _EventGoodsItemFocusChanged extends BlocEvent {
  constructor(
    readonly goods: GoodsInfo,
    readonly focus: boolean,
  ) {
    super();
  }
}
class _EventDeleteGoodsItem extends BlocEvent {
  constructor(readonly goodsInfo: GoodsInfo) {
    super();
  }
}
class _EventDeleteAllGoodsItem extends BlocEvent {}
class _EventAddGoodsFromQRScanTap extends BlocEvent {}
class _EventSaveTap extends BlocEvent {}

/** Searches the goods that the clinic sells, and keeps the chosen ones. */
export class DirectChargeMedicineAddPageBloc extends WorkingStateBloc<State> {
  protected readonly innerState: State;
  /**
   * Carries no keyword. The search reads the latest one from the state when it starts.
   */
  private readonly _keyWordPublish = new Subject<void>();
  private readonly pages = new FoundGoodsPages();
  /**
   * Set by each change to the choice and not taken back, so goods that were picked and removed
   * again still count as unsaved work.
   */
  private isChanged = false;

  constructor(protected readonly _params: DirectChargeMedicineInvokeParams = {}) {
    super();
    // Both callbacks use the bloc, and `query` needs `innerState`, which is only set when this
    // assignment is done. Loading therefore starts with `_EventInit`, dispatched last.
    this.innerState = new State(
      new PagedList(
        (offset, limit) => this.query(offset, limit),
        () => this.update(),
      ),
      copyOf(_params.medicineInfo),
    );
    // Waits for 200 ms without typing, so a word typed quickly leads to one search instead of one
    // for each letter. The disposable bag ends the subscription together with the bloc.
    this._keyWordPublish
      .pipe(debounceTime(200))
      .subscribe(() => void this.innerState.list.restart())
      .addToDisposableBag(this);
    void this.dispatch(new _EventInit());
  }

  /** What is picked only gets onto the sheet when the page is saved. */
  override get hasUnsavedWork(): boolean {
    return this.isChanged;
  }

  override get written(): DirectChargeMedicineAddInfo | undefined {
    return this.isChanged ? this.innerState.picked : undefined;
  }

  requestUpdateSearchText(text: string): void {
    void this.dispatch(new _EventUpdateSearchKeyWord(text));
  }
  requestUpdateGoodsType(type: string): void {
    void this.dispatch(new _EventUpdateGoodsType(type));
  }
  /** Picks the goods, or takes them out again. */
  requestToggleMedicineSelectState(goods: GoodsInfo): Promise<void> {
    // Returns the promise, unlike the other requests, so that a caller can wait until
    // `onDeleteItems` has decided.
    return this.dispatch(new _EventToggleMedicineSelectState(goods));
  }
  requestUpdateGoodsCount(goods: GoodsInfo, count: number | undefined): void {
    void this.dispatch(new _EventUpdateGoodsCount(goods, count));
  }
  requestUpdateGoodsUnit(goods: GoodsInfo, unit: string): void {
    void this.dispatch(new _EventUpdateGoodsUnit(goods, unit));
  }
  /** Changes the number of doses for all chosen herbs. */
  requestUpdateDosageCount(count: number): void {
    void this.dispatch(new _EventUpdateDosageCount(count));
  }
  requestChangeFocus(goods: GoodsInfo, focus: boolean): void {
    void this.dispatch(new _EventGoodsItemFocusChanged(goods, focus));
  }
  requestDeleteGoodsItem(goods: GoodsInfo): void {
    void this.dispatch(new _EventDeleteGoodsItem(goods));
  }
  requestDeleteAll(): void {
    void this.dispatch(new _EventDeleteAllGoodsItem());
  }
  requestAddGoodsFromQRScan(): void {
    void this.dispatch(new _EventAddGoodsFromQRScanTap());
  }
  /** Returns the chosen goods and closes the page. */
  requestSave(): void {
    void this.dispatch(new _EventSaveTap());
  }

  // ------------------------------------------------------------ search

  @actionEvent(_EventInit)
  protected async _mapEventInit(): Promise<void> {
    const { innerState: state } = this;
    // Shows the categories that need no loading at once. They are built again below, when the
    // treatments are known.
    this.showCategories();
    // Not awaited, so that the first goods don't have to wait for the two requests below.
    void state.list.reload();
    const { clinic } = userCenter;
    // Each request ignores its own failure, so one that fails neither rejects the pair nor costs
    // the result of the other.
    const [config, goods] = await Promise.all([
      userCenter.getInventoryChainConfig().catchIgnore(),
      GoodsAgent.getClinicExamTreatList(clinic?.clinicId ?? "").catchIgnore(),
    ]);
    state.allowZeroStockGoods = sellsWithoutStock(config);
    // The response also covers examinations and other kinds, while the categories built from it
    // are for treatments proper.
    state.clinicExamTreatList = (goods ?? []).filter(
      ({ type, subType }) => type === GoodsType.treatment && subType === GoodsSubType.treatment,
    );
    this.showCategories();
  }

  private showCategories(): void {
    const { innerState: state } = this;
    state.categories = categoriesOf({
      goodsTypes: this._params.goodsTypes,
      isHospital: userCenter.clinic?.isNormalHospital,
      treatments: state.clinicExamTreatList,
    });
    this.update();
  }

  @actionEvent(_EventUpdateSearchKeyWord)
  protected _mapEventUpdateSearchKeyWord({ keyword }: _EventUpdateSearchKeyWord): void {
    // An unchanged text must not restart the list, which would throw away the pages loaded so far.
    if (keyword === this.innerState.keyword) return;
    this.innerState.keyword = keyword;
    // The typed text shows immediately; only the search is delayed.
    this.update();
    this._keyWordPublish.next();
  }

  @actionEvent(_EventUpdateGoodsType)
  protected _mapEventUpdateGoodsType({ type }: _EventUpdateGoodsType): void {
    this.innerState.goodsType = type;
    // A tap on a category is a single action and needs no delay. The keyword stays and is applied
    // to the new category.
    void this.innerState.list.restart();
  }

  private async query(offset: number, limit: number): Promise<ListPage<GoodsInfo>> {
    const { keyword, category, clinicExamTreatList } = this.innerState;
    // Categories with a `customTypeId` are cut out of the list that is already loaded, rather than
    // being asked for page by page.
    if (category?.customTypeId) {
      const own = clinicExamTreatList.filter(({ customTypeId }) => customTypeId === category.customTypeId);
      const jsonType = [{ type: GoodsType.treatment }];
      // The search covers all treatments, so its ids are intersected with the category's own
      // goods. Without a keyword `found` is falsy and all of them are shown; a search without hits
      // gives an empty `Set`, which is truthy and so leaves no rows.
      const found = keyword && new Set((await GoodsAgent.searchStockGoods({ keyword, jsonType })).map(({ id }) => id));
      const rows = found ? own.filter(({ id }) => found.has(id)) : own;
      // The total is taken before the cut, so the list knows whether more follows: of 45 rows,
      // offset 40 and limit 20 give 5 rows and a total of 45.
      return { rows: rows.slice(offset, offset + limit), totalCount: rows.length };
    }
    const jsonType = [...(category?.kinds ?? [])];
    const { list = [], total = 0 } = await this.pages.page({ keyword, jsonType }, offset, limit);
    return { rows: list, totalCount: total };
  }

  // ------------------------------------------------------------ picks

  @actionEvent(_EventToggleMedicineSelectState)
  protected async _mapEventToggleMedicineSelectState({ goods }: _EventToggleMedicineSelectState): Promise<void> {
    const pick = this.innerState.pickOf(goods);
    // If the removal is refused, the goods simply stay chosen with their amount.
    if (pick) await this.remove([pick]);
    else this.put(goods, usualUsage(goods));
    this.update();
  }

  /**
   * Adds goods or replaces the usage of goods already chosen. Using the existing record as the key
   * keeps the same goods from being listed twice when they come from another search or a scan.
   */
  private put(goods: GoodsInfo, usage: DirectChargeUsage): void {
    this.innerState.picked.put(this.innerState.pickOf(goods) ?? goods, usage);
    this.isChanged = true;
  }

  /** Removes goods. Answers with false if they have to stay. */
  private async remove(picks: readonly GoodsInfo[]): Promise<boolean> {
    // Asked before anything is changed, so a refusal needs no undoing.
    if ((await this._params.onDeleteItems?.(this.describe(picks))) === false) return false;
    this.isChanged = true;
    const { innerState: state } = this;
    const { picked } = state;
    // Makes a new array instead of changing the old one. When everything is removed, `picks` is
    // that old array itself, and the loop below still has to go through it.
    picked.goods = picked.goods.filter((goods) => !picks.includes(goods));
    for (const goods of picks) picked.inputCounts.delete(goods);
    if (state.focusGoodsInfo && picks.includes(state.focusGoodsInfo)) state.focusGoodsInfo = undefined;
    return true;
  }

  /**
   * Leaves out the key and the count where there is none, but keeps a count of 0, since that is an
   * amount that was entered.
   */
  private describe(picks: readonly GoodsInfo[]): PickedGoods[] {
    return picks.map((goods) => {
      const { count } = this.innerState.usageOf(goods) ?? {};
      return { ...(goods.keyId && { keyId: goods.keyId }), ...(count !== undefined && { unitCount: count }) };
    });
  }

  @actionEvent(_EventUpdateGoodsCount)
  protected _mapEventUpdateGoodsCount({ goods, count }: _EventUpdateGoodsCount): void {
    const usage = this.innerState.usageOf(goods);
    // Goods that aren't chosen have no usage, and typing an amount doesn't choose them. The unit
    // is carried over, because `put` replaces the whole usage.
    if (usage) this.put(goods, new DirectChargeUsage(usage.unit, count));
    this.update();
  }

  @actionEvent(_EventUpdateGoodsUnit)
  protected _mapEventUpdateGoodsUnit({ goods, unit }: _EventUpdateGoodsUnit): void {
    const usage = this.innerState.usageOf(goods);
    if (usage) this.put(goods, new DirectChargeUsage(unit, usage.count));
    this.update();
  }

  @actionEvent(_EventUpdateDosageCount)
  protected _mapEventUpdateDosageCount({ count }: _EventUpdateDosageCount): void {
    const { picked } = this.innerState;
    picked.dosageCount = count;
    // Doses noted for single goods are dropped, so that the new number holds for all herbs.
    picked.ownDoses.clear();
    this.isChanged = true;
    this.update();
  }

  /**
   * Removes goods with the amount 0 when their input loses the focus. Goods without any amount stay, and saving asks
   * for it.
   */
  @actionEvent(_EventGoodsItemFocusChanged)
  protected async _mapEventGoodsItemFocusChanged({ goods, focus }: _EventGoodsItemFocusChanged): Promise<void> {
    const { innerState: state } = this;
    // The goods may already have the focus, for instance when `validateForSave` has moved it
    // there; nothing has to be redrawn then.
    if (focus && goods === state.focusGoodsInfo) return;
    if (focus) state.focusGoodsInfo = goods;
    else if (state.usageOf(goods)?.count === 0) await this.remove([goods]);
    this.update();
  }

  @actionEvent(_EventDeleteGoodsItem)
  protected async _mapEventDeleteGoodsItem({ goodsInfo }: _EventDeleteGoodsItem): Promise<void> {
    // A refused removal has changed nothing, so there is nothing to show.
    if (await this.remove([goodsInfo])) this.update();
  }

  @actionEvent(_EventDeleteAllGoodsItem)
  protected async _mapEventDeleteAllGoodsItem(): Promise<void> {
    if (await this.remove(this.innerState.selectedMedicines)) this.update();
  }

  @actionEvent(_EventAddGoodsFromQRScanTap)
  protected async _mapEventAddGoodsFromQRScanTap(): Promise<void> {
    const { picked } = this.innerState;
    // The scanner page is imported only when it is wanted, and it gets the current choice. If it
    // is closed without a result, the loop below has nothing to add.
    const scanned = await openLate(
      () => import("../barcode/direct-charge-add-goods-qrscan-page"),
      ({ DirectChargeAddGoodsQrscanPage }) => DirectChargeAddGoodsQrscanPage.show({ chosen: picked }),
    );
    for (const goods of scanned?.goods ?? []) this.put(goods, picked.usageFrom(scanned!, goods));
    this.update();
  }

  // ------------------------------------------------------------ the end

  /** Whether all goods have an amount. If not, tells the first one without and moves the focus there. */
  validateForSave(): boolean {
    const { innerState: state } = this;
    // Neither a missing amount nor 0 will do, so 0 is also caught when saving comes before the
    // input has lost the focus. With nothing chosen the check passes, and an emptied choice can be
    // saved.
    const open = state.selectedMedicines.find((pick) => !state.usageOf(pick)?.count);
    if (!open) return true;
    void Toast.show(`${open.displayName}数量错误`, { warning: true });
    state.focusGoodsInfo = open;
    this.update();
    return false;
  }

  @actionEvent(_EventSaveTap)
  protected async _mapEventSaveTap(): Promise<void> {
    const { picked, selectedMedicines } = this.innerState;
    if (!this.validateForSave()) return;
    // Asked after the check, so `onPreSave` sees an amount for each of the goods.
    if ((await this._params.onPreSave?.(this.describe(selectedMedicines))) === false) return;
    closePageOf(this, picked);
  }
}

/** A copy, so that leaving without saving changes nothing. */
function copyOf(info: DirectChargeMedicineAddInfo = new DirectChargeMedicineAddInfo()): DirectChargeMedicineAddInfo {
  // The map needs a copy of its own because changing the doses clears it, which would otherwise
  // reach the caller's object.
  const { measure, ownDoses } = info;
  const copy = Object.assign(new DirectChargeMedicineAddInfo(), { measure, ownDoses: new Map(ownDoses) });
  // Each usage is copied too, while the goods records stay shared with the caller.
  for (const goods of info.goods) copy.put(goods, { ...info.inputCounts.get(goods) });
  // Set only if the caller had a number; otherwise the field stays as it is in a new object, and
  // `State.dosageCount` reads a missing one as 1.
  return Object.assign(copy, info.dosageCount && { dosageCount: info.dosageCount });
}

/** The initial amount: one package for most goods, and none for herbs, which are weighed. */
function usualUsage(goods: GoodsInfo): DirectChargeUsage {
  // The count stays undefined, so the herb survives losing the focus and `validateForSave` asks
  // for its weight.
  if (goods.isChineseMedicine) return new DirectChargeUsage(goods.pieceUnit);
  return new DirectChargeUsage(goods.unitPreferPackage, 1);
}
