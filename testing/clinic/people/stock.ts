import type { Hands, Steps } from "../walk";

async function openGoods({ phone, pick }: Hands): Promise<void> {
  await phone.home();
  await phone.tap("库存");
  await phone.tap("药品/物资");
  await phone.tap(pick(phone.rows));
}

export const stock: Steps = {
  "opens an article": openGoods,
  async "takes something out"(hands) {
    const { phone, pick } = hands;
    await openGoods(hands);
    await phone.tap("出库");
    await phone.tap(pick(["1", "2"]));
    await phone.tap("确认");
    await phone.tap("保存");
  },
};
