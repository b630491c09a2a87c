// Codes that client and service share. The service imports this file too, so it must not import anything.

/** The status filter of the nurses' list. */
export enum PatientOrderExecuteStatusType {
  EExecuted = 0,
  EUnExecuted = 1,
  EAll = 2,
}

/** How much of a sheet has been executed; absent if it has nothing to execute. */
export enum ChargeExecuteStatus {
  EXECUTION_ORDER_STATUS_UNEXECUTED = 1,
  /** everything */
  EXECUTION_ORDER_STATUS_EXECUTED = 2,
}

/** The tabs of the nurse station. */
export enum ExecuteTabType {
  allBill = 0,
  /** sheets that the employee has created */
  myBill = 1,
  /** what the employee has executed */
  myExecute = 2,
}

/** Where to search for sheets. */
export enum ExecuteSourceType {
  clinic = 0,
  chain = 1,
}

/** Where a group of effects comes from. */
export enum ExecuteEffectGroupAddType {
  /** added on this device */
  fromLocal = "fromLocal",
}

export enum NeedHomeCareStatus {
  /** no home care: the patient comes to the clinic */
  none = 0,
  homeCare = 1,
}

export enum ExecuteRecordItemStatus {
  executed = 0,
  /** undone */
  canceled = 1,
}

export enum TherapyRegistrationStatus {
  registered = 0,
  waitSign = 10,
  signed = 20,
  canceled = 91,
}

export enum TherapyRegistrationSignStatus {
  notNeed = 0,
  waitSign = 1,
  signed = 2,
}
