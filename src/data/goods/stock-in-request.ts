import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import { GoodsInfo } from "./goods-info";
import type { TraceableCodeList } from "./trace-codes";

/** One line of a stock-in request. */
export class InventoryInItem {
  goodsId?: string;
  useUnit?: string;
  /** quantity in `useUnit`; the price is for one `useUnit` too */
  useCount?: number;
  useUnitCostPrice?: number;
  useTotalCostPrice?: number;
  /** the batch number printed on the goods */
  batchNo?: string;
  expiryDate?: Date;
  productionDate?: Date;
  traceableCodeList?: TraceableCodeList[];
  extendData?: object;

  // for goods returned to the supplier; the quantity is positive
  batchId?: string;
  stockInId?: string;
  packageCount?: number;
  pieceCount?: number;
}

export class InventoryInReq {
  clinicId?: string;
  supplierId?: string;
  comment?: string;
  /** the supplier's order number */
  outOrderNo?: string;
  list?: InventoryInItem[];
  /** the employee who checked the goods */
  inspectBy?: string;
  pharmacyNo?: number;
  /** the draft on the service that this request completes */
  inOrderDraftId?: string;
  extendData?: object;
}

/** A line as the service has recorded it. */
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
  /** what has been returned to the supplier since */
  returnPackageCount?: number;
  returnPieceCount?: number;
  createdUserId?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  createdDate?: Date;
  lastModifiedUserId?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  lastModifiedDate?: Date;
}

/** The price of a goods in one delivery. */
export class GoodsStocksCostrang {
  inId?: string;
  packageCostPrice?: number;
  supplier?: string;
  supplierId?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  day?: Date;
}
