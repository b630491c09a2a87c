/*
 * Keeps the found products in step with the keyword and the category. A new keyword, a new
 * category or a reload empties the list first, while loading more keeps it; both then signal the
 * same stream, which waits, loads one page and receives a function. Only the subscriber runs that
 * function, so a load that was overtaken never touches the state. Once a product is filled in, the
 * focus can return to the registered search field.
 */
import { firstValueFrom, Subject, switchMap, timer } from "rxjs";
import { isOnTop } from "@/base-ui/navigator/close-page-of";
import type { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { actionEvent } from "@/bloc/bloc";
import { delayed } from "@/common-base-module/async";
import { FoundGoodsPages } from "@/data/goods/found-goods-pages";
import { userCenter } from "@/user-center/user-center";
import type { MedicineAddType } from "../../data/outpatient-constants";
import * as events from "./product-add-events";
import { pageSize } from "./product-add-state";
import { goodsTypesOf } from "./product-categories";
import { ProductPriceBloc } from "./product-price-bloc";

/** The search through the clinic's catalogue, page by page. */
export abstract class ProductSearchBloc extends ProductPriceBloc {
  /**
   * Undefined until a field is registered through `requestCacheSearchInput`.
   */
  private _searchInput: KivTextInput | undefined;
  private readonly searches = new Subject<void>();
  private readonly pages = new FoundGoodsPages();

  constructor(options: ProductPriceBloc["options"]) {
    super(options);
    // A new signal makes `switchMap` drop the pending timer or the result of a running load. A
    // keyword waits 200 ms for more typing, an empty one 0 ms. `load` answers a failed request
    // with a function instead of rejecting, since an error would end this subscription and with it
    // all later searches.
    this.searches
      // only the latest text is searched for
      .pipe(switchMap(() => timer(this.innerState.keyword ? 200 : 0).pipe(switchMap(() => this.load()))))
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
  requestUpdateSearchType(type: MedicineAddType): void {
    void this.dispatch(new events._EventUpdateSearchType(type));
  }
  requestUpdateSearchFocus(focus: boolean): void {
    void this.dispatch(new events._EventUpdateSearchFocus(focus));
  }
  requestReloadData(): void {
    void this.dispatch(new events._EventReloadData());
  }
  requestLoadMoreData(): void {
    void this.dispatch(new events._EventLoadMoreData());
  }
  /** Registers the search field, which gets the focus whenever the next product can be added. */
  requestCacheSearchInput(searchInput: KivTextInput): void {
    void this.dispatch(new events._EventCacheSearchInput(searchInput));
  }
  /** Call it after a product was filled in. With `focus`, the search field gets the focus. */
  requestContinueSearch(focus: boolean): void {
    void this.dispatch(new events._EventContinueSearch(focus));
  }

  @actionEvent(events._EventSearchGoods)
  protected _mapEventSearchGoods({ value }: events._EventSearchGoods): void {
    this.innerState.keyword = value;
    this.searchAgain();
  }

  @actionEvent(events._EventUpdateSearchType)
  protected _mapEventUpdateSearchType({ value }: events._EventUpdateSearchType): void {
    this.innerState.medicineType = value;
    this.searchAgain();
  }

  @actionEvent(events._EventUpdateSearchFocus)
  protected _mapEventUpdateSearchFocus({ value }: events._EventUpdateSearchFocus): void {
    this.innerState.searchFocus = value;
    this.update();
  }

  @actionEvent(events._EventReloadData)
  protected _mapEventReloadData(): void {
    this.searchAgain();
  }

  @actionEvent(events._EventLoadMoreData)
  protected _mapEventLoadMoreData(): void {
    // A second signal during a load would discard it and start over, so requests are ignored until
    // it ends.
    if (!this.innerState.loading && this.innerState.hasMore) this.search();
  }

  protected searchAgain(): void {
    // Must come before `search`: `load` uses the length of the list as its offset, and 0 asks for
    // the first page.
    Object.assign(this.innerState, { searchList: [], lastSearchRsp: undefined });
    this.search();
  }

  private search(): void {
    // Set before the delay, so `loading` also covers the 200 ms in which nothing has been
    // requested yet.
    Object.assign(this.innerState, { loading: true, loadError: undefined });
    this.update();
    this.searches.next();
  }

  private async load(): Promise<() => void> {
    const { innerState } = this;
    const { keyword, medicineType, searchList } = innerState;
    const { diagnosis, clinicId } = this.options.params;
    try {
      // An empty diagnosis or clinic id is left out of the search, since spreading a falsy value
      // adds no field.
      const search = {
        keyword,
        jsonType: goodsTypesOf(userCenter.clinic, medicineType!),
        ...(diagnosis && { diagnosis }),
        ...(clinicId && { clinicId }),
      };
      // With 20 products listed, the offset is 20, and the page found is appended to those 20.
      const found = await this.pages.page(search, searchList.length, pageSize);
      return () => {
        innerState.lastSearchRsp = found;
        innerState.searchList = [...searchList, ...(found.list ?? [])];
      };
    } catch (error) {
      // The products found so far stay listed, and the offset is the same for the next try.
      return () => {
        innerState.loadError = error;
      };
    }
  }

  @actionEvent(events._EventCacheSearchInput)
  protected _mapEventCacheSearchInput({ value }: events._EventCacheSearchInput): void {
    this._searchInput = value;
  }

  @actionEvent(events._EventContinueSearch)
  protected async _mapEventContinueSearch({ value: focus }: events._EventContinueSearch): Promise<void> {
    Object.assign(this.innerState, { currentFocusItem: undefined, pendingActiveFocusItem: undefined });
    this.update();
    if (!focus) return;
    // wait until the product's own field has lost the focus
    await firstValueFrom(delayed(100));
    // Another page may have opened during the wait; it must not lose the focus to this field.
    if (isOnTop(this)) this._searchInput?.focus();
  }
}
