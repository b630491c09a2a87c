import type { Hands, Steps } from "../walk";
import { choosePatient, enterPatient } from "./patients";

/** Opens a registration or a therapy from its list. */
async function openRegistration({ phone, pick }: Hands): Promise<void> {
  await phone.home();
  await phone.tap("挂号");
  if (phone.shows("理疗预约")) await phone.tap(pick(["门诊挂号", "理疗预约"]));
  if (phone.offers.some(({ text }) => text === "列表")) await phone.tap("列表");
  await phone.tap(pick(phone.rows));
}

/** Taps what the page offers of these. */
const tapOne = ({ phone }: Hands, ...names: string[]): Promise<void> =>
  phone.tap(phone.offers.findLast(({ text }) => names.includes(text)));

/** Answers the question that a step may end with. */
async function agree({ phone }: Hands): Promise<void> {
  if (phone.shows("取消")) await phone.tap(phone.offers.at(-1));
}

export const registrations: Steps = {
  async registers(hands) {
    const { phone, pick } = hands;
    await phone.home();
    await phone.tap("挂号");
    await phone.tap("新建");
    await pick([choosePatient, choosePatient, enterPatient])(hands);
    await phone.tap("医生");
    // the department may be asked for first
    for (let lists = 0; lists < 2 && phone.offers[0]?.text === "关闭"; lists++)
      await phone.tap(pick(phone.offers.slice(1)));
    await phone.tap("完成");
    if (pick([true, false])) await phone.tap("现金");
    await phone.tap("确认收款");
  },
  async "deals with a registration"(hands) {
    const { phone, pick } = hands;
    await openRegistration(hands);
    await phone.tap(pick(phone.offers));
    await agree(hands);
  },
  async "books a place on the board"(hands) {
    const { phone, pick } = hands;
    await phone.home();
    await phone.tap("挂号");
    if (phone.shows("理疗预约")) await phone.tap(pick(["门诊挂号", "理疗预约"]));
    if (phone.offers.some(({ text }) => text === "看板")) await phone.tap("看板");
    if (pick([true, false])) await phone.tap("后一页");
    await phone.tap(pick(phone.offers.filter(({ text }) => /^(预约 )?\d\d(:\d\d)?$/.test(text))));
    await choosePatient(hands);
    await tapOne(hands, "完成", "完成预约");
  },
  async "moves a patient"(hands) {
    const { phone, pick } = hands;
    await openRegistration(hands);
    await phone.tap("详情");
    const choices = ["日期", "时段", "号源", "时间", "医生", "理疗师"];
    await phone.tap(pick(phone.offers.filter(({ text }) => choices.includes(text))));
    await phone.tap(pick(phone.offers));
    await phone.tap("保存");
    await agree(hands);
  },
  async "answers a patient's request"(hands) {
    const { phone, pick } = hands;
    await phone.home();
    await phone.tap("挂号");
    await phone.tap(phone.offers.find(({ text }) => text.includes("待定预约")));
    await phone.tap(pick(phone.offers.slice(1)));
    await phone.tap(pick(["拒绝", "快速挂号"]));
    await tapOne(hands, "确认", "完成");
  },
  async "writes a remark"(hands) {
    const { phone } = hands;
    await openRegistration(hands);
    await phone.tap("详情");
    await phone.tap("备注");
    await phone.type("备注", "家属陪同");
    await phone.tap("确定");
    await phone.tap("保存");
  },
};
