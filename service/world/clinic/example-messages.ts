/*
 * Builds the messages that an employee finds when the service starts. Two system notices go to
 * everybody; then roles, modules and shared reports decide which daily reports are added, and the
 * list is sorted with the newest first. All times are counted back from the world's clock. A
 * report's text and times are fixed here, but its figures come from a getter in its body and are
 * calculated on reading.
 */
import { addDays, set } from "date-fns";
import { MessageBodyDetailType, MsgCategory, MsgType } from "../../../src/data/notifications/message-codes";
import { URLProtocols } from "../../../src/url-dispatcher/url-protocols";
import { ModuleIds, ModuleRolesId } from "../../../src/user-center/clinic-codes";
import { toDay } from "../../dates";
import { holdsModule, isDoctor, isManager, type Member } from "../people/people";
import { dailyFigures } from "../statistics/daily-figures";
import { ReportShares } from "../statistics/report-shares";
import type { World } from "../world";

export interface MessageBody {
  title: string;
  /** an HTML fragment in system notices */
  content?: string;
  link?: string;
  type?: MessageBodyDetailType;
  /**
   * In daily reports this is a getter, so each read calculates the figures again. Spreading or
   * serializing the body also reads it.
   */
  data?: { msgType: MsgType; date: string; clinicName: string; [more: string]: unknown };
}

interface ExampleMessage {
  category: MsgCategory;
  body: MessageBody;
  created: Date;
}

const daysOfReports = 40;

/**
 * Everything below the hour is set to zero, so messages for the same day and hour get equal times.
 */
const hourOf = (world: World, daysAgo: number, hours: number) =>
  set(addDays(world.now(), -daysAgo), { hours, minutes: 0, seconds: 0, milliseconds: 0 });

/** The figures of a daily report are calculated when it is opened, because that takes time. */
const dailyReportsOf =
  (world: World, member: Member) =>
  (msgType: MsgType, title: string, of: keyof ReturnType<typeof dailyFigures>, daysAgo = 1): ExampleMessage => {
    // The date is fixed when the message is built, so a report opened days later still shows the
    // figures of its own day.
    const date = toDay(hourOf(world, daysAgo, 0));
    const body = {
      title,
      get data() {
        return { msgType, date, clinicName: member.clinic.name, ...dailyFigures(world, member, date)[of]() };
      },
    };
    const category = of === "manager" ? MsgCategory.categoryStatIncome : MsgCategory.categoryWorkReport;
    // A report appears at midnight after the day it covers: with daysAgo 1 it covers yesterday and
    // is created at 0:00 today. With daysAgo 0 the maximum keeps the creation at 0:00 today
    // instead of tomorrow.
    return { category, created: hourOf(world, Math.max(daysAgo - 1, 0), 0), body };
  };

/** A clinic's business report for a day, sent to managers and to the employees with whom they share it. */
export const businessReport = (world: World, member: Member, daysAgo = 1): ExampleMessage =>
  dailyReportsOf(world, member)(MsgType.dailyReportNotification, "经营日报", "manager", daysAgo);

/** An employee's messages when the service starts: notices for everybody, and messages about their work. */
export function exampleMessages(world: World, member: Member): ExampleMessage[] {
  const { roles } = member;
  const at = (daysAgo: number, hours: number) => hourOf(world, daysAgo, hours);
  const dailyReport = dailyReportsOf(world, member);

  // The ids in these links are those of the example notices, which are created at 8:30 on the same
  // days, before the messages at 9:00 and 10:00.
  const messages: ExampleMessage[] = [
    {
      category: MsgCategory.categorySystem,
      created: at(2, 9),
      body: {
        title: "系统更新预告",
        content: "<p>系统将于本周日 0:00 至 2:00 更新，期间无法收费和发药，请提前安排。</p>",
        link: `${URLProtocols.CMS}?id=weekend-update`,
        type: MessageBodyDetailType.systemUpdateNoticePre,
      },
    },
    {
      category: MsgCategory.categorySystem,
      created: at(9, 10),
      body: {
        title: "电子处方规范提醒",
        content: "<p>开具麻醉药品和第一类精神药品时，请如实填写代办人信息。</p>",
        link: `${URLProtocols.CMS}?id=narcotic-prescriptions`,
        type: MessageBodyDetailType.systemUpdateNotice,
      },
    },
  ];
  if (isDoctor(member)) {
    messages.push(
      dailyReport(MsgType.outpatientDailyReport, "门诊日报", "doctor"),
      dailyReport(MsgType.registrationDailyReport, "今日预约", "appointmentsOfDay", 0),
      dailyReport(MsgType.registrationWeeklyReport, "下周预约", "appointmentsOfNextWeek", 0),
      {
        category: MsgCategory.categoryTodo,
        created: at(1, 17),
        body: { title: "随访待办", content: "有患者需要在今天随访，请及时联系。", link: URLProtocols.REVISIT_TAB },
      },
    );
  }
  // The checks don't exclude each other: a doctor who is also a cashier gets the reports of both.
  if (roles.includes(ModuleRolesId.ROLE_CASHIER_ID))
    messages.push(dailyReport(MsgType.chargeDailyReport, "收费日报", "cashier"));
  if (roles.includes(ModuleRolesId.ROLE_PHYSIOTHERAPIST_ID))
    messages.push(dailyReport(MsgType.treatmentDailyReport, "治疗理疗日报", "therapist"));
  if (holdsModule(member, ModuleIds.MODULE_ID_INVENTORY))
    messages.push(dailyReport(MsgType.inventoryWarning, "库存预警", "stock", 0));
  // Managers get one report for each of the last 40 days, others with a share only yesterday's.
  // The else keeps a manager who is also in the shares from getting yesterday's report twice.
  if (isManager(member)) {
    for (let daysAgo = 1; daysAgo <= daysOfReports; daysAgo++) {
      messages.push(businessReport(world, member, daysAgo));
    }
  } else if (world.store(ReportShares).includes(member)) messages.push(businessReport(world, member));
  // The sort is stable, so reports created at the same midnight stay in the order in which they
  // were added.
  return messages.sort((one, other) => other.created.getTime() - one.created.getTime());
}
