import type { Hands, Steps } from "../walk";
import { choosePatient } from "./patients";

async function openVisit({ phone, pick }: Hands): Promise<void> {
  await phone.home();
  await phone.tap("门诊");
  await phone.tap(pick(phone.rows));
}

/** Goes on with the open visit, or else with any. Finished ones are opened for changes. */
async function atVisit(hands: Hands): Promise<void> {
  const { phone } = hands;
  if (phone.page !== "门诊单") await openVisit(hands);
  if (phone.shows("修改")) await phone.tap("修改");
}

export const visits: Steps = {
  async "sees somebody without an appointment"(hands) {
    await hands.phone.home();
    await hands.phone.tap("快速接诊");
    await choosePatient(hands);
  },
  "opens a visit": openVisit,
  async "writes the record"(hands) {
    const { phone, pick } = hands;
    await atVisit(hands);
    for (const field of ["主诉", "诊断"]) {
      await phone.tap(field);
      await phone.type(`请输入${field}`, pick(["头痛", "咳嗽"]));
      await phone.tap("确定");
    }
  },
  async "orders something"(hands) {
    const { phone, pick } = hands;
    await atVisit(hands);
    await phone.tap("添加");
    await phone.tap("诊疗项目");
    await phone.type("诊疗项目", pick(["xdt", "zczl", "xcg"]));
    await phone.tap(phone.offers.at(-1));
    await phone.tap("完成");
  },
  async "writes a formula"(hands) {
    const { phone, pick } = hands;
    await atVisit(hands);
    await phone.tap("添加");
    await phone.tap("中药处方");
    for (const [letters, herb] of [["hq", "黄芪"] as const, pick([["ds", "党参"] as const, ["fl", "茯苓"] as const])]) {
      await phone.type("输入药品首字母", letters);
      await phone.tap(herb);
      await phone.type(herb, pick(["10", "15"]));
    }
    await phone.type("剂数", pick(["3", "7"]));
    await phone.tap("完成");
  },
  async "has a formula made elsewhere"(hands) {
    const { phone, pick } = hands;
    const tapOne = (names: string[]) => phone.tap(pick(phone.offers.filter(({ text }) => names.includes(text))));
    await atVisit(hands);
    await phone.tap("黄芪");
    await phone.tap("药房");
    await tapOne(["本地药房", "合作药店", "空中药房", "代煎代配"]);
    if (phone.offers.some(({ text }) => text === "颗粒")) await tapOne(["饮片", "颗粒", "煎药", "制丸"]);
    await phone.tap("确定");
    await phone.tap("完成");
  },
  async "takes over an earlier visit"(hands) {
    const { phone, pick } = hands;
    await atVisit(hands);
    const { lastRow } = phone;
    await phone.tap("就诊历史");
    await phone.tap(pick(phone.rows));
    // the visit on the screen is still the one from the queue
    phone.lastRow = lastRow;
    await phone.tap(pick(["复制处方", "复制病历"]));
    if (phone.shows("替换")) await phone.tap("替换");
  },
  async "has mistaken the patient"(hands) {
    await atVisit(hands);
    await hands.phone.tap("清除患者");
    await choosePatient(hands);
  },
  async "takes a template"(hands) {
    const { phone, pick } = hands;
    await atVisit(hands);
    await phone.tap("添加");
    await phone.tap("处方模板");
    await phone.tap(pick(phone.offers.slice(1)));
    await phone.tap(pick(phone.offers.slice(2)));
    await phone.tap("使用模板");
  },
  async "changes a prescription"(hands) {
    const { phone, pick } = hands;
    await atVisit(hands);
    const lines = phone.offers.slice(phone.offers.findIndex(({ text }) => text.startsWith("删除")) + 1);
    await phone.tap(pick(lines.slice(0, 8)));
    await phone.tap(pick(phone.offers.filter(({ text }) => ["颗粒", "药房", "加工", "处方模板"].includes(text))));
    await phone.tap(phone.offers.at(-1));
    await phone.tap("完成");
  },
  async "gives a discount"(hands) {
    const { phone, pick } = hands;
    await atVisit(hands);
    await phone.tap("费用预览");
    // one on the whole sheet has no row there
    await phone.tap(pick(phone.offers.filter(({ text }) => /(总价|处方议价)$/.test(text))));
    await phone.type("折扣", pick(["80", "95"]));
    for (let taps = 0; taps < 2; taps++) await phone.tap("确定");
    await phone.tap(phone.shows("保存") ? "保存" : "完成接诊");
  },
  async finishes(hands) {
    const { phone } = hands;
    await atVisit(hands);
    await phone.tap(phone.shows("保存") ? "保存" : "完成接诊");
  },
};
