/*
 * Searches goods for a typed word or a scanned code and closes the page with the one picked.
 * Typing and reloading both push the keyword into one subject, whose pipeline waits, searches and
 * keeps only the latest word. Results, loading and errors are written to one mutable inner state,
 * and a copy of it is emitted after each step. A scan goes round this pipeline: it searches at
 * once and hands its first hit to the same `pick` that a tapped row uses.
 */
import { catchError, defer, EMPTY, type Observable, Subject, switchMap, tap, timer } from "rxjs";
import { errorToStr } from "@/base-business/error-text";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { BarcodeScanner } from "@/base-ui/host-views/barcode-scanner";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { Toast } from "@/base-ui/toast/toast";
import { BaseLoadingState } from "@/bloc/base-loading-state";
import { actionEvent, Bloc, BlocEvent } from "@/bloc/bloc";
import { GoodsAgent } from "@/data/goods/goods-agent";
import type { GoodsInfo } from "@/data/goods/goods-info";
import type { GoodsSearchOptions } from "@/data/goods/goods-search-agent";
import { stockedTypes } from "@/data/goods/goods-types";

/** The delay before a search, so that not every letter causes a request. */
const quietMs = 200;

class _EventChangeKeyword extends BlocEvent {
  constructor(readonly keyword: string) {
    super();
  }
}
class _EventReload extends BlocEvent {}
class _EventScanQRCode extends BlocEvent {}

export class State extends BaseLoadingState {
  keyword = "";
  /** the results of the latest search; undefined before the first one */
  list: readonly GoodsInfo[] | undefined;

  /**
   * A shallow copy: the array of results is shared with emitted states, so a search has to replace
   * it and must not change it in place.
   */
  clone(): State {
    return Object.assign(new State(), this);
  }
}

export class InventoryMedicineSearchPageBloc extends Bloc<State> {
  private readonly innerState = new State();
  private readonly _loadDataTrigger = new Subject<string>();
  private isScanning = false;

  constructor(
    private readonly _searchParams: GoodsSearchOptions = {},
    private readonly objection?: (goods: GoodsInfo) => string | undefined,
  ) {
    super();
    // A new keyword drops the former search, whether it is still waiting or already sent, so a
    // late answer can't replace newer results. Errors have to be caught inside `searchFor`: one
    // that got through to this stream would end it, and later keywords would do nothing.
    this._loadDataTrigger
      .pipe(switchMap((keyword) => (keyword ? this.searchFor(keyword) : this.clear())))
      .subscribe()
      .addToDisposableBag(this);
  }

  initialState(): State {
    return this.innerState.clone();
  }

  requestChangeKeyword(keyword: string): void {
    void this.dispatch(new _EventChangeKeyword(keyword));
  }
  requestReload(): void {
    void this.dispatch(new _EventReload());
  }
  requestScanQRCode(): Promise<void> {
    return this.dispatch(new _EventScanQRCode());
  }

  pick(goods: GoodsInfo): void {
    // No function, undefined or an empty text all mean that the goods may be picked.
    const objection = this.objection?.(goods);
    if (objection) void Toast.show(objection, { warning: true });
    else closePageOf(this, goods);
  }

  @actionEvent(_EventChangeKeyword)
  protected async _mapEventChangeKeyword({ keyword }: _EventChangeKeyword): Promise<void> {
    // Kept so that a reload can repeat it. Text made of blanks becomes empty and clears the list.
    this.innerState.keyword = keyword.trim();
    this._loadDataTrigger.next(this.innerState.keyword);
  }

  @actionEvent(_EventReload)
  protected async _mapEventReload(): Promise<void> {
    // Equal keywords aren't filtered out in the pipeline, so the same word is searched again after
    // a failure.
    this._loadDataTrigger.next(this.innerState.keyword);
  }

  @actionEvent(_EventScanQRCode)
  protected async _mapEventScanQRCode(): Promise<void> {
    // Returns at once while another scan, or the search that follows it, is still running.
    if (this.isScanning) return;
    this.isScanning = true;
    try {
      const code = await BarcodeScanner.scan({ title: "扫描条形码/二维码" });
      if (!code) return;
      const [goods] = await this.find(code);
      // The page may have been left during the search. Picking now would close a page for a bloc
      // that is gone.
      if (this.isDisposed) return;
      if (goods) this.pick(goods);
      else void Toast.show("无相关药品信息", { warning: true });
    } catch (error) {
      if (!this.isDisposed) void showConfirmDialog("提示", errorToStr(error));
    } finally {
      // Also reached by the early returns and after an error; otherwise no further scan could
      // start.
      this.isScanning = false;
    }
  }

  private find(key: string): Promise<GoodsInfo[]> {
    // The page's options come last, so they win over the default types if they name their own.
    return GoodsAgent.searchWithInStockByQRCode({ key, types: stockedTypes, ...this._searchParams });
  }

  /**
   * Also ends the loading state that a dropped search may have left behind. It emits nothing, as
   * the state is already published.
   */
  private clear(): Observable<never> {
    this.innerState.list = undefined;
    this.innerState.stopLoading();
    this.publish();
    return EMPTY;
  }

  /**
   * The old results stay visible during the first 200 ms and are removed when the request starts.
   * `defer` turns an exception thrown while the request is being made into an error of the stream,
   * so it ends in the same `catchError` as a failed request.
   */
  private searchFor(keyword: string): Observable<unknown> {
    const { innerState } = this;
    return timer(quietMs).pipe(
      tap(() => {
        innerState.list = undefined;
        innerState.startLoading();
        this.publish();
      }),
      switchMap(() => defer(() => this.find(keyword))),
      tap((list) => {
        innerState.list = list;
        innerState.stopLoading();
        this.publish();
      }),
      catchError((error) => {
        innerState.setLoadingError(error);
        this.publish();
        // Ends this search only; the outer stream goes on and takes the next keyword.
        return EMPTY;
      }),
    );
  }

  private publish(): void {
    // Emits a copy, because the inner state goes on changing and would alter what was already
    // given out.
    this.emitState(this.innerState.clone());
  }
}
