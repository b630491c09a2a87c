import { test } from "vitest";
import { App } from "./app";

test("a manager sees what the clinic has earned, from whom and for what", async () => {
  const app = await App.open();
  await app.signIn("manager");
  await app.tap("统计");
  await app.see("林知远");
  await app.tap("费用类型");
  await app.see("挂号费");
  await app.tap("本月");
  await app.tap("不计入收入");
  await app.tap("确定");
  await app.see("不含挂号费");
});
