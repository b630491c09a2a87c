/*
 * Checks, through `callModule`, how the host answers what a browser can't or mustn't do. Refusals
 * have to reach both the caller, as an error, and the user, as a notice.
 */
import { expect, test } from "vitest";
import { notices } from "./notices";
import { callModule } from "./table";

test.each([
  ["WxApi", "share"],
  ["WxApi", "auth"],
  ["WxApi", "launchMiniProgram"],
  ["Alipay", "pay"],
  ["MixInvokeMethod", "install"],
])("%s.%s can't be done here: it rejects, and the screen says why", async (module, method) => {
  // The cases share one journal, so only the increase counts.
  const before = notices.entries.length;
  // If the call resolved instead, `refusal` would hold its result and the comparison of messages
  // would fail.
  const refusal: Error = await callModule(module, method).catch((error) => error);
  expect(notices.entries.length).toBe(before + 1);
  expect(notices.entries[0]?.entry).toBe(refusal.message);
});

test("a payment that wasn't made isn't reported as paid", async () => {
  expect(await callModule("WxApi", "pay", { prepayId: "1" })).toBe(-1);
});

test("addresses that could run code or read files aren't opened", async () => {
  // "no address" can't be parsed, so its scheme is "", which isn't in the list.
  for (const url of ["javascript:alert(1)", "file:///etc/passwd", "no address"]) {
    expect(await callModule("UrlLauncher", "canLaunch", { url })).toBe(false);
    await expect(callModule("UrlLauncher", "launch", { url })).rejects.toThrow("无法打开");
  }
  await expect(callModule("MixInvokeMethod", "launch", { url: "tel:120" })).rejects.toThrow("无法打开");
});

test("calling an unknown module or method fails with an error that names it", async () => {
  // Every object inherits a `toString`, so a plain lookup would find and call it.
  await expect(callModule("WxApi", "toString")).rejects.toThrow('"toString" of a module "WxApi"');
  await expect(callModule("Fax", "send")).rejects.toThrow('"send" of a module "Fax"');
});
