import { firstValueFrom } from "rxjs";
import { focusedInput } from "@/base-ui/text-input/focused-input";
import type { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { actionEvent } from "@/bloc/bloc";
import { delayed } from "@/common-base-module/async";
import { ChineseMedicineSpecType } from "@/data/goods/goods-types";
import { HerbSearch } from "../../medicine-add-page/bloc/herb-search";
import * as events from "./editor-events";
import { UsageBloc } from "./usage-bloc";

/** The search for herbs, and the field in which the next goods is searched for. */
export abstract class SearchBloc extends UsageBloc {
  protected _searchInput: KivTextInput | undefined;
  protected readonly search = new HerbSearch(
    this.innerState,
    () => this.innerState.chineseForm ?? {},
    () => this.update(),
    this.options.outpatientSheetDetail.clinicId,
  );

  constructor(options: UsageBloc["options"]) {
    super(options);
    this.search.start().addToDisposableBag(this);
  }

  /** Searches for herbs: `searchInfo`, `searchListNoStock` of the state. */
  requestSearchGoods(keyword: string): void {
    void this.dispatch(new events._EventSearchGoods(keyword));
  }
  /** Searches among granules in place of pieces, or the reverse. */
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
  protected _mapEventSearchGoods({ value }: events._EventSearchGoods): void {
    const { innerState } = this;
    innerState.keyword = value;
    // the other kind may lie in another pharmacy, and stays the exception there
    if (!value && innerState.pharmacyInfoConfig?.isOpenMultiplePharmacy)
      innerState.searchSpecType = innerState.chineseMedicineSpecType;
    this.search.again();
  }

  @actionEvent(events._EventChineseSwitchType)
  protected _mapEventChineseSwitchType(): void {
    const { chinesePiece, chineseGranule } = ChineseMedicineSpecType;
    this.innerState.searchSpecType = this.innerState.searchSpecType === chinesePiece ? chineseGranule : chinesePiece;
    this.search.again();
  }

  @actionEvent(events._EventCacheSearchInput)
  protected _mapEventCacheSearchInput({ value }: events._EventCacheSearchInput): void {
    this._searchInput = value;
  }

  @actionEvent(events._EventContinueSearch)
  protected async _mapEventContinueSearch({ value: focus }: events._EventContinueSearch): Promise<void> {
    Object.assign(this.innerState, { currentFocusItem: undefined, pendingActiveFocusItem: undefined });
    this.update();
    // the line's own field loses it first, perhaps to another one
    await firstValueFrom(delayed(100));
    if (focus && !this.isDisposed && !focusedInput.current) this._searchInput?.focus();
  }
}
