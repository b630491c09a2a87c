// Codes that client and service share. This file imports nothing, so that the service can read it too.

/** How the page that makes an order is opened. */
export enum InventoryInType {
  scan = 1,
  manual = 2,
  onlineDraft = 3,
}

/** All below `waitAgree` are drafts. */
export enum InventoryInDetailStatus {
  /** kept by the service */
  onlineDraft = -30,
  /** kept on this device */
  draft = -20,
  /** the head office has to review it */
  waitAgree = 0,
  /** the clinic has to confirm what the head office ordered for it */
  waitConfirm = 1,
  /** booked */
  pass = 2,
  refused = 9,
  revoke = 31,
}

export enum InventoryInAndOutType {
  purchaseWarehousing = 0,
  MALL_IN = 1,
  GOODS_IN_SHIP = 2,
  JENKINS = 3,
  ONE_KEY_TAKE_IN_ORDER = 4,
  ONE_KEY_RECEIVE_IN_ORDER = 5,
  CORRECT_IN_ORDER_ADD_MORE = 7,
  /** goods go back to the supplier */
  returnGoodsForDelivery = 10,
  RETURN_OUT = returnGoodsForDelivery,
  CORRECT_RETURN_OUT = 11,
  RETURN_APPLICATION_OUT = 18,
}
