/*
 * Issues goods to a department and then returns them, starting from the finished requisition.
 */
import { test } from "vitest";
import { App } from "./app";

test("a department takes goods, and gives them back", async () => {
  const app = await App.of("owner");
  await app.tap("暂不需要");
  await app.tap("库存");
  await app.tap("领用");
  await app.tapIcon("新建");
  await app.tap("确定");
  await app.tap("请选择");
  await app.tap("曾慕白");
  await app.tap("添加药品");
  await app.type("输入药品名称/条形码搜索", "氯雷他定");
  await app.tap("氯雷他定片");
  await app.tap("2");
  await app.tap("保存");
  await app.tap("提交");

  await app.tap("已完成");
  await app.tap("退回");
  await app.tap("氯雷他定片");
  // The 1 counts the medicines chosen, not the quantity 2 that was entered before.
  await app.tap("提交退回（1）");
  await app.see("已退回");
});
