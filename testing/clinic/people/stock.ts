/*
 * Plays whoever looks after a store room: orders, counts, deliveries and decisions about them.
 * Most steps are ways put together from the shared pieces at the top, which `Phone.follow` takes
 * apart again at its separators. `changesBoxes` also checks a result, by reading the stock before
 * and after an order.
 */
import type { Phone } from "../phone";
import type { Steps } from "./steps";

/**
 * Stands behind an input's name in a way, where one of the amounts is picked and typed.
 */
export const counts = "1|2.5|12|72";
const names = "阿莫西林|头孢克肟|布洛芬|黄芪|口罩";
const search = "输入药品名称/条形码搜索";
export const found = `添加药品 → ${search}: ${names} → row *`;
/** The questions that may follow. */
export const answered = "继续提交? → 继续? → 确定?";
const goods = "home → 库存 → 商品|药品/物资";

const count = "home → 库存 → 盘点 → 新建";
/**
 * Without arguments any goods and amount will do. A step that checks the result passes both, so
 * that it knows what to expect.
 */
export const counted = (name = names, amounts = counts) =>
  `输入添加 → ${search}: ${name} → row * → 账面库存*: ${amounts} → 保存`;

/** Whoever isn't answered sends his order again. */
async function changesBoxes(
  phone: Phone,
  change: (name: string) => string,
  expected: (before: number) => number,
): Promise<string | undefined> {
  const name = phone.pick(["头孢克肟分散片", "布洛芬缓释胶囊(舒宁)", "氯雷他定片"]);
  const boxes = async () => {
    await phone.follow(`${goods} → ${name}`);
    // The value is the text after its label, and a unit behind the number is ignored: `12盒` gives
    // 12. Without the label the first text of the page is parsed, which gives NaN unless it begins
    // with a number.
    return Number.parseFloat(phone.texts[phone.texts.indexOf("当前库存") + 1]!);
  };
  // NaN must end the step below as well, which `!(before >= 1)` does and `before < 1` wouldn't.
  const before = await boxes();
  // a count is that of one batch
  if (!(before >= 1) || phone.texts.filter((text) => /^(批号 |无批号)/.test(text)).length > 1) return undefined;
  await phone.follow(change(name));
  for (let tries = 0; tries < 4 && phone.shows("完成"); tries++) await phone.follow("完成 → 确认|确定?");
  // Still not sent after four tries, so there is no result to check, and that isn't a failure.
  if (phone.shows("完成")) return undefined;
  // With 10 boxes before and one written off, 9 is right and 10 is accepted too, but 8 is
  // reported: the order was booked twice.
  const after = await boxes();
  // a link may have led him elsewhere, and the head office may have to agree first
  return Number.isNaN(after) || [before, expected(before)].includes(after)
    ? undefined
    : `${name}: ${before} boxes became ${after}`;
}

/** What everybody does who looks after a store room. */
export const stock: Steps = {
  "looks at a goods": `${goods} → row *`,
  "sets a price": `${goods} → row * → 改价 → 保存`,
  "corrects how much a box contains": `${goods} → row * → 基本信息 → 制剂数量: 3|12|24 → 保存 → 修改`,
  "writes goods off": `home → 库存 → 出库 → 新建 → 报损出库 → 确定 → ${found} → 数量: ${counts} → 保存 → 完成 → ${answered}`,
  "writes a box off, and it is gone once": (phone) =>
    changesBoxes(
      phone,
      (name) => `${goods} → ${name} → 出库 → 数量: 1 → 保存`,
      (before) => before - 1,
    ),
  "counts some boxes, and has as many": (phone) =>
    changesBoxes(
      phone,
      (name) => `${count} → 临时盘点 → 新建? → ${counted(name, "7")}`,
      () => 7,
    ),
  "counts a goods": `${count} → 临时盘点 → 新建|恢复? → ${counted()} → 完成|返回 → ${answered}`,
  "counts goods of one kind": `${count} → 全量盘点 → 单人盘点 → 新建|恢复? → 西药|中药饮片 → 确定 → ${counted()} → 完成|返回 → ${answered}`,
  "shares out a full count": `${count} → 全量盘点 → 多人盘点 → 删除子任务 → 任务名: 甲 → 负责人 → * → 完成`,
  "counts a share": `home → 库存 → 盘点 → 月末全盘|*全量盘点 → *已盘*种 → ${counted()} → 提交|返回 → yes`,
  "ends a shared count":
    "home → 库存 → 盘点 → 月末全盘|*全量盘点 → 终止盘点|查看汇总表并完成 → 完成盘点? → yes → 保持账面数量|全部盘点为0|生成重盘草稿 → yes → 继续提交?",
  "moves goods between clinics": `home → 库存 → 调拨 → 新建 → 调出|调入 → 确定 → 调入门店|调出门店 → * → ${found} → 调拨数量: ${counts} → 保存|完成 → 完成? → ${answered}`,
  "receives a delivery": `home → 库存 → 采购入库 → 新建 → 手动入库 → 供应商 → row * → 搜索添加 → ${search}: ${names} → row * → 入库数量: ${counts} → 进价/*: 0|9.9|15 → 保存 → 提交|返回 → ${answered}`,
  "sends goods back to the supplier": `home → 库存 → 采购入库 → row *已完成* → 退货 → 全选 → 下一步* → 退货数量: ${counts} → 提交审核|完成退货`,
  "hands goods to the staff": `home → 库存 → 领用 → 新建 → 领用出库 → 确定 → 领用人 → * → ${found} → 数量: ${counts} → 保存 → 提交 → ${answered}`,
  "takes goods back from the staff":
    "home → 库存 → 领用 → 新建 → 领用退回 → 确定 → row * → 选择退回药品 → 全选 → 提交退回* → yes",
  async "decides about an order"(phone) {
    await phone.follow("home → 库存 → 采购入库|出库|调拨|领用 → row *待*");
    // nobody sends what his sheet says isn't there
    const isShort = phone.texts.some((text) => text.startsWith("库存不足"));
    // `取消*` needs more text behind it, because `Phone.meant` leaves out the bare 取消 for patterns
    // with a star. `通过*` doesn't take 不通过, as a pattern must match from the start.
    await phone.follow(isShort ? "取消*|驳回*|不通过*|撤回*" : "确认*|取消*|驳回*|通过*|不通过*|撤回*|修改并确认*");
    // who says no has to tell why
    const title = ["确认结果", "审核结果"].find((text) => phone.shows(text));
    // The reason is typed only while no 确定 is offered. The optional 确定 in `answered` can then
    // confirm it.
    if (title && !phone.offers.some(({ text }) => text === "确定")) await phone.type(title, "数量不符");
    await phone.follow(answered);
  },
};
