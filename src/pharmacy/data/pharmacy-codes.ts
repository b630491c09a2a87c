// The service imports this file too, so it must not import anything.

/** `status` of a dispensing sheet, a form or a line. */
export enum DispensingStatus {
  waiting = 0,
  dispensed = 1,
  /** returned by the patient */
  unDispensed = 2,
  /** only for lines: partly dispensed */
  sectional = 3,
  /** refunded before it was dispensed */
  canceled = 4,
}

/** The state of a whole sheet, in more detail than its `status`. */
export enum DispensedCondition {
  DISPENSED = 0,
  PART_DISPENSED = 1,
  /** Everything was returned. */
  UN_DISPENSED = 2,
  PART_UN_DISPENSED = 3,
  NOT_DISPENSED = 4,
  CANCELED = 5,
}

/** Whether a pharmacist has checked that the prescription suits the patient. */
export enum AuditedStatus {
  none = 0,
  wait = 1,
  finish = 2,
}

/** Whether a second person has checked the compounded medicines. */
export enum CompoundedStatus {
  none = 0,
  wait = 1,
  finish = 2,
}

/** Whether the herbs have been processed, such as decocted or ground. */
export enum ProcessedStatus {
  none = 0,
  wait = 1,
  finish = 2,
}

/** Whether the medicines have been sent. */
export enum DeliveredStatus {
  none = 0,
  wait = 1,
  finish = 2,
}

/** Who dispenses a sheet. */
export enum DrugDispensingDisabledStatus {
  DISPENSE_BY_USER = 0,
  DISPENSE_BY_AUTO = 1,
  /** another system dispenses it and notifies the service */
  DISPENSE_BY_OPENAPI = 10,
}

/** The types of steps in a sheet's history. */
export enum operationTypeEnum {
  process = 0,
  return = 1,
  dispensing = 2,
  /** the prescription was checked */
  review = 3,
  /** sent by courier */
  parcel = 4,
  /** the address or courier was changed */
  modifyInfo = 5,
  charge = 6,
  /** the medicines were compounded */
  allocate = 9,
  reDispense = 11,
  cancelAudit = 12,
  cancelCompound = 13,
  close = 15,
  reopen = 16,
  /** refunded by the cashier */
  closeCharge = 17,
}

/** The tabs of the pharmacy, sent as `tab`. */
export enum PharmacyTabType {
  tabNormal = 0,
  /** herbs still to be processed */
  tabOnline = 1,
  /** parcels still to be sent */
  tabExpress = 2,
}
