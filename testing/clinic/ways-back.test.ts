/*
 * Checks that an open page catches up once the phone was put aside. In one story the change
 * happens behind the open page, in the other the page is opened afterwards, and sameSheet demands
 * equal sheets from the two. The person with the open page has to act last, because the last phone
 * is the one compared.
 */
import { test } from "vitest";
import { sameSheet } from "./story";

// Nobody is told of these changes. Whoever comes back to an open page sees them all the same.

const amlodipine = "manager: 库存 → 药品/物资 → 苯磺酸氨氯地平片";
const price = `${amlodipine} → 改价 → 零售价: 14 → 保存`;
const size = `${amlodipine} → 基本信息 → 制剂数量: 14 → 保存 → 修改`;
const bill = "cashier: 收费 → 孙国强";
const sale = "cashier: 零售收费 → 添加收费项 → 西药 → 苯磺酸氨氯地平片 → 完成";

test.each([
  ["a bill follows a new price", bill, price],
  ["a bill follows a corrected box", bill, size],
  ["a sale follows a new price", sale, price],
  ["a sale follows a corrected box", sale, size],
  ["a finished visit follows a corrected box", "doctor: 门诊 → 孙国强", size],
  [
    "what is to do with the stock goes down when a colleague has done it",
    "stockKeeper: 库存",
    "manager: 库存 → 采购入库 → row *待确认* → 确认入库 → 确定?",
  ],
  [
    "a patient's file has the number that a colleague has written down",
    "cashier: 收费 → 何美玲 → 患者",
    "cashier2: 收费 → 何美玲 → 患者 → 编辑资料 → 手机号: 13911112222 → 保存",
  ],
])("%s", async (_, page, change) => {
  // The name before the first colon finds the same phone again: `cashier: 收费 → …` gives `cashier
  // goes on: …`.
  const [name] = page.split(":");
  await sameSheet([page, change, `${name} goes on: the phone is put aside`], [change, page])();
});

test("a question that is open when the phone is put aside can still be answered", () =>
  sameSheet(
    [`${bill} → 更多 → 关闭收费单`, "cashier goes on: the phone is put aside → 确认"],
    [`${bill} → 更多 → 关闭收费单 → 确认`],
  )());

test("a line that is open keeps nobody from seeing that a colleague has taken the money", () =>
  sameSheet(
    [
      `${bill} → 苯磺酸氨氯地平片的数量和价格`,
      "cashier2: 收费 → 孙国强 → 收费 → 现金 → 确认收款",
      "cashier goes on: the phone is put aside",
    ],
    [`${bill} → 收费 → 现金 → 确认收款`],
  )());

// The expected story has no price change at all: while the line is open, the sheet stays as it
// was.
test("a line that is open when the phone is put aside stays open", () =>
  sameSheet(
    [`${bill} → 苯磺酸氨氯地平片的数量和价格`, price, "cashier goes on: the phone is put aside"],
    [`${bill} → 苯磺酸氨氯地平片的数量和价格`],
  )());
