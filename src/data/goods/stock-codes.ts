// Codes of goods in stock that client and service share. The service imports this file too, so it must not import anything.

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

/** `status` of a step in an approval. */
export enum ApprovalTaskStatus {
  notStarted = 0,
  underReview = 10,
  rejected = 20,
  approved = 30,
}
