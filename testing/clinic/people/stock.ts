import type { Hands, Steps } from "../walk";

const names = ["阿莫西林", "头孢克肟", "布洛芬", "黄芪", "口罩", "感冒"];
export const counts = ["1", "2.5", "12", "72"];

/** Opens one of the entries on the start page of the stock. */
export async function open({ phone }: Hands, entry: string): Promise<void> {
  await phone.home();
  if (!phone.shows("库存")) await phone.tap("首页");
  await phone.tap("库存");
  await phone.tap(entry);
}

export async function find({ phone, pick }: Hands, button = "添加药品"): Promise<void> {
  await phone.tap(button);
  await phone.type("输入药品名称/条形码搜索", pick(names));
  await phone.tap(pick(phone.rows));
}

/** Answers the questions that follow, sometimes with no. */
export async function answer({ phone, pick }: Hands): Promise<void> {
  for (const yes of ["继续提交", "继续", "确定"])
    if (phone.shows(yes)) await phone.tap(pick([yes, yes, phone.offers.at(-2)?.text ?? yes]));
}

/** What everybody does who looks after a store room. */
export const stock: Steps = {
  async "looks at a goods"(hands) {
    const { phone, pick } = hands;
    await open(hands, "盘点");
    await phone.back();
    await phone.tap(phone.shows("商品") ? "商品" : "药品/物资");
    await phone.tap(pick(phone.rows.slice(0, 5)));
  },
  async "writes goods off"(hands) {
    const { phone, pick } = hands;
    await open(hands, "出库");
    await phone.tap("新建");
    await phone.tap("报损出库");
    await phone.tap("确定");
    await find(hands);
    await phone.type("数量", pick(counts));
    await phone.tap("保存");
    await phone.tap("完成");
    await answer(hands);
  },
  /** Whoever isn't answered sends his order again. */
  async "writes a box off, and it is gone once"(hands) {
    const { phone, pick } = hands;
    const name = pick(["头孢克肟分散片", "布洛芬缓释胶囊(舒宁)", "氯雷他定片"]);
    const boxes = async () => {
      await open(hands, "盘点");
      await phone.back();
      await phone.tap(phone.shows("商品") ? "商品" : "药品/物资");
      await phone.tap(name);
      return Number.parseFloat(phone.texts[phone.texts.indexOf("当前库存") + 1]!);
    };
    const before = await boxes();
    if (!(before >= 1)) return undefined;
    await phone.tap("出库");
    await phone.type("数量", "1");
    await phone.tap("保存");
    for (let tries = 0; tries < 4 && phone.shows("完成"); tries++) {
      await phone.tap("完成");
      if (phone.shows("确认")) await phone.tap("确认");
    }
    if (phone.shows("完成")) return undefined;
    const after = await boxes();
    // the head office may have to agree first
    return before === after || before - after === 1 ? undefined : `${name}: ${before} boxes became ${after}`;
  },
  async "counts a goods"(hands) {
    const { phone, pick } = hands;
    await open(hands, "盘点");
    await phone.tap("新建");
    await phone.tap("临时盘点");
    if (phone.shows("新建") && phone.shows("恢复")) await phone.tap(pick(["新建", "恢复"]));
    await find(hands, "输入添加");
    await phone.type(phone.texts.find((text) => text.startsWith("账面库存")) ?? "账面库存", pick(counts));
    await phone.tap("保存");
    await phone.tap(pick(["完成", "完成", "返回"]));
    await answer(hands);
  },
  async "sends goods to another clinic, or asks for them"(hands) {
    const { phone, pick } = hands;
    await open(hands, "调拨");
    await phone.tap("新建");
    const way = pick(["调出", "调入"]);
    await phone.tap(way);
    await phone.tap("确定");
    await phone.tap(way === "调出" ? "调入门店" : "调出门店");
    await phone.tap(pick(phone.rows.length > 0 ? phone.rows : phone.offers.slice(1)));
    await find(hands);
    await phone.type("调拨数量", pick(counts));
    await phone.tap(phone.shows("保存") ? "保存" : "完成");
    await phone.tap("完成");
    await answer(hands);
  },
  async "receives a delivery"(hands) {
    const { phone, pick } = hands;
    await open(hands, "采购入库");
    for (const text of ["新建", "手动入库", "供应商"]) await phone.tap(text);
    await phone.tap(pick(phone.rows));
    await find(hands, "搜索添加");
    await phone.type("入库数量", pick(counts));
    await phone.type(phone.texts.find((text) => text.startsWith("进价/")) ?? "进价", pick(["0", "9.9", "15"]));
    await phone.tap("保存");
    await phone.tap(pick(["提交", "提交", "返回"]));
    await answer(hands);
  },
  async "sends goods back to the supplier"(hands) {
    const { phone, pick } = hands;
    await open(hands, "采购入库");
    await phone.tap(pick(phone.rows.filter(({ text }) => text.includes("已完成"))));
    await phone.tap("退货");
    await phone.tap("全选");
    await phone.tap(phone.offers.at(-1));
    await phone.type("退货数量", pick(counts));
    await phone.tap(phone.shows("提交审核") ? "提交审核" : "完成退货");
  },
  async "decides about an order"(hands) {
    const { phone, pick } = hands;
    await open(hands, pick(["采购入库", "出库", "调拨", "领用"]));
    await phone.tap(pick(phone.rows.filter(({ text }) => text.includes("待"))));
    // nobody sends what his sheet says isn't there
    const isShort = phone.texts.some((text) => text.startsWith("库存不足"));
    const ways = isShort ? /^(取消|驳回|不通过|撤回)/ : /^(确认|取消|驳回|通过|不通过|撤回|修改并确认)/;
    const decisions = phone.offers.filter(({ text }) => ways.test(text));
    await phone.tap(pick(decisions));
    // who says no has to tell why
    const title = ["确认结果", "审核结果"].find((text) => phone.shows(text));
    if (title && !phone.offers.some(({ text }) => text === "确定")) await phone.type(title, "数量不符");
    await answer(hands);
  },
};
