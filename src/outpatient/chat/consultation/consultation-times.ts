import type { OutpatientInvoiceDetail } from "@/outpatient/data/consultation-sheet";
import { minuteMs } from "../data/duration-text";

/** When one of the sheet's conversations began. */
export function conversationStartTime(
  { created, consultationSheet }: OutpatientInvoiceDetail,
  conversationId: string | undefined,
): Date | undefined {
  if (conversationId === consultationSheet?.conversationId) return created;
  return consultationSheet?.historyConsultationSheets?.find((one) => one.conversationId === conversationId)?.startTime;
}

/** How many milliseconds of the consultation remain, free extra time included; undefined if it has no limit. */
export function serviceTimeLeft(
  { created, consultationSheet }: OutpatientInvoiceDetail,
  now: number,
): number | undefined {
  const { serviceTime, promotionServiceTime = 0 } = consultationSheet ?? {};
  if (!serviceTime || !created) return undefined;
  return Math.max(created.getTime() + (serviceTime + promotionServiceTime) * minuteMs - now, 0);
}
