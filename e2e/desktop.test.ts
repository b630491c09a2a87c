/*
 * Sells medicine with a mouse in phone frames of three widths, and checks the frame's size and
 * that the texts stay readable.
 */
import { expect, test } from "vitest";
import { App } from "./app";

test.each([390, 360, 800])("with a mouse, a cashier sells medicine on a phone %i wide", async (width) => {
  const app = await App.openOnDesktop(width);
  await app.signIn("cashier");
  const frame = await app.page.locator("#frame").boundingBox();
  // The height depends on the width; at 800 it is 852, which is 48 less than the window's 900.
  expect(frame).toMatchObject({ width, height: width === 360 ? 780 : width === 390 ? 844 : 852 });

  await app.tap("零售收费");
  await app.tap("添加收费项");
  await app.type("输入项目全称或拼音首字母", "amxl");
  await app.tap("阿莫西林胶囊");
  await app.tap("完成");
  await app.see("12.80");
  await app.tap("收费");
  await app.tap("现金");
  await app.tap("确认收款");
  await app.see("已收费");

  // readable texts, and as wide a page as the phone
  const price = app.text("阿莫西林胶囊");
  const size = await price.evaluate((element) => Number.parseFloat(getComputedStyle(element).fontSize));
  expect(size).toBeGreaterThanOrEqual(12);
  expect(size).toBeLessThanOrEqual(26);
});
