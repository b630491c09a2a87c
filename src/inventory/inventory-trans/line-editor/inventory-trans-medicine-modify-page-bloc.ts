/*
 * Drives the editor that divides one goods of a transfer between the issuing side's batches. Each
 * request method dispatches an event, whose handler works on the single `innerState` and emits
 * copies of it. Loading comes first, because `firstRows` needs the batches to set up the rows.
 * Adding, deleting and modifying rows end in `recount`, so that the line's totals follow.
 * Finishing either closes the page with the edited line or emits a state that points to the first
 * faulty row.
 */
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import { BaseLoadingState } from "@/bloc/base-loading-state";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { WorkingStateBloc } from "@/bloc/working-state-bloc";
import { JsonMapper } from "@/common-base-module/json-mapper";
import type { GoodsBatchInfo } from "@/data/goods/goods-batch-info";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { InventoryAgent } from "@/inventory/data/inventory-agent";
import { batchFacts, piecesText } from "@/inventory/orders/take-out/take-out-rules";
import { InventoryTransUtils } from "../data/inventory-trans-utils";
import type { InventoryTransBatch, InventoryTransMedicineDetail } from "../data/transfer-orders";
import { exceedsStock, firstRows, hasQuantity, nextBatch, piecesIn, rowOf, stockIdOf } from "./batch-rules";

export interface LineEditorProps {
  /** isn't changed */
  detail: InventoryTransMedicineDetail;
  /** the clinic that sends the goods */
  clinicId: string | undefined;
  pharmacyNo: number | undefined;
  canViewPrice: boolean;
  /** Whether the price can differ from the cost. */
  stockTransDiffPrice: boolean;
  /** Whether the order is still being written, and not an answer to a request. */
  isCreate: boolean;
  /** Whether the goods is on the order already. */
  canDelete: boolean;
}

export class State extends BaseLoadingState {
  /** the batches with available stock on the issuing side */
  batchList: readonly GoodsBatchInfo[] = [];
  /** Set when the user tries to finish: missing quantities are then marked. */
  showErrorHint = false;

  constructor(public detail: InventoryTransMedicineDetail) {
    super();
  }

  /**
   * A shallow copy that shares `detail` and `batchList`. It is always a plain `State`, so what is
   * emitted after a failed finish doesn't scroll again.
   */
  clone(): State {
    return Object.assign(new State(this.detail), this);
  }

  /**
   * The editor requires a line with `goods`; nothing here handles its absence.
   */
  get goods(): GoodsInfo {
    return this.detail.goods!;
  }

  get rows(): readonly InventoryTransBatch[] {
    return this.detail.batchs ?? [];
  }

  get canAddBatch(): boolean {
    return !!nextBatch(this.batchList, this.rows);
  }

  /**
   * Without a `stockId` this is the quantity of all batches together.
   */
  stockText(stockId: string | undefined): string {
    return `可调出${piecesText(this.goods, piecesIn(this.goods, this.batchList, stockId))}`;
  }

  /**
   * Too large a quantity is reported at once, a missing one only after the user has tried to
   * finish. A freshly added row is therefore not marked.
   */
  faultOf(row: InventoryTransBatch): string | undefined {
    if (!hasQuantity(row)) return this.showErrorHint ? "请输入数量" : undefined;
    return exceedsStock(this.goods, row, this.batchList) ? "库存不足" : undefined;
  }
}

/** A state that makes the page scroll to a row. */
export class ScrollToBatch extends State {
  errorIndex = 0;
}

class _EventInit extends BlocEvent {}
class _EventAddBatch extends BlocEvent {}
class _EventFinishTap extends BlocEvent {}
/**
 * Has no handler of its own. The subclasses exist so that `actionEvent` can tell the row events
 * apart by class.
 */
class _EventOfRow extends BlocEvent {
  constructor(
    readonly index: number,
    readonly values: InventoryTransBatch = {},
  ) {
    super();
  }
}
class _EventDeleteBatch extends _EventOfRow {}
class _EventModifyBatch extends _EventOfRow {}
class _EventModifyRow extends _EventOfRow {}

export class InventoryTransMedicineModifyPageBloc extends WorkingStateBloc<State> {
  protected readonly innerState: State;

  constructor(private readonly props: LineEditorProps) {
    super();
    // Rows are changed in place later, so the editor needs its own copy to leave the caller's line
    // as it was.
    this.innerState = new State(JsonMapper.copy(props.detail));
    this.innerState.startLoading();
    void this.requestReload();
  }

  requestReload(): Promise<void> {
    return this.dispatch(new _EventInit());
  }
  requestAddBatch(): Promise<void> {
    return this.dispatch(new _EventAddBatch());
  }
  requestDeleteBatch(index: number): Promise<void> {
    return this.dispatch(new _EventDeleteBatch(index));
  }
  /** Lets the user choose another batch for a row. */
  requestModifyBatch(index: number): Promise<void> {
    return this.dispatch(new _EventModifyBatch(index));
  }
  /** `values`: the changed quantities or cost */
  requestModifyRow(index: number, values: InventoryTransBatch): Promise<void> {
    return this.dispatch(new _EventModifyRow(index, values));
  }
  requestFinishTap(): Promise<void> {
    return this.dispatch(new _EventFinishTap());
  }

  @actionEvent(_EventInit)
  protected async _mapEventInit(): Promise<void> {
    const state = this.innerState;
    const { goods, rows } = state;
    state.startLoading();
    this.emitState(state.clone());
    try {
      const stocks =
        (await InventoryAgent.getGoodsInfoBatches(goods.id!, false, this.props.clinicId, this.props.pharmacyNo)) ?? [];
      // Measured for each stock id over all entries that share it, not entry by entry.
      state.batchList = stocks.filter((stock) => piecesIn(goods, stocks, stockIdOf(stock)) > 0);
      state.stopLoading();
      // Comes after `stopLoading`, since `recount` emits the state. For 25 pieces without a batch
      // and usable batches holding 10 and 5, the rows get 10 and 15, and the second is reported as
      // short.
      this.recount(firstRows(goods, rows, state.batchList));
    } catch (error) {
      state.setLoadingError(error);
      this.emitState(state.clone());
    }
  }

  @actionEvent(_EventAddBatch)
  protected async _mapEventAddBatch(): Promise<void> {
    const { batchList, rows } = this.innerState;
    const stock = nextBatch(batchList, rows);
    if (stock) this.recount([...rows, rowOf(stock)]);
  }

  @actionEvent(_EventDeleteBatch)
  protected async _mapEventDeleteBatch({ index }: _EventDeleteBatch): Promise<void> {
    // Deleting the only row leaves an empty list. It has no faulty row, so finishing closes with a
    // line without batches, which means that the goods isn't transferred.
    this.recount(this.innerState.rows.filter((_, place) => place !== index));
  }

  @actionEvent(_EventModifyBatch)
  protected async _mapEventModifyBatch({ index }: _EventModifyBatch): Promise<void> {
    const state = this.innerState;
    const row = state.rows[index]!;
    // Batches of other rows are left out, as in `nextBatch`, because `exceedsStock` checks rows
    // singly: with 10 pieces in stock, two rows of 6 from the same batch would both pass.
    const stocks = state.batchList.filter(
      (stock) => !state.rows.some((other) => other !== row && other.stockId === stockIdOf(stock)),
    );
    const chosen = await showOptionsBottomSheet({
      title: "选择批次",
      options: stocks.map((stock) => batchFacts(stock).join("，") || "无批号"),
      optionDescs: stocks.map((stock) => state.stockText(stockIdOf(stock))),
      initialSelectIndexes: stocks.flatMap((stock, place) => (stockIdOf(stock) === row.stockId ? [place] : [])),
    });
    // The index refers to the filtered `stocks`, not to `batchList`. Without a choice nothing
    // changes.
    const stock = chosen && stocks[chosen[0]!];
    // The row keeps its quantities and id but takes the new batch's cost. Choosing the same batch
    // again is ignored, so a cost that was edited survives.
    if (stock && stockIdOf(stock) !== row.stockId)
      await this._mapEventModifyRow(new _EventModifyRow(index, Object.assign(rowOf(stock, row), { id: row.id })));
  }

  @actionEvent(_EventModifyRow)
  protected async _mapEventModifyRow({ index, values }: _EventModifyRow): Promise<void> {
    const { rows } = this.innerState;
    // A key that is present but undefined clears the row's value. If the row no longer exists, the
    // values go into a throwaway object.
    Object.assign(rows[index] ?? {}, values);
    this.recount(rows);
  }

  @actionEvent(_EventFinishTap)
  protected async _mapEventFinishTap(): Promise<void> {
    const state = this.innerState;
    // Must be set before the search below, or `faultOf` would let rows without a quantity pass.
    state.showErrorHint = true;
    for (const row of state.rows)
      row.outPackageCostPrice ??= state.batchList.find((stock) => stockIdOf(stock) === row.stockId)?.packageCostPrice;
    const errorIndex = state.rows.findIndex((row) => state.faultOf(row));
    if (errorIndex < 0) closePageOf(this, state.detail);
    else this.emitState(Object.assign(new ScrollToBatch(state.detail), state, { errorIndex }));
  }

  /**
   * The rows have to be stored first, because the totals are added up from `detail.batchs`. At 20
   * a package of 10 pieces, a row with 2 packages and 5 pieces comes to 25 × 20 / 10 = 50. The
   * calculation also replaces line and rows by copies.
   */
  private recount(rows: readonly InventoryTransBatch[]): void {
    const state = this.innerState;
    state.detail.batchs = [...rows];
    state.detail = InventoryTransUtils.calculationMedicineDetail(state.detail);
    this.emitState(state.clone());
  }
}
