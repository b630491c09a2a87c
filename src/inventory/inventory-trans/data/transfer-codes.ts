// Codes that client and service share. This file imports nothing, so that the service can read it too.

export enum InventoryTransStatusType {
  /** kept by the service */
  onlineDraft = -30,
  /** kept on this device */
  draft = -20,
  /** the issuing side has to confirm, which locks its stock; it may still change the lines */
  waitConfirm = 0,
  /** the same for what the head office asks for: the lines stay as they are */
  waitConfirmI = 1,
  /** the head office has to review it */
  waitVerify = 5,
  refuse = 9,
  /** the receiving side has to confirm, which moves the stock */
  waitInStock = 10,
  complete = 20,
  withDraw = 31,
}

export enum InventoryTransMode {
  /** between two clinics of a chain */
  interStoreTransfer = 0,
  /** between two store rooms of a clinic */
  inStoreTransfer = 1,
}

/** Which side has written the order. */
export enum InventoryTransType {
  /** the receiving side asks for goods */
  transIn = 0,
  /** the issuing side sends them */
  transOut = 1,
  /** puts an earlier order right; made and read elsewhere */
  correction = 2,
}

export const awaitsIssuer = (status: InventoryTransStatusType | undefined): boolean =>
  status === InventoryTransStatusType.waitConfirm || status === InventoryTransStatusType.waitConfirmI;

/** The issuing side has agreed, and the goods have yet to arrive. */
export const locksStock = (status: InventoryTransStatusType | undefined): boolean =>
  status === InventoryTransStatusType.waitVerify || status === InventoryTransStatusType.waitInStock;
