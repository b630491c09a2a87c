import { firstValueFrom } from "rxjs";
import { focusedInput } from "@/base-ui/text-input/focused-input";
import type { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { actionEvent } from "@/bloc/bloc";
import { delayed } from "@/common-base-module/async";
import { ChineseMedicineSpecType } from "@/data/goods/goods-types";
import type { PrescriptionChineseForm } from "@/outpatient/data/prescription/prescription-forms";
import { HerbSearch } from "../../medicine-add-page/editor/herb-search";
import * as events from "./editor-events";
import { PrescriptionUsageBloc } from "./prescription-usage-bloc";

/** The part of the editor for the search for herbs, and for the field that finds the next goods. */
export abstract class PrescriptionSearchBloc extends PrescriptionUsageBloc {
  protected _searchInput: KivTextInput | undefined;
  protected readonly search = new HerbSearch(
    this.innerState,
    () => this.placeToSearch(),
    () => this.update(),
    this.options.outpatientSheetDetail.clinicId,
  );

  constructor(options: PrescriptionUsageBloc["options"]) {
    super(options);
    this.search.start().addToDisposableBag(this);
  }

  /** The clinic may keep pieces and granules in two pharmacies. */
  private placeToSearch(): Partial<PrescriptionChineseForm> {
    const { chineseForm, searchSpecType } = this.innerState;
    const { no: pharmacyNo = chineseForm?.pharmacyNo } = this.herbalPharmacy(searchSpecType) ?? {};
    return { ...chineseForm, pharmacyNo };
  }

  /** Searches for herbs. The results are in `searchInfo` and `searchListNoStock`. */
  requestSearchGoods(keyword: string): void {
    void this.dispatch(new events._EventSearchGoods(keyword));
  }
  /** Searches among granules in place of pieces, or the reverse. */
  requestChineseSwitchType(): void {
    void this.dispatch(new events._EventChineseSwitchType());
  }
  /** Registers the search field, which gets the focus whenever the next goods can be added. */
  requestCacheSearchInput(searchInput: KivTextInput): void {
    void this.dispatch(new events._EventCacheSearchInput(searchInput));
  }
  /** Call it after a line was filled in. With `focus`, the search field gets the focus. */
  requestContinueSearch(focus: boolean): void {
    void this.dispatch(new events._EventContinueSearch(focus));
  }

  @actionEvent(events._EventSearchGoods)
  protected _mapEventSearchGoods({ value }: events._EventSearchGoods): void {
    const { innerState } = this;
    innerState.keyword = value;
    // with several pharmacies, the next search is for the prescription's own kind of herbs again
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
    // wait, because the line's field loses the focus first, perhaps to another field
    await firstValueFrom(delayed(100));
    if (focus && !this.isDisposed && !focusedInput.current) this._searchInput?.focus();
  }
}
