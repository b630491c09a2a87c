/*
 * Composes the inbox of one member: two system notices for everybody, then reports and reminders
 * according to roles and modules. The conditions are independent, so somebody with several roles
 * collects the messages of each. All dates are derived from the given now, while the figures are
 * fixed or computed from the number of days, not read from any books. The list is sorted only at
 * the end, which leaves the blocks free to add their messages in any order.
 */
import { addDays, set } from "date-fns";
import { MessageBodyDetailType, MsgCategory, MsgType } from "../../src/data/notifications/message-codes";
import { URLProtocols } from "../../src/url-dispatcher/url-protocols";
import { ModuleIds, ModuleRolesId } from "../../src/user-center/clinic-codes";
import { toDay } from "../dates";
import { holdsModule, isDoctor, isManager, type Member } from "./people";

export interface MessageBody {
  title: string;
  /** an HTML fragment in system notices */
  content?: string;
  link?: string;
  type?: MessageBodyDetailType;
  data?: { msgType: MsgType; date: string; clinicName: string; [more: string]: unknown };
}

interface ExampleMessage {
  category: MsgCategory;
  body: MessageBody;
  created: Date;
}

const daysOfReports = 40;
const yuan = (amount: number) => `¥${amount.toFixed(2)}`;

/** What an employee finds on the day the service starts: the notices for everybody, and what their work brings. */
export function exampleMessages(member: Member, now: Date): ExampleMessage[] {
  const { clinic, employee, roles } = member;
  // Gives a full hour on an earlier day, with everything below the hour cleared: at(1, 17) is
  // yesterday at 17:00 sharp.
  const at = (daysAgo: number, hours: number) =>
    set(addDays(now, -daysAgo), { hours, minutes: 0, seconds: 0, milliseconds: 0 });
  // A report appears at the midnight that ends its day: one about yesterday is created today at
  // 0:00, one about 40 days ago 39 days ago. For today itself that midnight would still lie ahead,
  // so the maximum holds it at today's 0:00. The extra data is spread last and would replace a
  // date or clinic name of its own.
  const report = (category: MsgCategory, msgType: MsgType, title: string, daysAgo: number, more: object) => ({
    category,
    created: at(Math.max(daysAgo - 1, 0), 0),
    body: { title, data: { msgType, date: toDay(at(daysAgo, 0)), clinicName: clinic.name, ...more } },
  });
  // Fixed to yesterday, the last full day, and therefore created at today's midnight.
  const workReport = (type: MsgType, title: string, more: object) =>
    report(MsgCategory.categoryWorkReport, type, title, 1, more);
  const figures = (...pairs: [string, string][]) => ({
    keyIndicators: pairs.map(([name, value]) => ({ name, value })),
  });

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
    // The counts have to agree among themselves when changed: 5 in the morning and 3 in the
    // afternoon make the 8.
    messages.push(
      workReport(MsgType.outpatientDailyReport, "门诊日报", figures(["接诊人次", "18"], ["开单金额", yuan(4260)])),
      report(MsgCategory.categoryWorkReport, MsgType.registrationDailyReport, "今日预约", 0, {
        countStat: {
          employeeId: employee.id,
          clinicId: clinic.clinicId,
          count: 8,
          morningCount: 5,
          afternoonCount: 3,
          registrationType: 0,
        },
      }),
      workReport(MsgType.registrationWeeklyReport, "下周预约", {
        countStat: {
          employeeId: employee.id,
          clinicId: clinic.clinicId,
          mondayCount: 3,
          wednesdayCount: 5,
          registrationType: 0,
        },
      }),
      {
        category: MsgCategory.categoryTodo,
        created: at(1, 17),
        body: { title: "随访待办", content: "有患者需要在今天随访，请及时联系。" },
      },
    );
  }
  if (roles.includes(ModuleRolesId.ROLE_CASHIER_ID))
    messages.push(
      workReport(MsgType.chargeDailyReport, "收费日报", figures(["收费笔数", "42"], ["实收金额", yuan(9815.5)])),
    );
  if (roles.includes(ModuleRolesId.ROLE_PHYSIOTHERAPIST_ID))
    messages.push(
      workReport(MsgType.treatmentDailyReport, "治疗理疗日报", figures(["治疗人次", "11"], ["执行次数", "16"])),
    );
  // Depends on access to the module, not on a role, and is dated today, unlike the work reports
  // about yesterday.
  if (holdsModule(member, ModuleIds.MODULE_ID_INVENTORY))
    messages.push(
      report(
        MsgCategory.categoryWorkReport,
        MsgType.inventoryWarning,
        "库存预警",
        0,
        figures(["库存不足", "3"], ["近效期", "2"]),
      ),
    );
  if (isManager(member)) {
    for (let daysAgo = 1; daysAgo <= daysOfReports; daysAgo++) {
      // Varies between 30 and 48 without chance, so that each start gives the same history. For
      // yesterday it is 30 + 7 = 37 patients, which makes an income of ¥7973.50.
      const patients = 30 + ((daysAgo * 7) % 19);
      messages.push(
        report(MsgCategory.categoryStatIncome, MsgType.dailyReportNotification, "经营日报", daysAgo, {
          ...figures(["营业收入", yuan(patients * 215.5)], ["就诊人次", String(patients)]),
          secondaryIndicators: [
            { name: "退费金额", value: yuan((daysAgo % 3) * 45) },
            { name: "新增会员", value: String(daysAgo % 4) },
          ],
        }),
      );
    }
  }
  // Newest first. Many reports share the same midnight; the sort is stable, so these keep the
  // order in which they were added.
  return messages.sort((one, other) => other.created.getTime() - one.created.getTime());
}
