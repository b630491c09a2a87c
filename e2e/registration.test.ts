/*
 * Covers the two ways of the front desk to a registration: a paid one for today, which must reach
 * the doctor's queue, and an appointment on the board, which is cancelled again. In the first,
 * desk and doctor are separate clients that meet only through the service.
 */
import { test } from "vitest";
import { App } from "./app";

test("the front desk registers a patient, takes the fee, and the doctor finds her in the queue", async () => {
  const desk = await App.of("cashier");
  await desk.tap("挂号");
  await desk.tapIcon("新建");
  await desk.tap("请选择患者");
  await desk.type("姓名、手机号、档案号", "林秀英");
  await desk.tap("林秀英");
  await desk.see("新增挂号");
  // Opens the choice of department, then doctor.
  await desk.tap("不指定医生");
  await desk.tap("中医科");
  await desk.tap("林知远");
  await desk.see("普通门诊");
  await desk.tap("完成");
  await desk.tap("现金");
  await desk.tap("确认收款");
  await desk.told("挂号成功");
  await desk.tap("知道了");

  const doctor = await App.of("doctor");
  await doctor.tap("门诊");
  await doctor.see("林秀英");
});

test("an appointment is booked and cancelled on the board of the doctors' days", async () => {
  const desk = await App.of("cashier");
  await desk.tap("挂号");
  await desk.tapIcon("看板");
  await desk.see("针灸推拿科");
  await desk.tapIcon("后一页");
  await desk.see("明天");
  // The free number 07 brings its half day along, so no time has to be chosen.
  await desk.tap("07");
  await desk.see("上午 08:30 ~ 12:00 07号");
  await desk.tap("请选择患者");
  await desk.type("姓名、手机号、档案号", "单雨欣");
  await desk.tap("单雨欣");
  await desk.tap("完成");
  await desk.told("预约成功");
  await desk.tap("知道了");
  await desk.see("待签2");

  await desk.tap("单雨欣");
  await desk.tap("退号");
  await desk.see("确认退号？");
  // The first 退号 asked, this one confirms.
  await desk.tap("退号");
  await desk.see("已退号");
});
