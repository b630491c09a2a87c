import type { Hands, Steps } from "../walk";
import { choosePatient } from "./patients";

/** Goes on with the open sale, or else with a new one. */
async function atSale({ phone }: Hands): Promise<void> {
  if (phone.shows("零售收费单")) return;
  await phone.home();
  await phone.tap("零售收费");
}

export const sales: Steps = {
  async "adds goods to a sale"(hands) {
    const { phone, pick } = hands;
    await atSale(hands);
    await phone.tap("添加收费项");
    const goods = phone.offers.slice(phone.offers.findIndex(({ text }) => text === "其他") + 1, -1);
    await phone.tap(pick(goods));
    await phone.tap(pick(goods));
    await phone.tap("完成");
  },
  async "chooses the buyer"(hands) {
    await atSale(hands);
    await choosePatient(hands);
  },
  async "looks at what is on hold"({ phone, pick }) {
    await phone.home();
    await phone.tap("收费");
    await phone.tap("挂单");
    await phone.tap(pick(phone.rows));
  },
};
