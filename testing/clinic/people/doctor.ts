/*
 * Plays a doctor who opens visits, writes records, orders and finishes. Every step but the first
 * goes through `atVisit`, so the steps can run in any order and go on with the visit that an
 * earlier one has left open.
 */
import type { Hands, Steps } from "../walk";

async function openVisit({ phone, pick }: Hands): Promise<void> {
  await phone.home();
  await phone.tap("门诊");
  await phone.tap(pick(phone.rows));
}

/** Goes on with the open visit, or else with any. Finished ones are opened for changes. */
async function atVisit(hands: Hands): Promise<void> {
  const { phone } = hands;
  if (phone.page !== "门诊单") await openVisit(hands);
  // Looked for only now, so that it also applies to a visit that `openVisit` has just opened.
  if (phone.shows("修改")) await phone.tap("修改");
}

export const doctor: Steps = {
  "opens a visit": openVisit,
  async "writes the record"(hands) {
    const { phone, pick } = hands;
    await atVisit(hands);
    for (const field of ["主诉", "诊断"]) {
      await phone.tap(field);
      await phone.type(field, pick(["头痛", "咳嗽"]));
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
  async "takes a template"(hands) {
    const { phone } = hands;
    await atVisit(hands);
    for (const text of ["添加", "处方模板", "诊所模板", "腰痛针刺方", "使用模板"]) await phone.tap(text);
  },
  async finishes(hands) {
    const { phone } = hands;
    await atVisit(hands);
    // `atVisit` may have opened a finished visit for changes, so 保存 is preferred where it is
    // shown.
    await phone.tap(phone.shows("保存") ? "保存" : "完成接诊");
  },
};
