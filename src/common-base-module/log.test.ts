/*
 * Checks which lines `LogUtils` keeps and how `maskSecrets` hides values in a body and its
 * addresses.
 */
import { afterEach, expect, test } from "vitest";
import { LogLevel, LogUtils } from "./log";
import { maskSecrets } from "./mask";

// Level, switch and lines are static and would carry over into the next test. Leaving out the
// second argument switches keeping off.
afterEach(() => {
  LogUtils.setLogLevel(LogLevel.WARNING);
  LogUtils.clearAllLogs();
});

test("keeps lines of the set level and above, as long as keeping is switched on", () => {
  LogUtils.setLogLevel(LogLevel.WARNING, true);
  LogUtils.d("debug");
  LogUtils.i("info");
  LogUtils.w("App.start param = ", { a: 1 });
  const circular: any = {};
  // `JSON.stringify` throws on this, and the line must still be written, with `String` as the
  // fallback.
  circular.self = circular;
  LogUtils.e("failed", new Error("offline"), circular);
  expect(LogUtils.allLogs).toHaveLength(2);
  // Two spaces, because the text ends with one and `join` adds another.
  expect(LogUtils.dumpLogs()).toMatch(/App.start param = {2}\{"a":1\}\n.*failed Error: offline/);

  LogUtils.setLogLevel(LogLevel.DEBUG);
  LogUtils.e("not kept");
  expect(LogUtils.allLogs).toHaveLength(2);
  LogUtils.clearAllLogs();
  expect(LogUtils.dumpLogs()).toBe("");
});

test("masks secrets wherever they stand and leaves the rest", () => {
  const created = new Date();
  // `hasPassword` stays because it is neither text nor number, `signDate` because "sign" counts
  // only at the end of a name.
  const body = {
    mobile: "13800000000",
    password: "p",
    verifyCode: 1234,
    data: [{ token: "t", hasPassword: true, created, signature: "", signDate: "3月" }],
    url: "https://oss/x.png?token=abc&w=1",
  };
  expect(maskSecrets(body)).toEqual({
    mobile: "13800000000",
    password: "***",
    verifyCode: "***",
    data: [{ token: "***", hasPassword: true, created, signature: "", signDate: "3月" }],
    url: "https://oss/x.png?token=***&w=1",
  });
  expect(body.password).toBe("p");
  expect(maskSecrets({ "x-app-token": "t", sign: "s", ts: "1" })).toEqual({
    "x-app-token": "***",
    sign: "***",
    ts: "1",
  });
});
