/*
 * Checks the appointment summaries and the urls derived from work and clinic reports. Each case
 * builds a message from plain JSON with the helper below and compares the complete resulting
 * string, so the order of query parameters matters as well.
 */
import { expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { MsgType } from "@/data/notifications/message-codes";
import { MessageListItem } from "@/data/notifications/messages";
import { displayDayCount, displayWeeksAndDaysCount, urlOfClinicReport, urlOfWorkReport } from "./work-reports";

/**
 * Goes through JsonMapper so that the functions get real MessageListItem objects. The counts are
 * spread after employeeId, which lets a case override it too.
 */
const report = (msgType: MsgType, countStat = {}) =>
  JsonMapper.deserialize(MessageListItem, {
    clinicId: "c",
    chainId: "g",
    messageBody: { data: { msgType, date: "2026-12-25", countStat: { employeeId: "d", ...countStat } } },
  });

// Tuesday is given as 0 and the other days are missing; both must vanish from the text. With
// nothing left the result is an empty string, which the card relies on for its fallback.
test("appointments are told by day, free days left out", () => {
  const of = (countStat: object) => report(MsgType.registrationWeeklyReport, countStat);
  expect(displayWeeksAndDaysCount(of({ mondayCount: 3, tuesdayCount: 0, sundayCount: 5 }))).toBe("周一3人，周日5人");
  expect(displayWeeksAndDaysCount(of({}))).toBe("");
  expect(displayDayCount(of({ morningCount: 2, nightCount: 1 }))).toBe("上午2人，晚上1人");
});

// The first three cases share a page and differ in type. A type without a page, such as the stock
// warning, must give undefined.
test.each([
  [MsgType.outpatientDailyReport, "kiv://statistics/performance?type=2&clinicId=c&chainId=g&date=2026-12-25"],
  [MsgType.treatmentDailyReport, "kiv://statistics/performance?type=3&clinicId=c&chainId=g&date=2026-12-25"],
  [MsgType.chargeDailyReport, "kiv://statistics/performance?type=4&clinicId=c&chainId=g&date=2026-12-25"],
  [
    MsgType.registrationDailyReport,
    "kiv://registration/tab?doctorId=d&clinicId=c&chainId=g&startTime=2026-12-25&endTime=2026-12-25&tab=0",
  ],
  // on Fridays, the report is about the week beginning on Monday
  [
    MsgType.registrationWeeklyReport,
    "kiv://registration/tab?doctorId=d&clinicId=c&chainId=g&startTime=2026-12-28&endTime=2026-12-28&tab=0",
  ],
  [MsgType.inventoryWarning, undefined],
])("report %d leads to the page that tells more", (msgType, url) => {
  expect(urlOfWorkReport(report(msgType))).toBe(url);
});

test.each([
  [MsgType.dailyReportNotification, "kiv://statistics/clinic-performance?clinicId=c&chainId=g&date=2026-12-25"],
  [MsgType.msgTypeDailyPharmacyEcOperateReport, "kiv://statistics/order-cloud?clinicId=c&chainId=g&date=2026-12-25"],
])("a clinic's report %d leads to the figures of that clinic and day", (msgType, url) => {
  expect(urlOfClinicReport(report(msgType))).toBe(url);
});
