import { firstValueFrom } from "rxjs";
import { isOnTop } from "@/base-ui/navigator/close-page-of";
import { focusedInput } from "@/base-ui/text-input/focused-input";
import type { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { actionEvent } from "@/bloc/bloc";
import { delayed } from "@/common-base-module/async";
import type { PrescriptionFormItem } from "../data/prescription/prescription-forms";
import { CDSSAgent } from "../data/reference/cdss-agent";
import type { AcupunctureNode } from "../data/reference/cdss-records";
import type { ExternalEditorOptions } from "../invoice/bloc/sheet-pages";
import { HerbSearch } from "../prescription-editor/bloc/herb-search";
import { findPoints } from "./acupoint-search";
import * as events from "./external-events";
import { ExternalPriceBloc } from "./external-price-bloc";
import { SearchMode, type State } from "./external-state";

/** The field at the lower end: what it looks for, and the points and herbs that it finds. */
export abstract class ExternalSearchBloc extends ExternalPriceBloc {
  /** `keyId` of a line or herb that waits to be filled in */
  protected added: string | undefined;
  private _searchInput: KivTextInput | undefined;
  private readonly herbSearch: HerbSearch;
  private points: Promise<AcupunctureNode[]> | undefined;

  constructor(pageProps: ExternalEditorOptions) {
    super(pageProps);
    const { clinicId } = pageProps.outpatientDetail;
    this.herbSearch = new HerbSearch(
      this.innerState,
      () => ({}),
      () => this.update(),
      clinicId,
    );
    this.herbSearch.start().addToDisposableBag(this);
  }

  requestCacheSearchInput(searchInput: KivTextInput | undefined): void {
    this._searchInput = searchInput;
  }
  requestSearchGoodsList(keyword: string): void {
    void this.dispatch(new events._EventSearchGoodsList(keyword));
  }
  /** Searches for points or herbs to add to this line. */
  requestChangeToAddAcuPoint(formItem: PrescriptionFormItem, searchMode: SearchMode): void {
    void this.dispatch(new events._EventChangeToAddAcuPoint(formItem, searchMode));
  }
  /** Searches for the next treatment. */
  requestChangeToAddGoods(): void {
    void this.dispatch(new events._EventChangeToAddAcuPoint(undefined, SearchMode.goods));
  }
  /** Searches for the next treatment, with the focus in the search field. */
  requestAddGroup(): void {
    this.requestChangeToAddGoods();
    void this.searchAgain();
  }
  /** Continues with the next herb after the amount of one was typed. */
  requestContinueSearch(): void {
    void this.searchAgain();
  }

  /** Whether the line or herb was just added, so that its first field takes the focus. True only once. */
  takeAdded(keyId: string | undefined): boolean {
    if (!keyId || this.added !== keyId) return false;
    this.added = undefined;
    return true;
  }

  @actionEvent(events._EventChangeToAddAcuPoint)
  protected _mapEventChangeToAddAcuPoint({ formItem, searchMode }: events._EventChangeToAddAcuPoint): void {
    Object.assign(this.innerState, { currentFocusItem: formItem, searchMode });
    void this.search("");
    if (formItem) void this.searchAgain();
  }

  protected async searchAgain(): Promise<void> {
    this._searchInput?.clear();
    // the field may not exist yet, or another one may still have the focus
    await firstValueFrom(delayed(100));
    if (isOnTop(this) && !focusedInput.current) this._searchInput?.focus();
  }

  @actionEvent(events._EventSearchGoodsList)
  protected _mapEventSearchGoodsList({ keyword }: events._EventSearchGoodsList): Promise<void> {
    return this.search(keyword);
  }

  protected async search(keyword: string): Promise<void> {
    const { innerState } = this;
    innerState.keyword = keyword;
    innerState.searchAcuPointsList = [];
    if (innerState.searchMode !== SearchMode.acuPoints) return this.herbSearch.again();
    Object.assign(innerState, { loading: keyword !== "", loadError: undefined });
    this.update();
    if (keyword) await this.searchPoints(keyword);
  }

  private async searchPoints(keyword: string): Promise<void> {
    const { innerState } = this;
    let found: Partial<State>;
    try {
      this.points ??= CDSSAgent.getAcupuncture();
      found = { searchAcuPointsList: findPoints(await this.points, keyword) };
    } catch (loadError) {
      this.points = undefined;
      found = { loadError };
    }
    // the keyword has changed meanwhile
    if (innerState.keyword !== keyword || innerState.searchMode !== SearchMode.acuPoints) return;
    Object.assign(innerState, found, { loading: false });
    this.update();
  }
}
