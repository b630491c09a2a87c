import type { Steps } from "../walk";
import { answer, counts, find, open } from "./stock";

/** For who looks after the whole chain: its head office and its clinics, some of which have several store rooms. */
export const chainStock: Steps = {
  async "goes to another clinic"({ phone, pick }) {
    await phone.home();
    for (const text of ["我", "切换门店", pick(["青禾中医总部", "青禾中医滨江诊所", "青禾中医湖滨诊所"]), "首页"])
      await phone.tap(text);
  },
  async "asks another store room for goods"(hands) {
    const { phone, pick } = hands;
    await open(hands, "领用");
    for (const text of ["新建", "领用入库", "确定", "出库库房"]) await phone.tap(text);
    await phone.tap(phone.offers.at(-1));
    await find(hands);
    await phone.type("数量", pick(counts));
    await phone.tap("保存");
    await phone.tap("提交");
    await answer(hands);
  },
  async "looks at another store room"({ phone, pick }) {
    await phone.home();
    await phone.tap("库存");
    const isPlace = ({ text }: { text: string }) => /(库房|药房|中心|药库|物资库|门店)$/.test(text);
    await phone.tap(phone.offers.find(isPlace));
    await phone.tap(pick(phone.offers.filter(isPlace)));
  },
};
