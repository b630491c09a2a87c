import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import { GoodsInfo } from "./goods-info";
import type { TraceableCodeList } from "./trace-codes";

/** One line of a stock-in request. */
export class InventoryInItem {
  goodsId?: string;
  useUnit?: string;
  /** in `useUnit`, as the price */
  useCount?: number;
  useUnitCostPrice?: number;
  useTotalCostPrice?: number;
  /** as printed on the goods */
  batchNo?: string;
  expiryDate?: Date;
  productionDate?: Date;
  traceableCodeList?: TraceableCodeList[];
  extendData?: object;

  // of goods that go back to the supplier; the quantity is a positive number
  batchId?: string;
  stockInId?: string;
  packageCount?: number;
  pieceCount?: number;
}

export class InventoryInReq {
  clinicId?: string;
  supplierId?: string;
  comment?: string;
  /** the supplier's number of the order */
  outOrderNo?: string;
  list?: InventoryInItem[];
  /** the employee who looked the goods over */
  inspectBy?: string;
  pharmacyNo?: number;
  /** the service's draft that the request completes */
  inOrderDraftId?: string;
  extendData?: object;
}

/** A line as the service has booked it. */
export class SockInRspItem {
  id?: string;
  orderId?: string;
  status?: number;
  goodsId?: string;
  @JsonProperty({ type: GoodsInfo })
  goods?: GoodsInfo;
  useUnit?: string;
  useCount?: number;
  useUnitCostPrice?: number;
  useTotalCostPrice?: number;
  batchNo?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  expiryDate?: Date;
  @JsonProperty({ fromJson: fromJsonToDate })
  productionDate?: Date;
  pieceNum?: number;
  packageCount?: number;
  pieceCount?: number;
  packageCostPrice?: number;
  packagePrice?: number;
  piecePrice?: number;
  /** what has gone back to the supplier since */
  returnPackageCount?: number;
  returnPieceCount?: number;
  createdUserId?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  createdDate?: Date;
  lastModifiedUserId?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  lastModifiedDate?: Date;
}

/** What a goods cost in one delivery. */
export class GoodsStocksCostrang {
  inId?: string;
  packageCostPrice?: number;
  supplier?: string;
  supplierId?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  day?: Date;
}
