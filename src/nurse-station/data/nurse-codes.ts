// Codes that client and service share. This file imports nothing, so that the service can read it too.

/** The status filter of the nurses' list. */
export enum PatientOrderExecuteStatusType {
  EExecuted = 0,
  EUnExecuted = 1,
  EAll = 2,
}

/** How far a sheet is executed; nothing when there is nothing to execute on it. */
export enum ChargeExecuteStatus {
  EXECUTION_ORDER_STATUS_UNEXECUTED = 1,
  /** all of it */
  EXECUTION_ORDER_STATUS_EXECUTED = 2,
}

/** The nurses' lists. */
export enum ExecuteTabType {
  allBill = 0,
  /** the sheets that the employee has opened */
  myBill = 1,
  /** what the employee has executed */
  myExecute = 2,
}

/** Where sheets are looked for. */
export enum ExecuteSourceType {
  clinic = 0,
  chain = 1,
}

/** Where an effect group came from. */
export enum ExecuteEffectGroupAddType {
  /** added on this device */
  fromLocal = "fromLocal",
}

export enum NeedHomeCareStatus {
  /** in the clinic */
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
