import { firstValueFrom } from "rxjs";
import type { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { actionEvent } from "@/bloc/bloc";
import { delayed } from "@/common-base-module/async";
import type { MedicineAddOptions } from "./editor-bloc";
import { HerbSearch } from "./herb-search";
import * as events from "./medicine-add-events";
import { UsageBloc } from "./usage-bloc";

/** The search for herbs, and the field in which the next goods is searched for. */
export abstract class SearchBloc extends UsageBloc {
  protected _searchInput: KivTextInput | undefined;
  private readonly search = new HerbSearch(
    this.innerState,
    () => this.innerState.chinesePrescriptionUsage ?? {},
    () => this.update(),
    this.options.searchClinicId,
  );

  constructor(options: MedicineAddOptions) {
    super(options);
    this.search.start().addToDisposableBag(this);
  }

  requestSearchGoods(keyword: string): void {
    void this.dispatch(new events._EventSearchGoods(keyword));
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
    this.search.again();
  }
}
