/*
 * Derives the label and text style of a follow-up from its status and, while it is open, from its
 * planned time.
 */
import { TimeUtils } from "@/common-base-module/time-utils";
import { RevisitStatus } from "@/data/revisit/revisit-codes";
import type { RevisitRecordDetail } from "@/data/revisit/revisit-records";
import { PatientListItemStatusTextStyle } from "@/views/patient/patient-status";

/** The status of a follow-up, as text and colour. */
export function markOf({ status, scheduleTime }: RevisitRecordDetail): [string, PatientListItemStatusTextStyle] {
  const { Style4, visited, waitVisit } = PatientListItemStatusTextStyle;
  if (status === RevisitStatus.visited) return ["已随访", visited];
  if (status === RevisitStatus.stop) return ["已终止", visited];
  // Reached just by follow-ups that are neither visited nor stopped. One planned for 08:00 today
  // isn't before the start of today and stays "待随访", while 23:59 yesterday gives "已过期". Without a
  // planned time it is never overdue.
  const isOverdue = !!scheduleTime && scheduleTime < TimeUtils.getTodayStart();
  return isOverdue ? ["已过期", Style4] : ["待随访", waitVisit];
}
