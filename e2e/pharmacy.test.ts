/*
 * Hands out a patient's medicine and takes part of it back, with the sheet's state as the proof of
 * each step.
 */
import { test } from "vitest";
import { App } from "./app";

test("a patient gets his medicine at the pharmacy's counter, and brings some of it back", async () => {
  const app = await App.of("pharmacist");
  await app.tap("药房");
  await app.tap("陈一诺");
  await app.see("蒙脱石散");
  await app.tap("发药");
  await app.see("已发药");

  await app.tap("退药");
  await app.see("选择退药项目");
  await app.tap("蒙脱石散");
  // Just one comes back, hence 部分退药 at the end.
  await app.type("数量", "1");
  await app.tap("确认");
  await app.tap("退药");
  await app.see("确定退药吗？");
  await app.tap("退药");
  await app.see("部分退药");
});
