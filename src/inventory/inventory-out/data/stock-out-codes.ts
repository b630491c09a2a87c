// Codes that client and service share. This file imports nothing, so that the service can read it too.

/** Why goods leave the stock. */
export enum InventoryOutType {
  /** no particular type; the service never hears of it */
  all = 0,
  /** handed to an employee of a department */
  picking = 1,
  /** written off */
  frmLoss = 2,
  /** sent back to the supplier */
  revert = 3,
  produce = 8,
  fixLossOutOrder = 41,
  FIX_PRODUCTION_OUT_ORDER = 44,
}

/** All below `waitConfirm` are drafts. */
export enum InventoryOutStatus {
  /** kept by the service */
  onlineDraft = -30,
  /** kept on this device */
  draft = -10,
  /** the clinic has to confirm what the head office wrote off for it */
  waitConfirm = 0,
  /** the head office has to review it */
  waitAgree = 1,
  /** booked */
  pass = 2,
  refused = 9,
  revoke = 31,
}

/** Which way the goods of an order go. */
export enum InventoryPharmacyTranModeType {
  inStoreTransfer = 0,
  outStoreTransfer = 1,
}

/** What is picked or used up serves the clinic itself, all else is lost to it. */
export const transferModeOf = (type: InventoryOutType | undefined): InventoryPharmacyTranModeType =>
  type === InventoryOutType.picking ||
  type === InventoryOutType.produce ||
  type === InventoryOutType.FIX_PRODUCTION_OUT_ORDER
    ? InventoryPharmacyTranModeType.inStoreTransfer
    : InventoryPharmacyTranModeType.outStoreTransfer;
