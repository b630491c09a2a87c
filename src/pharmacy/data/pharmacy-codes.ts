// Shared with the service, so this file imports nothing.

/** `status` of a dispensing sheet, a form or a line. */
export enum DispensingStatus {
  waiting = 0,
  dispensed = 1,
  /** The patient has brought it back. */
  unDispensed = 2,
  /** of lines only: a part of it was handed over, the rest waits */
  sectional = 3,
  /** refunded before it was handed over */
  canceled = 4,
}

/** How far a sheet is as a whole, more exactly than its status says. */
export enum DispensedCondition {
  DISPENSED = 0,
  PART_DISPENSED = 1,
  /** All has come back. */
  UN_DISPENSED = 2,
  PART_UN_DISPENSED = 3,
  NOT_DISPENSED = 4,
  CANCELED = 5,
}

/** Whether somebody has checked a prescription against the patient and his illness. */
export enum AuditedStatus {
  none = 0,
  wait = 1,
  finish = 2,
}

/** Whether a second person has checked the medicines that were put together. */
export enum CompoundedStatus {
  none = 0,
  wait = 1,
  finish = 2,
}

/** Whether herbs were decocted, ground or made into pills. */
export enum ProcessedStatus {
  none = 0,
  wait = 1,
  finish = 2,
}

/** Whether the medicines were sent off. */
export enum DeliveredStatus {
  none = 0,
  wait = 1,
  finish = 2,
}

/** Who dispenses a sheet. */
export enum DrugDispensingDisabledStatus {
  DISPENSE_BY_USER = 0,
  DISPENSE_BY_AUTO = 1,
  /** another system, which tells the service */
  DISPENSE_BY_OPENAPI = 10,
}

/** What was done to a sheet. */
export enum operationTypeEnum {
  process = 0,
  return = 1,
  dispensing = 2,
  /** the prescription was audited */
  review = 3,
  /** sent by express */
  parcel = 4,
  /** the delivery's address or courier was changed */
  modifyInfo = 5,
  charge = 6,
  /** compounded */
  allocate = 9,
  reDispense = 11,
  cancelAudit = 12,
  cancelCompound = 13,
  close = 15,
  reopen = 16,
  /** refunded at the cashier desk */
  closeCharge = 17,
}

/** The lists of the pharmacy tab: `tab` of their query. */
export enum PharmacyTabType {
  tabNormal = 0,
  /** herbs that are still to be processed */
  tabOnline = 1,
  /** parcels that are still to be sent */
  tabExpress = 2,
}
