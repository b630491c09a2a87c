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

/** Where a goods record is created. 100 to 102 are sent for results of the goods library. */
export enum CreateGoodsScene {
  MANUAL = 1,
  IN_STORAGE = 2,
  MALL_IN_STORAGE = 3,
  GOODS_LIB_SEARCH = 100,
  GOODS_LIB_BARCODE = 101,
  GOODS_LIB_TRACE = 102,
  JENKINS_IMPORT = 200,
}

export enum SupplierItemStatus {
  disable = 0,
  enable = 1,
}

/** The state of a price change. In the first three states, the goods' price can't be changed in any other way. */
export enum PriceAdjustmentItemStatus {
  DRAFT = 0,
  REVIEW = 10,
  /** becomes valid with the next delivery */
  GOODS_IN = 20,
  FINISHED = 30,
  REFUSED = 40,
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

/** `status` of a step in an approval. */
export enum ApprovalTaskStatus {
  notStarted = 0,
  underReview = 10,
  rejected = 20,
  approved = 30,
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

/** How the list of goods in stock is sorted. */
export enum OrderByType {
  name = "displayName",
  stock = "dispGoodsCount",
  profitRat = "profitRat",
  expired = "minExpiryDate",
  turnoverDays = "turnoverDays",
  shortageWarnFirst = "shortageWarnFirst",
  availableStock = "dispStockGoodsCount",
  turnoverDaysWarnFirst = "turnoverDaysWarnFirst",
  /** goods with the lowest sales first */
  unmarketableGoods = "avgSell",
  purchasePriceChange = "lastPackageCostPrice",
}

/** The warnings for goods in stock. */
export enum WarnType {
  notType = 0,
  stock = 1,
  expired = 2,
  profitRat = 3,
  unmarketableGoods = 4,
  purchasePriceChange = 5,
}

export const InventoryConst = {
  /** the largest quantity in a line of a stock-in order */
  maxStockItemNum: 9_999_999,
};

/** As a `pharmacyNo`, means all store rooms of a clinic. */
export const allPharmacies = -1;
