// Codes that client and service share. This file imports nothing, so that the service can read it too.

/** A requisition or its return, as the side that wrote it sees it. */
export enum InventoryReceptionOrderType {
  /** The receiving store room asks for goods. */
  receiveIn = 20,
  /** The issuing store room hands them out. */
  receiveOut = 1,
  /** Who had received goods sends them back. */
  receiveReIn = 10,
  /** Who had issued goods takes them back. */
  receiveReOut = 30,
  FIX_RECEPTION_OUT_ORDER = 60,
  FIX_RECEPTION_BACK_OUT_ORDER = 61,
  FIX_RECEPTION_IN_ORDER = 62,
  FIX_RECEPTION_BACK_IN_ORDER = 63,
}

/** All below `waitOutConfirm` are drafts. */
export enum InventoryReceptionOrderStatus {
  /** kept by the service */
  onlineDraft = -30,
  /** kept on this device */
  draft = -10,
  waitOutConfirm = 0,
  /** The goods are locked in the store room that they leave. */
  waitInConfirmed = 1,
  completed = 2,
  /** The head office has to review it. */
  waitAudit = 5,
  refused = 9,
  revoke = 31,
  /** All of it has gone back. */
  refund = 40,
}

const Type = InventoryReceptionOrderType;

export const requisitionTypes = [
  Type.receiveIn,
  Type.receiveOut,
  Type.FIX_RECEPTION_OUT_ORDER,
  Type.FIX_RECEPTION_IN_ORDER,
];

export const returnTypes = [
  Type.receiveReIn,
  Type.receiveReOut,
  Type.FIX_RECEPTION_BACK_OUT_ORDER,
  Type.FIX_RECEPTION_BACK_IN_ORDER,
];

export const isCorrectionType = (type: number | undefined): boolean => (type ?? 0) >= Type.FIX_RECEPTION_OUT_ORDER;

/** The store room that the goods leave has written the order, and so agreed to it. */
export const isWrittenByGiver = (type: number | undefined): boolean =>
  type === Type.receiveOut || type === Type.receiveReIn;
