/*
 * Serves the messages, notification settings and notices of the signed-in employee. Each message
 * route starts from the messages of the session's member, so nobody reaches those of others by
 * sending an id or category. Reading marks and switches are kept in the Messages store, which all
 * routes here share. Notices come from a store of their own and aren't tied to the employee.
 */
import { MsgCategory, MsgType } from "../../../src/data/notifications/message-codes";
import { area, body, found, ok, page, type ServiceContext, ServiceError } from "../../http";
import { type Message, Messages } from "../../world/clinic/messages";
import { Notices } from "../../world/clinic/notices";
import type { World } from "../../world/world";

/**
 * This is also the list of types that can be switched: a msgType without a row here is refused
 * with 400.
 */
const settings: { msgType: MsgType; name: string; desc: string }[] = [
  { msgType: MsgType.dailyReportNotification, name: "经营日报", desc: "每天推送前一天的经营数据" },
  { msgType: MsgType.outpatientDailyReport, name: "门诊日报", desc: "每天推送本人前一天的接诊数据" },
  { msgType: MsgType.chargeDailyReport, name: "收费日报", desc: "每天推送本人前一天的收费数据" },
  { msgType: MsgType.treatmentDailyReport, name: "治疗理疗日报", desc: "每天推送本人前一天的执行数据" },
  { msgType: MsgType.registrationWeeklyReport, name: "预约周报", desc: "每周推送下周的预约情况" },
  { msgType: MsgType.inventoryWarning, name: "库存预警", desc: "库存不足或临近效期时推送" },
];

/** The employee's messages by category, the settings for notifications, and the notices that messages open. */
export function messages(world: World) {
  const store = world.store(Messages);
  // Without a category, the messages of all categories are meant.
  const mine = (c: ServiceContext, category?: MsgCategory) => store.of(c.var.session.member, category);
  const categoryOf = (c: ServiceContext): MsgCategory => {
    // A missing category or a name becomes NaN, which is no key of the enum. Numbers are found
    // because a numeric enum has its values as keys too.
    const category = Number(c.req.query("category"));
    if (!(category in MsgCategory)) throw new ServiceError(400, "不支持的消息分类");
    return category;
  };
  // The store knows what is silenced, so the switch is the reverse: a silenced type shows 0,
  // another one 1.
  const configOf = (employeeId: string) => ({
    items: settings.map((setting) => ({
      ...setting,
      employeeId,
      xingeSwitch: store.isSilenced(employeeId, setting.msgType) ? 0 : 1,
    })),
  });

  return area()
    .get("/msg/summary", (c) => {
      // The values of a numeric enum include its names, which would otherwise appear as
      // categories.
      const categories = Object.values(MsgCategory).filter((category) => typeof category === "number");
      return ok(c, {
        messages: categories.map((category) => ({ category, newMessageCount: unread(mine(c, category)) })),
      });
    })
    .get("/msg/list", (c) => {
      // A request without a category comes from the older list and gets its different form of
      // answer.
      if (c.req.query("category") === undefined) return ok(c, olderList(c, mine(c)));
      const category = categoryOf(c);
      const all = mine(c, category);
      const { items, ...range } = page(c, all, 30);
      // The unread count covers the whole category, not only the page that is sent.
      return ok(c, { ...range, category, newMessageCount: unread(all), messageList: items.map(messageRecord) });
    })
    .put("/msg/markAllRead", (c) => {
      // No write follows, so the store has to hand out its own message objects here, not copies.
      for (const message of mine(c, categoryOf(c))) message.isRead = true;
      return ok(c, { code: 200 });
    })
    .put("/msg/:messageId/read", (c) => {
      // The search covers only the employee's own messages, so the id of somebody else's message
      // counts as not found.
      const message = mine(c).find(({ id }) => id === c.req.param("messageId"));
      found(message, "消息不存在").isRead = true;
      return ok(c, { code: 200 });
    })
    .get("/msg/employee/config", (c) => ok(c, configOf(c.var.session.employee.id)))
    .post("/msg/employee/config", async (c) => {
      const { msgType, xingeSwitch } = await body(c);
      if (!settings.some((setting) => setting.msgType === msgType)) throw new ServiceError(400, "不支持的消息类型");
      // everybody sets their own device only, whatever id is sent
      const { id } = c.var.session.employee;
      store.setSilenced(id, msgType, !xingeSwitch);
      return ok(c, configOf(id));
    })
    .get("/cms/log/:noticeId", (c) => {
      const notice = found(world.store(Notices).find(c.req.param("noticeId")), "该通知已撤回或不存在");
      // Every request counts, also a repeated one by the same employee.
      notice.readNum++;
      return ok(c, notice);
    });
}

const unread = (all: Message[]) => all.filter(({ isRead }) => !isRead).length;

const messageRecord = ({ id, to, category, body, created }: Message) => ({
  id,
  chainId: to.clinic.chainId,
  clinicId: to.clinic.clinicId,
  clinicName: to.clinic.name,
  category,
  created,
  messageBody: body,
});

/** The older list of messages, which has no categories and uses `skip` for paging. */
function olderList(c: ServiceContext, all: Message[]) {
  // Text that isn't a number falls back to the default, and so does a limit of 0. With skip=20 and
  // limit=10, the messages at indexes 20 to 29 are sent.
  const skip = Number(c.req.query("skip")) || 0;
  const limit = Number(c.req.query("limit")) || 10;
  const list = all.slice(skip, skip + limit).map(({ id, category, body, created, isRead }) => ({
    id,
    type: category,
    status: isRead ? 9 : 0,
    title: body.title,
    content: body.content,
    created,
  }));
  return { list, count: all.length, unreadCount: unread(all), skip, limit };
}
