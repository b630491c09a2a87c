/*
 * Writes off damaged goods in two sittings: the entry is left halfway, then taken up from the
 * drafts and finished.
 */
import { test } from "vitest";
import { App } from "./app";

test("a loss is begun, kept as a draft, and written off", async () => {
  const app = await App.of("owner");
  await app.tap("暂不需要");
  await app.tap("库存");
  await app.tap("出库");
  await app.tapIcon("新建");
  await app.tap("报损出库");
  await app.tap("确定");
  await app.tap("添加药品");
  await app.type("输入药品名称/条形码搜索", "氯雷他定");
  await app.tap("氯雷他定片");
  await app.tap("2");
  await app.tap("保存");
  await app.see("2盒");
  await app.back();
  // Going back asks what to do with the entry; this keeps it.
  await app.tap("保存");

  await app.tap("草稿");
  await app.tap("完成");
  await app.see("已出库");
  await app.see(/^共 1 条出库单，数量 2，/);
});
