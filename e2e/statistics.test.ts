/*
 * Goes through the income reports, changing period, fee and recorder filters and checking that the
 * figures' captions follow.
 */
import { test } from "vitest";
import { App } from "./app";

test("a manager sees what the clinic has earned, from whom and for what", async () => {
  const app = await App.of("manager");
  await app.tap("统计");
  await app.see("林知远");
  await app.tap("费用类型");
  await app.see("挂号费");
  await app.tap("今天");
  await app.tap("本月");
  await app.tap("不含挂号费");
  await app.tap("确定");
  await app.see("本月，不含挂号费");

  await app.tap("门店概况");
  await app.tap("业绩收入");
  // the period chosen before
  await app.tap("本月");
  await app.tap("今年");
  await app.tap("代录人");
  await app.tap("全部代录人");
  await app.tap("赵雨桐");
  await app.tap("确定");
  await app.see("赵雨桐（代录）");
  // The filter's label joins the chosen period and person.
  await app.tap("今年，赵雨桐");
  await app.tap("重置");
  // Without the filter the recorder's own line has to go.
  await app.text("赵雨桐（代录）").waitFor({ state: "detached" });
});
