/*
 * Plays one online consultation from the questionnaire to its end in a single client; the message
 * has to be sent while the consultation is still open.
 */
import { test } from "vitest";
import { App } from "./app";

test("a doctor reads the questionnaire, gives time, answers and ends an online consultation", async () => {
  const app = await App.of("doctor");
  for (const text of ["门诊", "网诊", "李婉清", "问诊单已填"]) await app.tap(text);
  await app.see("睡眠好、胃口好");
  await app.back();

  await app.tapIcon("更多功能");
  for (const text of ["赠送时长", "赠送2小时", "确认赠送2小时"]) await app.tap(text);
  // Minutes and seconds stay open because the time runs on. The 49 hours include the 2 just given.
  await app.see(/剩余49:\d\d:\d\d，含赠送2小时/);
  await app.type("输入消息", "药再吃两天");
  await app.tap("发送");
  await app.see("好的，我按您说的吃药");

  await app.tapIcon("更多功能");
  await app.tap("结束咨询");
  await app.see("结束本次咨询？");
  await app.tap("结束咨询");
  await app.see(/咨询结束，共会话\d+分钟/);
  await app.see("咨询已结束");
});
