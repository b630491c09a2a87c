import { InventoryMedicineItem } from "@/inventory/inventory-in/data/stock-in-drafts";
import type { GoodsSecondaryClassificationCustomTypesItem } from "../data/archive-records";
import { ArchiveState } from "../form/archive-state";

/**
 * The quantity and price of a goods that is created while it is received. They become the first line of its delivery.
 */
export interface FirstDelivery {
  useUnit?: string | undefined;
  /** the quantity in `useUnit`, to which the price also refers */
  useCount?: number | undefined;
  costPrice?: number | undefined;
  batchNumber?: string | undefined;
  productionTime?: Date | undefined;
  expiredTime?: Date | undefined;
}

export class State extends ArchiveState implements FirstDelivery {
  customTypesList: GoodsSecondaryClassificationCustomTypesItem[] = [];

  useUnit: string | undefined;
  useCount: number | undefined;
  costPrice: number | undefined;
  batchNumber: string | undefined;
  productionTime: Date | undefined;
  expiredTime: Date | undefined;

  get isNew(): boolean {
    return true;
  }

  /**
   * The custom types of the chosen type. The list may still contain those of an earlier type, if loading has failed.
   */
  get secondaryClassification(): GoodsSecondaryClassificationCustomTypesItem[] {
    return this.customTypesList.filter(({ typeId }) => Number(typeId) === this.goodsInfo.typeId);
  }

  clone(): State {
    return Object.assign(new State(), this);
  }

  toInventoryMedicineItem(): InventoryMedicineItem {
    const { goodsInfo, useUnit, useCount, expiredTime, batchNumber } = this;
    return Object.assign(new InventoryMedicineItem(), {
      goodsInfo,
      qrcode: goodsInfo.barCode,
      useUnit,
      useCount,
      addInventory: useCount,
      useUnitCostPrice: this.costPrice,
      expiredTime,
      batchNumber,
      productionDate: this.productionTime,
    });
  }
}
