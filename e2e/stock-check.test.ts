/*
 * Makes an unplanned stock count, enters it once in vain and once for good, and books it.
 */
import { test } from "vitest";
import { App } from "./app";

test("a count counts once it is confirmed, and is booked", async () => {
  const app = await App.of("owner");
  await app.tap("暂不需要");
  await app.tap("库存");
  await app.tap("盘点");
  await app.tapIcon("新建");
  await app.tap("临时盘点");
  // The first round closes the entry without saving, so the request to add goods must come back.
  // The second saves.
  for (const end of [() => app.tapIcon("关闭"), () => app.tap("保存")]) {
    await app.see("请添加盘点药品");
    await app.tap("输入添加");
    await app.type("输入药品名称/条形码搜索", "蒙脱石");
    await app.tap("蒙脱石散");
    await app.tap("9");
    await end();
  }
  await app.see("9盒");
  await app.tap("完成");
  await app.see("已完成");
  await app.see(/^共 1 条盘点单/);
});
