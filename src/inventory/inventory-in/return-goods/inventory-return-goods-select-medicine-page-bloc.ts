/*
 * Keeps the ticks of the lines that the user wants to return and hands the ticked lines to the
 * page for the quantities. The ticks are a set of ids beside the loaded order, and the chosen
 * lines are worked out from both whenever they are read. The handlers change the inner state in
 * place and then call update to publish it. If the quantity page reports a created return, this
 * page closes with true as well; otherwise the ticks are dropped and the order is loaded again.
 */
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { userAgrees } from "@/inventory/orders/sheet/order-requests";
import type { InventoryInSheetPageDetails, InventoryInSheetPageDetailsItem } from "../data/stock-in-orders";
import { StockInOrderBloc, StockInOrderState } from "../stock-in-order-bloc";
import { InventoryReturnGoodsWriteQuantitySheetPage } from "./inventory-return-goods-write-quantity-sheet-page";
import { loadWhatIsLeft, type ReturnRoad } from "./return-road";

export class State extends StockInOrderState {
  /** the ids of the chosen lines */
  readonly selectMedicine = new Set<string | undefined>();

  get canReturnListMedicine(): InventoryInSheetPageDetailsItem[] {
    return this.detail?.list?.filter(({ canReturn }) => canReturn) ?? [];
  }

  get selectList(): InventoryInSheetPageDetailsItem[] {
    return this.canReturnListMedicine.filter(({ id }) => this.selectMedicine.has(id));
  }
}

class _EventModifySelectMedicines extends BlocEvent {
  constructor(readonly medicine: InventoryInSheetPageDetailsItem) {
    super();
  }
}
class _EventModifySelectAllMedicines extends BlocEvent {
  constructor(readonly status: boolean) {
    super();
  }
}
class _EventNavToWriteQuantityPage extends BlocEvent {}
class _EventBackPage extends BlocEvent {}

/** Lets the user choose the lines to return. */
export class InventoryReturnGoodsSelectMedicinePageBloc extends StockInOrderBloc<State> {
  protected readonly innerState = new State();

  constructor(
    private readonly orderId: string,
    private readonly road: ReturnRoad,
  ) {
    super();
  }

  requestModifySelectMedicines(line: InventoryInSheetPageDetailsItem): Promise<void> {
    return this.dispatch(new _EventModifySelectMedicines(line));
  }
  requestSelectAll(status: boolean): Promise<void> {
    return this.dispatch(new _EventModifySelectAllMedicines(status));
  }
  requestWriteQuantity(): Promise<void> {
    return this.dispatch(new _EventNavToWriteQuantityPage());
  }
  requestBackPage(): Promise<void> {
    return this.dispatch(new _EventBackPage());
  }

  protected loadOrder(): Promise<InventoryInSheetPageDetails> {
    return loadWhatIsLeft(this.orderId);
  }

  @actionEvent(_EventModifySelectMedicines)
  protected _mapEventModifySelectMedicines({ medicine }: _EventModifySelectMedicines): void {
    const { selectMedicine } = this.innerState;
    // Set.delete returns false if the id wasn't there, which makes this a toggle: the first tap
    // adds the id, the second removes it.
    if (!selectMedicine.delete(medicine.id)) selectMedicine.add(medicine.id);
    this.update();
  }

  @actionEvent(_EventModifySelectAllMedicines)
  protected _mapEventModifySelectAllMedicines({ status }: _EventModifySelectAllMedicines): void {
    const { selectMedicine, canReturnListMedicine } = this.innerState;
    selectMedicine.clear();
    if (status) for (const { id } of canReturnListMedicine) selectMedicine.add(id);
    this.update();
  }

  @actionEvent(_EventNavToWriteQuantityPage)
  protected async _mapEventNavToWriteQuantityPage(): Promise<void> {
    // The filter has made a new array, so clearing the ticks later doesn't empty the list that was
    // handed over. Its line objects are still those of this order.
    const { detail: inInfo, selectList, selectMedicine } = this.innerState;
    if (!inInfo || selectList.length === 0) return;
    const isMade = await InventoryReturnGoodsWriteQuantitySheetPage.show({ inInfo, selectList, road: this.road });
    // The quantity page can stay open for long, and this bloc may be disposed by then.
    if (this.isDisposed) return;
    if (isMade) return closePageOf(this, true);
    selectMedicine.clear();
    // the stock may have changed, which can be the reason for the refusal
    await this.requestReload();
  }

  override get hasUnsavedWork(): boolean {
    return this.innerState.selectList.length > 0;
  }

  @actionEvent(_EventBackPage)
  protected async _mapEventBackPage(): Promise<void> {
    if (!this.hasUnsavedWork || (await userAgrees("返回上一步（选择入库单），已选择的药品将清空"))) closePageOf(this);
  }
}
