import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import { PharmacyListItem } from "@/data/goods/pharmacy";
import { add, multiply } from "@/data/goods/quantities";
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
  totalCostPrice?: number;
  /** of a batch that the issuing side has chosen: its line */
  parentId?: string;
  /** what its line asked for */
  applicationPackageCount?: number;
  applicationPieceCount?: number;
  /** what the issuing side had of it when it was chosen */
  stockPackageCount?: number;
  stockPieceCount?: number;
  /** can still go back; of a batch that is being chosen, what there is of it */
  returnLeftPackageCount?: number;
  returnLeftPieceCount?: number;
  pieceNum?: number;
  inDate?: Date;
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

  override get cost(): number {
    const costs = (this.batchs ?? []).map(({ totalCostPrice }) => totalCostPrice).filter((cost) => cost !== undefined);
    return costs.length > 0 ? add(...costs) : multiply(this.outCountWithPackage, this.packageCostPrice);
  }
}

/** The service has one line for each goods; while an order is written, each batch has a line of its own. */
export const linesPerBatch = (list: readonly InventoryReceptionOrderLine[] = []): InventoryReceptionOrderLine[] =>
  list.flatMap(({ batchs = [], ...line }) => {
    if (batchs.length === 0) return Object.assign(new InventoryReceptionOrderLine(), line);
    return batchs.map(({ batchId, batchNo, expiryDate, packageCount, pieceCount, packageCostPrice }) =>
      Object.assign(new InventoryReceptionOrderLine(), line, {
        batchId,
        batchNo,
        packageCount,
        pieceCount,
        packageCostPrice: packageCostPrice ?? line.packageCostPrice,
        stock: batchId ? Object.assign(new InventoryOutBatch(), { batchId, batchNo, expiryDate }) : undefined,
      }),
    );
  });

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

  override touch(): void {
    this.lastModified = new Date();
  }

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
