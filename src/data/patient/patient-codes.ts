// Codes that client and service share. The service imports this file too, so it must not import anything.

/** Whether a patient follows the clinic's WeChat account, and whether that account is linked to him. */
export enum WxBindStatus {
  NO_SUBSCRIBE = 0,
  SUBSCRIBE_AND_NO_BIND = 1,
  BIND_AND_NO_SUBSCRIBE = 2,
  SUBSCRIBE_AND_BIND = 3,
}

export enum FamilyRoleEnum {
  SINGLE_FAMILY = 0,
  FAMILY_MAIN_CARD_MEMBER = 1,
  FAMILY_MEMBER = 2,
}

/** Who pays for a delivery. Compare it explicitly, since `freightCollect` is 0. */
export enum DeliveryPayType {
  /** the recipient, on delivery */
  freightCollect = 0,
  /** paid in advance, with the bill */
  cashNow = 1,
}
