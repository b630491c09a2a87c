// Codes that client and service share. This file imports nothing, so that the service can read it too.

/** Whether a patient follows the clinic's WeChat account, and whether that account knows who the patient is. */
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

/** Who pays the freight of a delivery. Never test it for truth: `freightCollect` is 0. */
export enum DeliveryPayType {
  /** the receiver, on delivery */
  freightCollect = 0,
  /** the sender, with the charge */
  cashNow = 1,
}
