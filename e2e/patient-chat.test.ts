/*
 * Has the front desk chat with a patient, then book the appointment that the patient asked for in
 * the same conversation.
 */
import { test } from "vitest";
import { App } from "./app";

test("the front desk answers a patient, withdraws the answer and accepts the appointment asked for", async () => {
  const app = await App.of("cashier");
  await app.tap("患者沟通");
  await app.tap("张伟");
  await app.type("输入消息", "请带上在吃的药");
  await app.tap("发送");
  await app.see("好的，我按您说的吃药");
  // Held for 700 ms, since a long press brings up 撤回.
  await app.text("请带上在吃的药").click({ delay: 700 });
  await app.tap("撤回");
  await app.see("你撤回了一条消息");

  await app.tap("快速挂号");
  await app.tap("完成");
  await app.told("预约成功");
  await app.text("预约申请").waitFor({ state: "detached" });
});
