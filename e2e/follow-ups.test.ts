/*
 * Completes one follow-up and stops another, then looks for both in the list of those that are
 * done. The order matters, as the final checks rely on both.
 */
import { test } from "vitest";
import { App } from "./app";

test("a doctor carries out a follow-up and finds it among those that are done; another one is stopped", async () => {
  const app = await App.of("doctor");
  await app.tap("随访");
  await app.tap("孙国强");
  await app.tapIcon("随访方式");
  await app.tap("电话随访");
  await app.tapIcon("随访结果");
  await app.tap("选择模板");
  await app.tap("血压达标");
  await app.tap("完成");
  await app.see("近一周血压控制达标");
  await app.tapIcon("通知成员");
  await app.tap("赵雨桐");
  // The label counts the chosen members, so this exact text also proves that just one is chosen.
  await app.tap("确定(1)");
  await app.see("赵雨桐");
  await app.tap("完成");
  await app.text("完成").waitFor({ state: "detached" });
  await app.back();
  await app.text("孙国强").waitFor({ state: "detached" });

  await app.tap("郑浩然");
  await app.tap("终止");
  await app.tap("联系不上患者");
  await app.tap("确定");
  await app.text("终止").waitFor({ state: "detached" });
  await app.back();
  await app.tap("已随访");
  await app.see("孙国强");
  await app.see("已终止");
});
