/*
 * Checks that body alone decides the kind of payment parameters: null or absent gives
 * WXThirdPartyPayParam, even beside other members, and other values give AliPayThirdPartyPayParam.
 */
import { expect, test } from "vitest";
import { AliPayThirdPartyPayParam, toPayParams, WXThirdPartyPayParam } from "./pay-channels";

test.each([
  [{ body: "order", prepayId: "1" }, AliPayThirdPartyPayParam],
  [{ prepayId: "1", sign: "s" }, WXThirdPartyPayParam],
  [{ prepayId: "1", body: null }, WXThirdPartyPayParam],
])("the parameters %o are of their own kind", (json, kind) => {
  expect(toPayParams(json)).toBeInstanceOf(kind);
});

test("missing parameters stay undefined", () => {
  expect(toPayParams(null)).toBeUndefined();
});
