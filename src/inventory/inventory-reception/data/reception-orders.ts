import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import { PharmacyListItem } from "@/data/goods/pharmacy";
import type { Organ } from "@/inventory/orders/data/organ-name";
import {
  InventoryOutBatch,
  InventoryOutSheetList,
  type Named,
  TakeOutOrder,
} from "@/inventory/orders/data/take-out-order";
import {
  type InventoryReceptionOrderStatus,
  type InventoryReceptionOrderType,
  isWrittenByGiver,
  returnTypes,
} from "./reception-codes";

/** What a line takes from one batch; without `batchId` from whatever expires first. */
export class InventoryReceptionOrderDetailBatch extends InventoryOutBatch {
  /** by which a return names it; the choice of no batch has its line's */
  id?: string;
  /** of a batch that the issuing side has chosen: its line */
  parentId?: string;
  /** what its line asked for */
  applicationPackageCount?: number;
  applicationPieceCount?: number;
  /** what the issuing side had of it when it was chosen */
  stockPackageCount?: number;
  stockPieceCount?: number;
  returnLeftPackageCount?: number;
  returnLeftPieceCount?: number;
}

/** What has moved of one batch, and how much of that can still go back. */
export type StockIoBatchDetailList = Pick<
  InventoryReceptionOrderDetailBatch,
  "batchId" | "returnLeftPackageCount" | "returnLeftPieceCount"
>;

/** One goods of an order. While the order is written, each batch of a goods has a line of its own. */
export class InventoryReceptionOrderLine extends InventoryOutSheetList {
  /** what was asked for; less may be handed out */
  applicationPackageCount?: number;
  applicationPieceCount?: number;
  @JsonProperty({ type: Array, clazz: InventoryReceptionOrderDetailBatch })
  declare batchs?: InventoryReceptionOrderDetailBatch[];
  stockIoBatchDetailList?: StockIoBatchDetailList[];
}

/** A requisition, its return, or a draft. */
export class InventoryReceptionOrderDetail extends TakeOutOrder {
  type?: InventoryReceptionOrderType;
  declare status?: InventoryReceptionOrderStatus;
  @JsonProperty({ type: Array, clazz: InventoryReceptionOrderLine })
  declare list?: InventoryReceptionOrderLine[];
  organ?: Organ;
  /** absent: a department gives the goods back */
  @JsonProperty({ type: PharmacyListItem })
  outPharmacy?: PharmacyListItem;
  /** absent: a department takes the goods */
  @JsonProperty({ type: PharmacyListItem })
  inPharmacy?: PharmacyListItem;
  toUserId?: string;
  receiveDepartment?: Named;
  receiveDepartmentId?: string;
  /** of a return: the requisition that its goods came with */
  receptSourceOrderNo?: string;
  createdBy?: Named;
  @JsonProperty({ fromJson: fromJsonToDate })
  created?: Date;
  @JsonProperty({ fromJson: fromJsonToDate })
  lastModified?: Date;

  get isReturn(): boolean {
    return returnTypes.includes(this.type!);
  }

  /** The store room that wrote the order. */
  get ownPharmacy(): PharmacyListItem | undefined {
    return isWrittenByGiver(this.type) ? this.outPharmacy : this.inPharmacy;
  }
}

export class GetInventoryReceptionListRsp {
  /** of all pages */
  count?: number;
  @JsonProperty({ type: Array, clazz: InventoryReceptionOrderDetail })
  rows?: InventoryReceptionOrderDetail[];
  stat?: { count?: number; amount?: number };
  inTodoCount?: number;
  outTodoCount?: number;
  reviewTodoCount?: number;
}
