/*
 * Builds up one visit with four kinds of prescription, each added, filled in and closed before the
 * next. The summary line or price shown after each one proves that the entries were taken over.
 */
import { test } from "vitest";
import { App } from "./app";

test("a doctor prescribes medicines, an infusion, herbs and needling, and ends the visit", async () => {
  const app = await App.of("travellingDoctor");
  await app.tap("门诊");
  await app.tap("待诊");
  await app.writeRecord("主诉", "乏力3天");
  await app.writeRecord("诊断", "气虚证");

  await app.tap("添加");
  await app.tap("西药处方");
  // Medicines are searched by the first letters of their pinyin, here amxl for 阿莫西林.
  await app.addMedicine("amxl", "阿莫西林胶囊");
  await app.tap("口服");
  await app.tap("每天3次");
  await app.fillBox("每次用量", "2");
  await app.fillBox("天数", "5");
  // The line is put together from the usage, the frequency, the dose and the days entered above.
  await app.see("口服，每天3次，每次2粒，5天");
  await app.tap("完成");

  await app.tap("添加");
  await app.tap("输注处方");
  await app.addMedicine("ptt", "5%葡萄糖注射液");
  // the quantity is calculated from the days
  await app.fillBox("天数", "2");
  await app.fillBox("每次用量", "250");
  await app.tap("完成");
  await app.see("静脉滴注，每天1次，2天，60滴/分钟");

  await app.tap("添加");
  await app.tap("中药处方");
  await app.addMedicine("hq", "黄芪");
  await app.fillBox("", "15");
  await app.addMedicine("dg", "当归");
  await app.fillBox("", "10");
  await app.see("共2味，¥3.4");
  await app.tap("完成");
  // including the registration fee
  await app.see("46.20");

  await app.tap("添加");
  await app.tap("外治处方");
  await app.tap("针刺");
  await app.tap("毫针");
  await app.type("输入针刺名或拼音码", "zc");
  await app.tap("针刺治疗");
  await app.fillBox("次数", "3");
  await app.tap("1日1次");
  await app.type("输入穴位名或拼音码", "hg");
  await app.tap("合谷");
  await app.see("添加穴位");
  await app.tap("完成");
  // The one point that was added counts as two.
  await app.see("2穴，共3次，1日1次");

  await app.tap("完成接诊");
  // Ending the visit asks for a confirmation first.
  await app.tap("确定");
  await app.told("接诊完成");
});
