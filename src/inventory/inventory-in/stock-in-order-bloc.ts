import { BaseLoadingState } from "@/bloc/base-loading-state";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import type { InventoryInSheetPageDetails } from "./data/stock-in-orders";
import { StockInBloc } from "./stock-in-bloc";

export class StockInOrderState extends BaseLoadingState {
  override loading = true;
  detail: InventoryInSheetPageDetails | undefined;
}

class _EventInit extends BlocEvent {}

/** Loads and shows an order from the service. */
export abstract class StockInOrderBloc<S extends StockInOrderState> extends StockInBloc<S> {
  private latestLoad = 0;

  constructor() {
    super();
    void this.requestReload();
  }

  protected abstract loadOrder(): Promise<InventoryInSheetPageDetails>;

  /**
   * Loads the order again. The current one stays on the page until then, and also if loading fails or the user has made
   * changes.
   */
  requestReload(): Promise<void> {
    return this.dispatch(new _EventInit());
  }

  @actionEvent(_EventInit)
  protected async _mapEventInit(): Promise<void> {
    const state = this.innerState;
    const load = ++this.latestLoad;
    if (!state.detail) state.startLoading();
    this.update();
    try {
      const detail = await this.loadOrder();
      if (load !== this.latestLoad || this.hasUnsavedWork) return;
      state.detail = detail;
      state.stopLoading();
    } catch (error) {
      if (load === this.latestLoad && !state.detail) state.setLoadingError(error);
    }
    this.update();
  }
}
