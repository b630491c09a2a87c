/*
 * Covers two lists of the nurse: the search for a patient's sheets, and the therapy appointments,
 * where a checked-in one gets a treatment sheet.
 */
import { test } from "vitest";
import { App } from "./app";

test("a nurse finds a patient's sheets by name, and writes one for a therapist's appointment", async () => {
  const app = await App.of("nurse");
  await app.tap("护士站");
  await app.see("待执行");
  await app.tapIcon("姓名/手机/项目/诊号");
  await app.type("姓名/手机/项目/诊号", "何美玲");
  await app.see("针刺治疗");
  await app.back();
  await app.tapIcon("理疗预约");
  await app.tap("已签到");
  await app.tap("开单");
  await app.tap("添加项目");
  await app.tap("治疗理疗");
  await app.tap("推拿治疗");
  await app.tap("完成");
  await app.see("诊疗项目");
  // The first 完成 closed the choice of items, this one submits the sheet.
  await app.tap("完成");
  await app.told("开单成功");
});
