/*
 * Takes a nurse from a scanned visit number to its treatment sheet, records two more inhalations
 * and looks for them in the history.
 */
import { format } from "date-fns";
import { test } from "vitest";
import { App } from "./app";

test("a nurse scans a visit's number, gives an inhalation twice, and finds it in the history", async () => {
  const app = await App.of("nurse");
  await app.tapIcon("扫码");
  // The number is today's date followed by 0002.
  await app.type("输入编码", `${format(new Date(), "yyyyMMdd")}0002`);
  await app.tap("确定");
  await app.see("单雨欣");
  await app.tap("执行单");
  await app.see("已执行1/6次");
  await app.tap("执行");
  await app.tap("执行项目");
  await app.type("数量", "2");
  await app.tap("确认");
  await app.tap("确定");
  await app.see("赵雨桐");
  await app.tap("确认执行");
  // One was done before and 2 were entered, so 3 of 6.
  await app.see("已执行3/6次");
  await app.tapIcon("更多");
  await app.tap("执行历史");
  await app.see("雾化15分钟，配合良好");
});
