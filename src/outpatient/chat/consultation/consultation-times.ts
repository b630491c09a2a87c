import type { OutpatientInvoiceDetail } from "@/outpatient/data/consultation-sheet";
import { hourMs, minuteMs } from "../data/duration-text";

/** When one of the sheet's conversations began. */
export function conversationStartTime(
  { created, consultationSheet }: OutpatientInvoiceDetail,
  conversationId: string | undefined,
): Date | undefined {
  if (conversationId === consultationSheet?.conversationId) return created;
  return consultationSheet?.historyConsultationSheets?.find((one) => one.conversationId === conversationId)?.startTime;
}

/**
 * How many milliseconds of the consultation remain, free extra time included; undefined if it has no limit. `hours`: how
 * long the clinic's consultations last.
 */
export function serviceTimeLeft(
  { created, consultationSheet }: OutpatientInvoiceDetail,
  hours: number | undefined,
  now: number,
): number | undefined {
  if (!hours || !created) return undefined;
  const { promotionServiceTime = 0 } = consultationSheet ?? {};
  return Math.max(created.getTime() + hours * hourMs + promotionServiceTime * minuteMs - now, 0);
}
