/*
 * Checks what users and crash reports get for various kinds of errors. One table runs the long and
 * the short text on the same samples, so it shows where they differ: the long one adds a title or
 * the JSON form, the short one reads a native message.
 */
import { expect, test } from "vitest";
import { KIVDeviceLoginError, KIVError } from "@/common-base-module/errors";
import { KIVApiError, KIVNetworkError, KIVNetworkTimeoutError } from "@/net/api-errors";
import { errorSummary, errorToBuglyReportStr, errorToStr } from "./error-text";

const refused = (code: number) => new KIVApiError(code, "库存不足<br/>请核对", {}, "u", "GET");
const offline = new KIVNetworkError("", new Error("refused"), "u", "GET");
const timeout = new KIVNetworkTimeoutError(undefined, "u", "GET");
const nativeFailure = { domain: "NativeInvocation", code: 1, userInfo: { message: "没有权限" } };
/**
 * A real parse failure is used because the code recognises it by the word JSON in the engine's own
 * message.
 */
const foreignPage = (() => {
  try {
    return JSON.parse("<html>");
  } catch (error) {
    return error;
  }
})();
/**
 * `JSON.stringify` throws for this object, so both texts fall back to `String`.
 */
const circular: { self?: object } = {};
circular.self = circular;

test.each([
  [refused(400), "异常提醒-库存不足\n请核对", "库存不足<br/>请核对"],
  [refused(500), "异常提示-库存不足\n请核对", "库存不足<br/>请核对"],
  [refused(404), "404-库存不足\n请核对", "库存不足<br/>请核对"],
  [offline, "网络错误", "网络错误"],
  [new KIVNetworkError("服务器未响应", undefined, "u", "GET"), "服务器未响应", "服务器未响应"],
  [new KIVError(timeout), "网络超时", "网络超时"],
  [new KIVError(new KIVDeviceLoginError(offline, "u", "GET")), "网络错误", "网络错误"],
  [new TypeError("x is undefined"), "操作未完成，请重试", "操作未完成，请重试"],
  [new DOMException("x", "AbortError"), "AbortError:x", "AbortError:x"],
  [new Error("执行单不存在"), "执行单不存在", "执行单不存在"],
  // a public network that wants the user to sign in to it answers with its own page
  [foreignPage, "网络错误", "网络错误"],
  [new TypeError("Failed to fetch dynamically imported module: u"), "网络错误", "网络错误"],
  ["失败", '失败"失败"', "失败"],
  [nativeFailure, `[object Object]${JSON.stringify(nativeFailure)}`, "没有权限"],
  [circular, "[object Object]", "[object Object]"],
  [undefined, "操作未完成，请重试", "操作未完成，请重试"],
])("the user reads of %s", (error, text, summary) => {
  expect(errorToStr(error)).toBe(text);
  expect(errorSummary(error)).toBe(summary);
});

test("crash reports contain the request that failed", () => {
  // Here only `KIVError` is unwrapped. The device login error is kept, because its URL and method
  // are part of the report, while the texts for users unwrap it too and come down to the network
  // error inside.
  expect(errorToBuglyReportStr(new KIVError(new KIVDeviceLoginError(offline, "u", "m")))).toBe(
    "网络错误- 设备注册失败:url:u, method = m",
  );
  expect(errorToBuglyReportStr(offline)).toBe(`网络错误-${offline.message}`);
  expect(errorToBuglyReportStr(timeout)).toBe(`网络超时- ${timeout.message}`);
  expect(errorToBuglyReportStr(new TypeError("x is undefined"))).toBe("TypeError:x is undefined");
  expect(errorToBuglyReportStr(refused(500))).toMatch(/^KIVApiError:code:500/);
});
