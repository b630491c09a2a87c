import { firstValueFrom, NEVER, Subject, switchMap, timer } from "rxjs";
import type { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { actionEvent } from "@/bloc/bloc";
import { delayed } from "@/common-base-module/async";
import { GoodsAgent } from "@/data/goods/goods-agent";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { ChineseGoodType, ChineseMedicineSpecType, PharmacyType } from "@/data/goods/goods-types";
import type { MedicineAddOptions } from "./editor-bloc";
import * as events from "./medicine-add-events";
import { UsageBloc } from "./usage-bloc";

/** The search for herbs, and the field in which the next goods is searched for. */
export abstract class SearchBloc extends UsageBloc {
  protected _searchInput: KivTextInput | undefined;
  private readonly _loadDataTrigger = new Subject<void>();

  constructor(options: MedicineAddOptions) {
    super(options);
    this._loadDataTrigger
      // what was typed meanwhile is searched for instead
      .pipe(switchMap(() => (this.innerState.keyword ? timer(200).pipe(switchMap(() => this.search())) : NEVER)))
      .subscribe((apply) => {
        apply();
        this.innerState.loading = false;
        this.update();
      })
      .addToDisposableBag(this);
  }

  requestSearchGoods(keyword: string): void {
    void this.dispatch(new events._EventSearchGoods(keyword));
  }
  /** Searches for granules in place of pieces, or the other way round. */
  requestChineseSwitchType(): void {
    void this.dispatch(new events._EventChineseSwitchType());
  }
  /** The input gets the focus whenever the next goods can be added. */
  requestCacheSearchInput(searchInput: KivTextInput): void {
    void this.dispatch(new events._EventCacheSearchInput(searchInput));
  }
  /** A line has been filled in; `focus`: the next goods is searched for. */
  requestContinueSearch(focus: boolean): void {
    void this.dispatch(new events._EventContinueSearch(focus));
  }

  @actionEvent(events._EventSearchGoods)
  protected _EventSearchGoods({ value: keyword }: events._EventSearchGoods): void {
    const { chineseMedicineSpecType, pharmacyInfoConfig } = this.innerState;
    this.innerState.keyword = keyword;
    if (!keyword && pharmacyInfoConfig?.isOpenMultiplePharmacy)
      this.innerState.searchSpecType = chineseMedicineSpecType;
    this.searchAgain();
  }

  @actionEvent(events._EventChineseSwitchType)
  protected _mapEventChineseSwitchType(): void {
    const { chinesePiece, chineseGranule } = ChineseMedicineSpecType;
    const isPiece = this.innerState.searchSpecType === chinesePiece;
    this.innerState.searchSpecType = isPiece ? chineseGranule : chinesePiece;
    this.searchAgain();
  }

  @actionEvent(events._EventCacheSearchInput)
  protected _mapEventCacheSearchInput({ value }: events._EventCacheSearchInput): void {
    this._searchInput = value;
  }

  @actionEvent(events._EventContinueSearch)
  protected async _mapEventContinueSearch({ value: focus }: events._EventContinueSearch): Promise<void> {
    Object.assign(this.innerState, { currentFocusItem: undefined, pendingActiveFocusItem: undefined });
    this.update();
    // once the line's own field has lost it
    await firstValueFrom(delayed(100));
    if (focus && !this.isDisposed) this._searchInput?.focus();
  }

  protected searchAgain(): void {
    const loading = this.innerState.keyword !== "";
    Object.assign(this.innerState, { loading, loadError: undefined, searchInfo: [], searchListNoStock: [] });
    this.update();
    this._loadDataTrigger.next();
  }

  private async search(): Promise<() => void> {
    try {
      const found = await this.findHerbs();
      return () => {
        this.innerState.searchInfo = found.filter(({ inStock }) => inStock);
        this.innerState.searchListNoStock = found.filter(({ inStock }) => !inStock);
      };
    } catch (error) {
      return () => {
        this.innerState.loadError = error;
      };
    }
  }

  private findHerbs(): Promise<GoodsInfo[]> {
    const { keyword, searchSpecType, chinesePrescriptionUsage: usage } = this.innerState;
    if (usage?.pharmacyType === PharmacyType.air || usage?.pharmacyType === PharmacyType.virtual) {
      const { chinesePiece, chineseGranule } = ChineseGoodType;
      const typeId = searchSpecType === ChineseMedicineSpecType.chinesePiece ? chinesePiece : chineseGranule;
      const { vendorId, usageScopeId, vendorUsageScopeId } = usage;
      return GoodsAgent.searchAirPharmacyMedicines(
        ...([keyword, typeId, vendorId, undefined, usageScopeId, vendorUsageScopeId] as const),
      );
    }
    const spec = ChineseMedicineSpecType.fullNames()[searchSpecType];
    return GoodsAgent.searchChineseMedicine(keyword, this.options.searchClinicId, spec, usage?.pharmacyNo);
  }
}
