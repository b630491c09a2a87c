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
])("%s", async (_, page, change) => {
  const [name] = page.split(":");
  await sameSheet([page, change, `${name} goes on: the phone is put aside`], [change, page])();
});
