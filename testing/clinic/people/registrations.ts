/*
 * Ways through the registration desk, from a new registration to its refund. Those built with
 * `atRegistration` go on with an open registration if it offers their first part, and otherwise
 * open one from the list.
 */
import { anybody, enteredAnew } from "../phrases";
import { at, type Steps } from "./steps";

const desk = "home → 挂号 → 门诊挂号|理疗预约?";
/** Opens a registration or a therapy from its list. */
const openRegistration = `${desk} → 列表? → row *`;
const atRegistration = at("挂号单", openRegistration);

export const registrations: Steps = {
  async registers(phone) {
    // `anybody` stands twice, so an even choice enters a new patient only once in three times.
    await phone.follow(`home → 挂号 → 新建 → ${phone.pick([anybody, anybody, enteredAnew])} → 医生`);
    // the department may be asked for first
    for (let lists = 0; lists < 2 && phone.offers[0]?.text === "关闭"; lists++) await phone.follow("*");
    // The last two parts are tapped only if they are offered after the first payment.
    await phone.follow("完成 → 现金|微信 → 本次收款: 5|15 → 确认收款 → 会员卡|现金? → 确认收款?");
  },
  "deals with a registration": `${openRegistration} → * → yes`,
  "withdraws a paid registration": atRegistration("退费退号 → 退费 → 确认退费"),
  "books a place on the board": `${desk} → 看板? → 后一页|今天? → 预约 *|可约 → ${anybody} → 完成|完成预约`,
  "begins to book a therapy": "home → 挂号 → 理疗预约 → 新建",
  "moves a patient": atRegistration("详情 → 日期|时段|号源|时间|医生|理疗师 → * → 确定? → 保存 → yes"),
  "answers a patient's request": "home → 挂号 → *待定预约* → * → 拒绝|快速挂号 → 确认|完成",
  "writes a remark": atRegistration("详情 → 备注 → 备注: 家属陪同 → 确定 → 保存"),
};
