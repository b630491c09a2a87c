// Shared with the service, so this file imports nothing.

/** What a follow-up follows. */
export enum RevisitEnum {
  AFTER_OUTPATIENT = 0,
  CHRONIC_RECOVERY = 1,
  HOSPITAL_DISCHARGE = 2,
}

/** State of a follow-up. */
export enum RevisitStatus {
  waitVisit = 0,
  visited = 1,
  stop = 2,
}

/** What a follow-up's state can be changed to, beside finishing it. */
export enum ModifyRevisitStatus {
  cancel = 2,
}

/** Why a follow-up is stopped: the place in `stopReasonOptions`. */
export enum ModifyRevisitCancelType {
  other = 0,
  notContact = 1,
  cancelTask = 2,
  delayTask = 3,
}

export const stopReasonOptions = [
  { value: ModifyRevisitCancelType.other, label: "其他原因" },
  { value: ModifyRevisitCancelType.notContact, label: "联系不上患者" },
  { value: ModifyRevisitCancelType.cancelTask, label: "任务取消" },
  { value: ModifyRevisitCancelType.delayTask, label: "任务延期" },
];

/** How the patient was reached. */
export const methodOptions = [
  { value: 1, label: "电话随访" },
  { value: 2, label: "微信随访" },
  { value: 3, label: "门诊随访" },
  { value: 4, label: "上门随访" },
];

/** The lists of follow-ups. */
export enum RevisitTab {
  waiting = 0,
  done = 1,
  notifiedToMe = 2,
}

/** Parts of the first two lists, by day. */
export enum RevisitType {
  /** today */
  wait = 1,
  overdue = 2,
  /** the remaining ones */
  leave = 3,
}

export enum RevisitTemplateType {
  result = 1,
}
