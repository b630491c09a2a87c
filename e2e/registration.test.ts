import { inject, test } from "vitest";
import { App } from "./app";

test("the front desk registers a patient, takes the fee, and the doctor finds her in the queue", async () => {
  const desk = await App.open();
  await desk.signIn("cashier");
  await desk.page.goto(`${inject("address")}?action=${encodeURIComponent("kiv://registration/detail")}`);
  await desk.tap("请选择患者");
  await desk.type("姓名、手机号、档案号", "林秀英");
  await desk.tap("林秀英");
  await desk.see("新建挂号");
  await desk.tap("不指定医生");
  await desk.tap("中医科");
  await desk.tap("林知远");
  await desk.see("普通门诊");
  await desk.tap("完成");
  await desk.tap("现金");
  await desk.tap("确认收款");
  await desk.see("挂号成功");
  await desk.tap("知道了");

  const doctor = await App.open();
  await doctor.signIn("doctor");
  await doctor.tap("门诊");
  await doctor.see("林秀英");
});
