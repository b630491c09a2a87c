import type { Hands, Steps } from "../walk";

async function openTreatments({ phone, pick }: Hands): Promise<void> {
  await phone.home();
  await phone.tap("护士站");
  await phone.tap(pick(phone.rows));
}

export const treatments: Steps = {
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
