/*
 * Follows a stock keeper through the expiry warnings, the search among all goods and the
 * restocking page. The expected counts, such as 2 and 5 warnings, rest on the example data.
 */
import { test } from "vitest";
import { App } from "./app";

test("a stock keeper sees what expires soon, and finds a medicine among all goods", async () => {
  const app = await App.of("stockKeeper");
  await app.tap("库存");
  await app.see("采购入库");
  await app.tap("效期预警");
  await app.see("对乙酰氨基酚片");
  await app.back();

  await app.tap("药品/物资");
  await app.see(/^共 \d+ 种药品\/物资可售/);
  await app.type("名称/条形码", "蒙脱石散");
  await app.see(/^共 1 种药品\/物资可售/);
});

test("what runs out can be bought anew at the mall", async () => {
  const app = await App.of("stockKeeper");
  await app.tap("库存");
  await app.tap("预警补货");
  await app.see("库存预警(2)");
  await app.see(/^商城价 ¥/);
  await app.see(/享9.5折$/);
  await app.tap("效期预警(5)");
  await app.tap("对乙酰氨基酚片");
  await app.tap("全部");
  await app.tap("中成药");
  await app.tap("确定");
  // Fewer than the 5 from before, but not none: the filter must have dropped something and kept
  // something.
  await app.see(/^效期预警\([1-4]\)$/);
});
