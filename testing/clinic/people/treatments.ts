import type { Hands, Steps } from "../walk";
import { choosePatient } from "./patients";

async function openTreatments({ phone, pick }: Hands): Promise<void> {
  await phone.home();
  await phone.tap("护士站");
  await phone.tap(pick(phone.rows));
}

async function addTreatments({ phone, pick }: Hands): Promise<void> {
  await phone.tap("添加项目");
  await phone.tap("治疗理疗");
  for (let items = 0; items < 2; items++) await phone.tap(pick(phone.offers.slice(14, -1)));
  await phone.tap("完成");
}

export const treatments: Steps = {
  async "orders treatments"(hands) {
    const { phone } = hands;
    await phone.home();
    await phone.tap("护士站");
    await phone.tap("开单");
    await choosePatient(hands);
    await addTreatments(hands);
    await phone.tap("完成");
  },
  async "changes an own sheet"(hands) {
    const { phone, pick } = hands;
    await openTreatments(hands);
    await phone.tap("修改");
    if (pick([true, false])) await addTreatments(hands);
    else await phone.tap(pick(phone.offers));
    await phone.tap("保存");
  },
  "opens an execution sheet": openTreatments,
  async "carries out a treatment"(hands) {
    const { phone, pick } = hands;
    if (phone.page !== "执行单") await openTreatments(hands);
    await phone.tap(pick(phone.offers.filter(({ text }) => text.startsWith("执行"))));
    await phone.tap("确认执行");
  },
  async "does a skin test"(hands) {
    const { phone, pick } = hands;
    if (phone.page !== "执行单") await openTreatments(hands);
    await phone.tap(pick(phone.offers.filter(({ text }) => text.startsWith("皮试"))));
    await phone.tap(pick(["阴性", "阳性"]));
    await phone.tap("确定");
  },
  async "takes an execution back"(hands) {
    const { phone, pick } = hands;
    if (phone.page !== "执行单") await openTreatments(hands);
    await phone.tap("更多");
    await phone.tap("执行历史");
    await phone.tap("编辑");
    await phone.tap(pick(phone.offers.filter(({ text }) => text === "撤销执行")));
    await phone.tap("撤销");
  },
};
