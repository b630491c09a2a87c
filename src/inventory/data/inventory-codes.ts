// Codes that client and service share. This file imports nothing, so that the service can read it too.

/** `code` of a refusal by the stock service. */
export enum InventoryApiErrorCode {
  goodsStockNotEnough = 12010,
  goodsDeleted = 12015,
  /** somebody changed the order meanwhile */
  alreadyUpdate = 962,
  goodsStockRevertNotEnough = 12031,
  goodsStockRevertNotEnoughN = 470,
  /** `detail` of the error lists what is wrong, goods by goods */
  goodsStockSummaryErrorCode = 12100,
  goodsStockChecking = 12162,
  unKnow = 471,
  goodsDisabled = 12808,
  /** a warning: the request may be sent again with `forceSubmit` 1 */
  saved = 12812,
  deleted = 12813,
  submitted = 12814,
  /** the pieces or units of a goods in stock would change; `detail` of the error tells from what to what */
  goodsSpecChanged = 12820,
}

/** Where a goods record is made. 100 to 102 come with the hits of the goods library. */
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

/** While a price adjustment is in one of the first three states, the goods' price can't be changed otherwise. */
export enum PriceAdjustmentItemStatus {
  DRAFT = 0,
  REVIEW = 10,
  /** takes effect with the next delivery */
  GOODS_IN = 20,
  FINISHED = 30,
  REFUSED = 40,
}

/** How far an employee has come with the own part of a shared stock check. */
export enum ExecuteCountInventoryItemStatus {
  notStarted = 0,
  pendingSales = 1,
  taskCompleted = 10,
  submitted = 20,
  deleted = 30,
}

/** State of a stock check's sheet. */
export enum InventoryCheckDetailStatus {
  create = 0,
  waitVerify = 10,
  refused = 20,
  /** booked */
  finish = 30,
  revoke = 40,
  /** kept by the service */
  onlineDraft = -30,
  /** kept on this device */
  draft = -20,
}

/** `status` of a step of an approval. */
export enum ApprovalTaskStatus {
  notStarted = 0,
  underReview = 10,
  rejected = 20,
  approved = 30,
}

/** Orders that correct an earlier one. */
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

/** By what the list of goods in stock is sorted. */
export enum OrderByType {
  name = "displayName",
  stock = "dispGoodsCount",
  profitRat = "profitRat",
  expired = "minExpiryDate",
  turnoverDays = "turnoverDays",
  shortageWarnFirst = "shortageWarnFirst",
  availableStock = "dispStockGoodsCount",
  turnoverDaysWarnFirst = "turnoverDaysWarnFirst",
  /** those that hardly sell */
  unmarketableGoods = "avgSell",
  purchasePriceChange = "lastPackageCostPrice",
}

/** What a goods in stock is warned of. */
export enum WarnType {
  notType = 0,
  stock = 1,
  expired = 2,
  profitRat = 3,
  unmarketableGoods = 4,
  purchasePriceChange = 5,
}

export const InventoryConst = {
  /** the most that one line of a stock-in order takes */
  maxStockItemNum: 9_999_999,
};

/** As a `pharmacyNo`: all store rooms of a clinic together. */
export const allPharmacies = -1;
