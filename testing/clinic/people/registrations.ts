import type { Hands, Steps } from "../walk";
import { choosePatient } from "./patients";

async function openRegistration({ phone, pick }: Hands): Promise<void> {
  await phone.home();
  await phone.tap("挂号");
  await phone.tap(pick(phone.rows));
}

export const registrations: Steps = {
  async registers(hands) {
    const { phone } = hands;
    await phone.home();
    await phone.tap("挂号");
    await phone.tap("新建");
    await choosePatient(hands);
    await phone.tap("完成");
  },
  async "deals with a registration"(hands) {
    const { phone, pick } = hands;
    await openRegistration(hands);
    await phone.tap(pick(phone.offers));
    if (phone.shows("取消")) await phone.tap(phone.offers.at(-1));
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
