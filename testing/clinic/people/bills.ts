import type { Phone } from "../phone";
import type { Hands, Steps } from "../walk";

async function openBill({ phone, pick }: Hands): Promise<void> {
  await phone.home();
  await phone.tap("收费");
  if (pick([true, false, false])) await phone.tap("欠费");
  await phone.tap(pick(phone.rows));
}

/** Goes on with the open bill, or else with any. */
async function atBill(hands: Hands): Promise<void> {
  if (hands.phone.page !== "收费单") await openBill(hands);
}

/** One of the ways to pay, or to pay back, that the page offers. */
async function chooseWay({ phone, pick }: Hands): Promise<void> {
  const ways = ["现金", "微信", "会员卡", "欠费", "冲减欠费"];
  await phone.tap(pick(phone.offers.filter(({ text }) => ways.includes(text))));
}

const offers = (phone: Phone, wanted: string) => phone.offers.some(({ text }) => text === wanted);

async function refund(hands: Hands): Promise<void> {
  const { phone, pick } = hands;
  await phone.tap("退费");
  // either everything of one kind, or one line
  if (offers(phone, "全选")) await phone.tap(pick(phone.offers.slice(1, -1)));
  await phone.tap("退费");
  await chooseWay(hands);
  await phone.tap("确认退费");
}

export const bills: Steps = {
  "opens a bill": openBill,
  async "takes the money"(hands) {
    const { phone } = hands;
    await atBill(hands);
    await phone.tap("收费");
    await chooseWay(hands);
    await phone.tap("确认收款");
  },
  async "takes a part of the money"(hands) {
    const { phone, pick } = hands;
    await atBill(hands);
    await phone.tap("收费");
    await chooseWay(hands);
    await phone.type("本次收款", pick(["1", "7.5", "100"]));
    await phone.tap("确认收款");
  },
  async "collects a debt"(hands) {
    const { phone } = hands;
    await atBill(hands);
    await phone.tap("还款");
    await chooseWay(hands);
    await phone.tap("确认收款");
  },
  async refunds(hands) {
    await atBill(hands);
    await refund(hands);
  },
  /** Whatever is due can be paid, and whatever was paid can be paid back. */
  async "settles a bill"(hands) {
    const { phone } = hands;
    phone.client.traffic.fault = undefined;
    await openBill(hands);
    for (let times = 0; times < 5 && (offers(phone, "收费") || offers(phone, "还款")); times++) {
      await phone.tap(offers(phone, "还款") ? "还款" : "收费");
      if (phone.page === "收费单") return undefined;
      await phone.tap("现金");
      await phone.tap("确认收款");
    }
    return phone.shows("已收费") ? undefined : `${phone.texts.join(" ")}`;
  },
  async "uses the menu"(hands) {
    const { phone, pick } = hands;
    await atBill(hands);
    await phone.tap("更多");
    await phone.tap(pick(phone.offers));
  },
  async "changes what a line contains or costs"(hands) {
    const { phone, pick } = hands;
    await atBill(hands);
    const line = pick(phone.offers.filter(({ text }) => text.endsWith("的数量和价格")));
    await phone.tap(line);
    await phone.type(pick([line.text.slice(0, -6), "总价 ¥"]), pick(["1", "3", "12.5"]));
    await phone.tap("收起");
  },
  async "uses points, coupons and cards"(hands) {
    const { phone, pick } = hands;
    await atBill(hands);
    await phone.tap(pick(["积分抵扣", "优惠券", "卡项抵扣", "会员卡"]));
    await phone.tap(pick(phone.offers.slice(1)));
    await phone.tap("确定");
  },
  async "leaves out a line or takes it back"(hands) {
    const { phone, pick } = hands;
    await atBill(hands);
    const lines = phone.offers.filter(({ text }) => text.endsWith("的数量和价格")).map(({ text }) => text.slice(0, -6));
    const herbs = phone.offers.filter(({ text }) => /^\d+味，\d+剂$/.test(text));
    await phone.tap(pick([...lines, ...herbs]));
  },
};
