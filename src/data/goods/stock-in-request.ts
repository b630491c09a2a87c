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
