// Codes that client and service share. The service imports this file too, so it must not import anything.

/** The error codes of the stock service. */
export enum InventoryApiErrorCode {
  goodsStockNotEnough = 12010,
  goodsDeleted = 12015,
  /** somebody else has changed the order in the meantime */
  alreadyUpdate = 962,
  goodsStockRevertNotEnough = 12031,
  goodsStockRevertNotEnoughN = 470,
  /** the error's `detail` lists the problems for each goods */
  goodsStockSummaryErrorCode = 12100,
  goodsStockChecking = 12162,
  unKnow = 471,
  goodsDisabled = 12808,
  /** only a warning: the request can be sent again with `forceSubmit` 1 */
  saved = 12812,
  deleted = 12813,
  submitted = 12814,
  /**
   * the number of pieces or the units of a goods in stock would change; the error's `detail` has the old and new values
   */
  goodsSpecChanged = 12820,
}

/** The progress of an employee's part of a shared stock check. */
export enum ExecuteCountInventoryItemStatus {
  notStarted = 0,
  pendingSales = 1,
  taskCompleted = 10,
  submitted = 20,
  deleted = 30,
}

/** The state of a stock check. */
export enum InventoryCheckDetailStatus {
  create = 0,
  waitVerify = 10,
  refused = 20,
  /** the stock has been corrected */
  finish = 30,
  revoke = 40,
  /** saved by the service */
  onlineDraft = -30,
  /** saved on this device */
  draft = -20,
}

/** Types of orders that correct an earlier one. */
export enum GOODS_OTHER_ORDER_TYPE {
  GOODS_CHECK = 7,
  FIX_LOSS_OUT_ORDER = 41,
  FIX_DEPART_CONSUME_ORDER = 42,
  FIX_OTHER_OUT_ORDER = 43,
  FIX_PRODUCTION_OUT_ORDER = 44,
  FIX_RECEPTION_OUT_ORDER = 60,
  FIX_RECEPTION_BACK_OUT_ORDER = 61,
  FIX_RECEPTION_IN_ORDER = 62,
  FIX_RECEPTION_BACK_IN_ORDER = 63,
}

export const InventoryConst = {
  /** the largest quantity in a line of a stock-in order */
  maxStockItemNum: 9_999_999,
};

/** As a `pharmacyNo`, means all store rooms of a clinic. */
export const allPharmacies = -1;
