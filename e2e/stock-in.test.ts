/*
 * Stocks in goods by their barcode and returns the whole delivery to the supplier. The return
 * builds on the order made before, so quantity and price must come back from there.
 */
import { test } from "vitest";
import { App } from "./app";

test("scanned goods are stocked in, and go back to the supplier", async () => {
  const app = await App.of("stockKeeper");
  const enter = async (fromLast: number, keys: string) => {
    // Counts the inputs from the end: 3 is the third last.
    await app.press(app.page.locator("input").nth(-fromLast));
    // "8.5" becomes the keys 8, ., 5 and 确认.
    for (const key of [...keys, "确认"]) await app.tap(key);
  };
  await app.tap("扫码入库");
  await app.type("输入编码", "2000000000015");
  await app.tap("确定");
  await app.see("阿莫西林胶囊");
  await enter(3, "12");
  await enter(2, "8.5");
  await app.tap("保存");
  await app.tap("供应商");
  await app.tap("安和医疗器械");
  await app.tap("提交");
  await app.told("创建成功");

  await app.tap("库存");
  await app.tap("采购入库");
  await app.tapIcon("新建");
  await app.tap("退货出库");
  await app.see("选择入库单");
  await app.tap("安和医疗器械");
  await app.tap("选择退货药品");
  await app.see("可退12盒");
  await app.press(app.page.getByLabel("退货药品").last());
  await app.tap("下一步（1）");
  await app.tap("完成退货");
  // 12 boxes at 8.50 make 102.00, negative as they leave.
  await app.tap("−¥102.00");
  await app.see("出库药品");
});
