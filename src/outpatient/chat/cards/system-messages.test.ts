/*
 * Checks the two lines that contain a duration: minutes are rounded up, so 3910 seconds read
 * 1小时6分钟, whole hours drop the minutes, and a missing or negative span leaves the place empty.
 */
import { expect, test } from "vitest";
import { ConsultationFinishMessage, ConversionStartMessage } from "./system-messages";

test.each([
  [1.5, "1小时30分钟"],
  [0.5, "30分钟"],
  [undefined, ""],
])("a refund after %s hours reads %s", (refundTime, text) => {
  expect(new ConversionStartMessage({ refundTime }).text).toBe(`咨询开始，${text}无回复将自动退款`);
});

test.each([
  [65 * 60 + 10, "1小时6分钟"],
  [2 * 3600 - 20, "2小时"],
  [5, "1分钟"],
  [-5, ""],
  [undefined, ""],
])("a consultation of %s seconds reads %s", (seconds, text) => {
  // The end is the epoch, so the start lies the given seconds before it, or after it for -5.
  const consultationCreateTime = seconds === undefined ? undefined : new Date(-seconds * 1000);
  const { text: line } = new ConsultationFinishMessage({ createdAt: new Date(0), consultationCreateTime });
  expect(line).toBe(`咨询结束，共会话${text}`);
});
