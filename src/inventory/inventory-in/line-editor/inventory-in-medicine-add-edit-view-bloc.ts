import { actionEvent, BlocEvent } from "@/bloc/bloc";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { InventoryExtendDataItem } from "@/inventory/data/purchase-extension";
import { InventoryMedicineItem } from "../data/stock-in-drafts";
import { StockInBloc } from "../stock-in-bloc";
import { type Delivery, type DeliveryEditor, isCountedWhole, validateDelivery } from "./line-rules";

export interface LineEditorOptions {
  /** Whether the line belongs to an order on the service and can't be changed. */
  isEditOnline?: boolean | undefined;
  /** Whether the order is a central purchase of the medical insurance. */
  isYiBaoCollect?: boolean | undefined;
}

export class State implements Delivery {
  isEdit = true;
  /** Set after a failed check: rows then show what is wrong. */
  showErrorHint = false;
  goodsInfo: GoodsInfo | undefined;
  batchNumber: string | undefined;
  productionTime: Date | undefined;
  expiredTime: Date | undefined;
  useUnit: string | undefined;
  /** the quantity in `useUnit`, to which the price also refers */
  useCount: number | undefined;
  costPrice: number | undefined;
  extendData: InventoryExtendDataItem | undefined;
  /** the original line, with members that the form doesn't show, such as trace codes */
  private opened: InventoryMedicineItem | undefined;

  static fromInventoryMedicineItem(item: InventoryMedicineItem): State {
    const { goodsInfo, batchNumber, expiredTime, useCount, extendData } = item;
    return Object.assign(new State(), {
      opened: item,
      goodsInfo,
      batchNumber,
      productionTime: item.productionDate,
      expiredTime,
      useUnit: item.useUnit || goodsInfo?.unitPreferPackage || goodsInfo?.stockInUnits[0],
      useCount,
      costPrice: item.useUnitCostPrice,
      extendData,
    });
  }

  toInventoryMedicineItem(): InventoryMedicineItem {
    const { goodsInfo, batchNumber, expiredTime, useUnit, useCount, extendData } = this;
    return Object.assign(new InventoryMedicineItem(), this.opened, {
      goodsInfo,
      batchNumber,
      productionDate: this.productionTime,
      expiredTime,
      useUnit,
      useCount,
      useUnitCostPrice: this.costPrice,
      extendData,
    });
  }
}

type PurchaseFields = Pick<InventoryExtendDataItem, "erpGoodsId" | "erpOrderItemId" | "emergencyFlag">;

class _EventUpdateFromInventoryMedicineItem extends BlocEvent {
  constructor(readonly item: InventoryMedicineItem) {
    super();
  }
}
class _EventUpdateDelivery extends BlocEvent {
  constructor(readonly changes: Delivery) {
    super();
  }
}
class _EventModifyPurchase extends BlocEvent {
  constructor(readonly changes: PurchaseFields) {
    super();
  }
}

/** Edits a line of a stock-in order. The original line isn't changed. */
export class InventoryInMedicineAddEditViewBloc extends StockInBloc<State> implements DeliveryEditor {
  protected readonly innerState = new State();

  constructor(readonly options: LineEditorOptions = {}) {
    super();
    this.innerState.isEdit = !options.isEditOnline;
  }

  requestUpdateFromItem(item: InventoryMedicineItem): Promise<void> {
    return this.dispatch(new _EventUpdateFromInventoryMedicineItem(item));
  }
  requestUpdateUseNum(useCount: number | undefined): Promise<void> {
    return this.requestUpdateDelivery({ useCount });
  }
  /** Changes the unit. The numbers of quantity and price stay the same. */
  requestUpdateUseUnit(useUnit: string): Promise<void> {
    return this.requestUpdateDelivery({ useUnit });
  }
  requestUpdateDelivery(changes: Delivery): Promise<void> {
    return this.dispatch(new _EventUpdateDelivery(changes));
  }
  requestModifyPurchase(changes: PurchaseFields): Promise<void> {
    return this.dispatch(new _EventModifyPurchase(changes));
  }

  /** Checks the line. If something is wrong, shows the reason and marks the rows. */
  validateForm(): boolean {
    this.innerState.showErrorHint = !validateDelivery(this.innerState);
    this.update();
    return !this.innerState.showErrorHint;
  }

  @actionEvent(_EventUpdateFromInventoryMedicineItem)
  protected _mapEventUpdateFromInventoryMedicineItem({ item }: _EventUpdateFromInventoryMedicineItem): void {
    const { isEdit } = this.innerState;
    Object.assign(this.innerState, State.fromInventoryMedicineItem(item), { isEdit });
    this.update();
  }

  @actionEvent(_EventUpdateDelivery)
  protected _mapEventUpdateDelivery({ changes }: _EventUpdateDelivery): void {
    const state = Object.assign(this.innerState, changes);
    if (isCountedWhole(state.goodsInfo, changes.useUnit)) state.useCount = Math.trunc(state.useCount ?? 0);
    this.update();
  }

  @actionEvent(_EventModifyPurchase)
  protected _mapEventModifyPurchase({ changes }: _EventModifyPurchase): void {
    const state = this.innerState;
    state.extendData = Object.assign(new InventoryExtendDataItem(), state.extendData, changes);
    this.update();
  }
}
