// The service imports this file too, so it must not import anything.

/** The reason for a follow-up. */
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

/** States to which a follow-up can be changed, besides being finished. */
export enum ModifyRevisitStatus {
  cancel = 2,
}

/** Why a follow-up was stopped: an index into `stopReasonOptions`. */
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

/** How the patient was contacted. */
export const methodOptions = [
  { value: 1, label: "电话随访" },
  { value: 2, label: "微信随访" },
  { value: 3, label: "门诊随访" },
  { value: 4, label: "上门随访" },
];

/** The tabs with follow-ups. */
export enum RevisitTab {
  waiting = 0,
  done = 1,
  notifiedToMe = 2,
}

/** Sections of the first two tabs, by date. */
export enum RevisitType {
  /** today */
  wait = 1,
  overdue = 2,
  /** all others */
  leave = 3,
}

export enum RevisitTemplateType {
  result = 1,
}
