import { InventoryMedicineItem } from "@/inventory/inventory-in/data/stock-in-drafts";
import type { GoodsSecondaryClassificationCustomTypesItem } from "../data/archive-records";
import { ArchiveState } from "../form/archive-state";

/** A goods that is made while it is received brings the first line of its delivery. */
export interface FirstDelivery {
  useUnit?: string | undefined;
  /** in `useUnit`, as the price */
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

  /** A list that couldn't be loaded anew is still that of the type before. */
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
