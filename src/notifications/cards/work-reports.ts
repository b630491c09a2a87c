/*
 * Derives display text and target urls from the data of a report message. Two functions turn
 * appointment counts into short lists, and two others map the message type to a page and fill in
 * clinic, chain and date. Missing fields become empty strings or zeros, while a type without a
 * page gives undefined, which the cards take as not tappable.
 */
import { addDays } from "date-fns";
import { TimeUtils } from "@/common-base-module/time-utils";
import { MsgType } from "@/data/notifications/message-codes";
import type { MessageListItem } from "@/data/notifications/messages";
import { StatSummaryCardType } from "@/statistics/data/stat-codes";
import { URLProtocols } from "@/url-dispatcher/url-protocols";

/** The number of appointments on each day of the coming week, without days that have none. */
export function displayWeeksAndDaysCount({ messageBody }: MessageListItem): string {
  const { countStat } = messageBody?.data ?? {};
  // The order of days follows WeeksCountRecordKey. A day missing from countStat counts as 0 and is
  // filtered out, so Monday 3, Tuesday 0 and Sunday 5 give "周一3人，周日5人".
  return TimeUtils.WeeksCountRecordKey.map(({ key, keyStr }) => [keyStr, countStat?.[key] ?? 0] as const)
    .filter(([, count]) => count > 0)
    .map(([day, count]) => `${day}${count}人`)
    .join("，");
}

/** The number of appointments in each part of a day. */
export function displayDayCount({ messageBody }: MessageListItem): string {
  const { morningCount = 0, afternoonCount = 0, nightCount = 0 } = messageBody?.data?.countStat ?? {};
  // Object.entries keeps the order in which these keys are written, so the text runs from morning
  // to night.
  const parts = { 上午: morningCount, 下午: afternoonCount, 晚上: nightCount };
  return Object.entries(parts)
    .filter(([, count]) => count > 0)
    .map(([part, count]) => `${part}${count}人`)
    .join("，");
}

const dailyReports: Partial<Record<MsgType, StatSummaryCardType>> = {
  [MsgType.outpatientDailyReport]: StatSummaryCardType.outpatientDailyReport,
  [MsgType.chargeDailyReport]: StatSummaryCardType.chargeDailyReport,
  [MsgType.treatmentDailyReport]: StatSummaryCardType.treatmentAndPhysiotherapy,
};

/** The page with the details of a work report. */
export function urlOfWorkReport({ clinicId = "", chainId = "", messageBody }: MessageListItem): string | undefined {
  const { msgType, date = "", countStat } = messageBody?.data ?? {};
  // Undefined both for a missing message type and for one that isn't in the table; the
  // registration types are handled further down.
  const cardType = msgType && dailyReports[msgType];
  if (cardType)
    return `${URLProtocols.STAT_PERFORMANCE}?type=${cardType}&clinicId=${clinicId}&chainId=${chainId}&date=${date}`;
  if (msgType !== MsgType.registrationDailyReport && msgType !== MsgType.registrationWeeklyReport) return undefined;
  // The daily report opens on its own date, the weekly one on the Monday after it. The same day is
  // used as start and end.
  const day = msgType === MsgType.registrationDailyReport ? date : firstDayOfNextWeek(date);
  const { employeeId = "", registrationType = 0 } = countStat ?? {};
  return `${URLProtocols.REGISTRATION_TAB}?doctorId=${employeeId}&clinicId=${clinicId}&chainId=${chainId}&startTime=${day}&endTime=${day}&tab=${registrationType}`;
}

/**
 * Partial, because most types have no such page; looking those up gives undefined.
 */
const clinicReports: Partial<Record<MsgType, string>> = {
  [MsgType.dailyReportNotification]: URLProtocols.STAT_CLINIC_PERFORMANCE,
  [MsgType.msgTypeDailyPharmacyEcOperateReport]: URLProtocols.ORDER_CLOUD,
};

/** The page with the figures of a clinic's daily report. */
export function urlOfClinicReport({ clinicId = "", chainId = "", messageBody }: MessageListItem): string | undefined {
  const { msgType, date = "" } = messageBody?.data ?? {};
  const page = msgType && clinicReports[msgType];
  // The && passes an undefined page through, so no url starting with "undefined" is ever built.
  return page && `${page}?clinicId=${clinicId}&chainId=${chainId}&date=${date}`;
}

function firstDayOfNextWeek(date: string): string {
  // If the date can't be parsed, the current day is used instead, so the result is still a valid
  // Monday.
  const day = TimeUtils.formatTimeForDateParse(date) ?? new Date();
  // Going back to the start of the week first makes the result independent of the weekday: Friday
  // 2026-12-25 gives Monday the 21st, and 7 days later is the 28th.
  return TimeUtils.formatDate(addDays(TimeUtils.getThisWeekFirstDay(day), 7));
}
