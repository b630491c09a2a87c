/*
 * Sends goods out to another clinic and confirms the arrival of a transfer that was already under
 * way. Both are found in the same list of transfers.
 */
import { test } from "vitest";
import { App } from "./app";

test("goods are sent to another clinic, and those of the head office are received", async () => {
  const app = await App.of("stockKeeper");
  await app.tap("库存");
  await app.tap("调拨");
  await app.tapIcon("新建");
  await app.tap("确定");
  await app.tap("请选择");
  await app.tap("湖滨诊所");
  await app.tap("添加药品");
  await app.type("输入药品名称/条形码搜索", "氯雷他定");
  await app.tap("氯雷他定片");
  await app.tap("2");
  await app.see("¥15.40");
  await app.tap("确认");
  await app.tap("完成");
  await app.see("新增调拨-从本店调出");
  await app.tap("完成");
  await app.see(/^共 \d+ 条调拨单/);
  // The list must show the same amount as the entry did.
  await app.see("¥15.40");

  await app.tapIcon("DB000007");
  await app.tap("确认入库");
  await app.tap("确定");
  await app.see(/^共 \d+ 条调拨单/);
  // Opened again to see who confirmed it.
  await app.tapIcon("DB000007");
  await app.see("周建国 确认入库");
});
