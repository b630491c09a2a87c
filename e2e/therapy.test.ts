/*
 * Books a therapy for tomorrow at the front desk, lengthens it to an hour and finds it in the next
 * day's list.
 */
import { addDays, format } from "date-fns";
import { test } from "vitest";
import { App } from "./app";

test("the front desk books a therapy of an hour on the next day", async () => {
  const desk = await App.of("cashier");
  await desk.tap("挂号");
  await desk.tap("理疗预约");
  await desk.tapIcon("新建");
  await desk.tap("请选择患者");
  await desk.type("姓名、手机号、档案号", "林秀英");
  await desk.tap("林秀英");
  await desk.tap("理疗师");
  const tomorrow = addDays(new Date(), 1);
  // getDay counts from Sunday as 0, so the characters start with 日; a Wednesday, 3, gives 周三.
  await desk.tap(`${format(tomorrow, "MM-dd")} 周${"日一二三四五六"[tomorrow.getDay()]}`);
  await desk.tap("最早可约09:30");
  await desk.tapIcon("增加");
  await desk.see("60分钟");
  await desk.tap("10:00");
  // 60 minutes from 10:00 end at 11:00.
  await desk.see(/10:00 ~ 11:00/);
  await desk.tap("下一步");
  await desk.see(/10:00-11:00/);
  await desk.tap("完成预约");
  await desk.told("预约成功");
  await desk.tap("今天");
  // The list has to be moved on to the day of the booking.
  await desk.tap("明天");
  await desk.see("林秀英");
});
