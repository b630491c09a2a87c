import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import { PharmacyListItem } from "@/data/goods/pharmacy";
import type { Organ } from "@/inventory/orders/data/organ-name";
import { type Named, TakeOutOrder } from "@/inventory/orders/data/take-out-order";
import { type InventoryOutStatus, InventoryOutType } from "./stock-out-codes";

/** An order or a draft. */
export class InventoryOutSheetDetails extends TakeOutOrder {
  type?: InventoryOutType;
  declare status?: InventoryOutStatus;
  /** whose stock the goods leave */
  fromOrgan?: Organ;
  /** absent: any store room of the clinic */
  @JsonProperty({ type: PharmacyListItem })
  pharmacy?: PharmacyListItem;
  /** the department that goods are picked for */
  toOrgan?: Named;
  /** of a return */
  supplier?: string;
  /** of a return: the order with which the goods were delivered */
  inOrderId?: string;
  createdUser?: Named;
  @JsonProperty({ fromJson: fromJsonToDate })
  createdDate?: Date;

  /** Corrections are made and read elsewhere. */
  get isCorrection(): boolean {
    return this.type === InventoryOutType.fixLossOutOrder || this.type === InventoryOutType.FIX_PRODUCTION_OUT_ORDER;
  }
}

export class GetInventoryOutRsp {
  /** of all pages */
  count?: number;
  @JsonProperty({ type: Array, clazz: InventoryOutSheetDetails })
  rows?: InventoryOutSheetDetails[];
  stat?: { count?: number; amount?: number };
  todoCount?: number;
}
