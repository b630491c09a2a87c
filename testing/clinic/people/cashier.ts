/*
 * Plays somebody at the till, who takes all or part of the money for a bill, or pays it back.
 * Every step but the first goes through `atBill`, which keeps an open bill or opens one, and then
 * taps on in a fixed order, with `pick` choosing between the alternatives.
 */
import type { Hands, Steps } from "../walk";

async function openBill({ phone, pick }: Hands): Promise<void> {
  await phone.home();
  await phone.tap("收费");
  await phone.tap(pick(phone.rows));
}

/** Goes on with the open bill, or else with any. */
async function atBill(hands: Hands): Promise<void> {
  if (hands.phone.page !== "收费单") await openBill(hands);
}

export const cashier: Steps = {
  "opens a bill": openBill,
  async "takes the money"(hands) {
    const { phone, pick } = hands;
    await atBill(hands);
    // `openBill` taps the same text on the first page. Here it is meant for the open bill, so
    // `atBill` must have finished.
    await phone.tap("收费");
    await phone.tap(pick(["现金", "会员卡", "欠费", "微信"]));
    await phone.tap("确认收款");
  },
  async "takes a part of the money"(hands) {
    const { phone, pick } = hands;
    await atBill(hands);
    await phone.tap("收费");
    await phone.tap(pick(["现金", "会员卡", "欠费"]));
    await phone.type("本次收款", pick(["1", "7.5", "100"]));
    await phone.tap("确认收款");
  },
  async refunds(hands) {
    const { phone, pick } = hands;
    await atBill(hands);
    await phone.tap("退费");
    await phone.tap("退费");
    await phone.tap(pick(["现金", "会员卡"]));
    await phone.tap("确认退费");
  },
  async "uses the menu"(hands) {
    const { phone, pick } = hands;
    await atBill(hands);
    await phone.tap("更多");
    await phone.tap(pick(phone.offers));
  },
};
