/*
 * Takes a cashier through bills, refunds, counter sales, prepaid cards and delivery, and checks
 * the amounts on the screen. Each test opens its own phone with `App.of` and works by visible
 * texts, so the amounts depend on the example data of the service. `see` checks what stays on the
 * screen, `told` what appears only briefly.
 */
import { expect, test } from "vitest";
import { App } from "./app";

test("a cashier opens a visit's bill, and the patient doesn't want all that was ordered", async () => {
  const app = await App.of("cashier");
  await app.tap("收费");
  await app.tap("何美玲");
  await app.see("银卡会员折扣");
  await app.see("490.83");

  // Tapping a chosen item takes it off the bill: 490.83 less 380.00 is 110.83.
  await app.tap("针刺治疗");
  await app.see("110.83");
  await app.tap("改剂数");
  await app.tap("3");
  await app.tap("确定");
  await app.see("8味，3剂");
  await app.see("56.07");

  await app.back();
  await app.see("确认退出编辑吗？");
  await app.tap("确认");
  await app.see("欠费");
});

test("a patient pays by the code on his phone, and gets back what wasn't done", async () => {
  const app = await App.of("cashier");
  await app.tap("收费");
  await app.tap("孙国强");
  await app.see("161.32");
  await app.tap("收费");
  await app.tap("扫码支付");
  await app.tap("确认收款");
  await app.type("输入编码", "1234567890123456");
  await app.tap("确定");
  await app.told("请付款人在手机上确认支付");
  // Finds the message even if it has already gone, as the texts are collected from the last tap
  // on, which was before both messages.
  await app.told("收费成功");
  await app.see("已收费");

  await app.tap("退费");
  await app.see("选择退费项目");
  await app.tap("血糖测定");
  // The amount is the value of an input, which `see` can't find as text, so it is polled.
  await expect.poll(() => app.page.getByPlaceholder("0.00").last().inputValue()).toBe("8.00");
  await app.tap("退费");
  await app.tap("确认退费");
  await app.told("退费成功");
  await app.see("部分退费");
});

test("a cashier sells medicine over the counter", async () => {
  const app = await App.of("cashier");
  await app.tap("零售收费");
  await app.tap("添加收费项");
  await app.type("输入项目全称或拼音首字母", "amxl");
  await app.tap("阿莫西林胶囊");
  await app.tap("完成");
  await app.see("12.80");
  await app.tap("中药处方");
  await app.type("输入药品首字母", "hq");
  await app.tap("黄芪");
  // Keys go to whatever has the focus, so typing must wait for the input.
  await app.page.locator("input:not([placeholder]):focus").waitFor();
  await app.page.keyboard.type("15");
  await app.tap("确认");
  await app.tap("完成");
  await app.see("1味，1剂");

  await app.tap("收费");
  await app.tap("现金");
  await app.tap("确认收款");
  await app.see("已收费");
  await app.tap("收费记录");
  await app.see("实收");
});

test("a friend's prepaid card pays for a treatment", async () => {
  const app = await App.of("cashier");
  await app.tap("收费");
  await app.tap("何美玲");
  await app.see("490.83");
  await app.tap("卡项抵扣");
  await app.tap("使用其他人的卡项");
  await app.type("请输入其他持卡人完整手机号", "13900000001");
  await app.tap("针灸调理次卡");
  await app.tap("确定");
  await app.see("孙国强的卡");
  // The card takes off 400.00, yet the total falls by 380.00, as it does without the treatment in
  // the first test.
  await app.see("−400.00");
  await app.tap("确定");
  await app.see("110.83");
});

test("a cashier gives a price, has the herbs decocted and sends them to the patient", async () => {
  const app = await App.of("cashier");
  await app.tap("收费");
  await app.tap("何美玲");
  await app.tap("议价");
  await app.page.getByLabel("酸枣仁总价").locator("input").fill("30");
  await app.tap("保存");
  await app.see("96.22");

  await app.tapIcon("更多");
  await app.tap("加工中药");
  await app.tap("人工煎药");
  await app.see("52.50");
  await app.tap("保存");
  await app.see("人工煎药，共21袋");

  await app.tapIcon("更多");
  await app.tap("快递药品");
  await app.tap("选择收货地址");
  await app.tap("新建");
  await app.tap("选择省、市、区");
  await app.tap("确定");
  await app.type("如道路、门牌号、小区、楼栋号等", "江畔路18号");
  await app.tap("保存");
  await app.press(app.page.getByText(/江畔路18号/).last());
  await app.tap("选择快递公司");
  await app.tap("飞燕速运");
  const fee = app.page.getByLabel("快递费金额").locator("input");
  // Waits for the proposed fee first, so that it can't arrive later and replace the 8.5.
  await expect.poll(() => fee.inputValue()).toBe("12.00");
  await fee.fill("8.5");
  await app.tap("保存");
  await app.see(/飞燕速运，.*江畔路18号/);
  await app.text("8.50").waitFor();
});
