/*
 * Checks how the user center loads, keeps and drops the settings of a clinic. Every test starts
 * signed in as the manager, then `answer` sets which paths succeed from then on; `answer({})`
 * makes all loads fail. The tests then compare what a load returns with what stays readable
 * without waiting.
 */
import { signInAs, signOut } from "@testing/sign-in";
import { answerHttp, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { RegionConst } from "@/data/shebao/region-const";
import language from "@/language/config";
import { Clinic } from "./clinic";
import { HisType } from "./clinic-codes";
import { userCenter } from "./user-center";

/** Answers requests by the end of their path, and refuses all others. */
const answer = (replies: Record<string, unknown>) => {
  const asked: string[] = [];
  answerHttp(({ url }) => {
    // The device's login is always answered, or no other request could be expected to succeed.
    const path = Object.keys({ ...replies, deviceLogin: {} }).find((end) => new URL(url).pathname.endsWith(end));
    // Refused requests are recorded too, as their `path` is undefined.
    if (path !== "deviceLogin") asked.push(url);
    return path ? { text: JSON.stringify({ data: replies[path] }) } : { ok: false, status: 500 };
  });
  return asked;
};

beforeEach(async () => {
  resetHost();
  await signInAs("manager");
});
afterEach(signOut);

test("a clinic's settings are kept in memory until a reload fails, which leaves none", async () => {
  const asked = answer({ "current/config": { medicineInTaxRat: 13 } });
  const config = await userCenter.getClinicConfig();
  expect(config?.medicineInTaxRat).toBe(13);
  expect(await userCenter.getClinicConfig()).toBe(config);
  expect(asked).toHaveLength(1);
  answer({});
  // False skips the kept value, and the failed load then overwrites it with undefined.
  expect(await userCenter.getClinicConfig(false)).toBeUndefined();
  expect(userCenter.clinicConfig).toBeUndefined();
});

test("the chain's currency sets the language; a failed load changes nothing", async () => {
  const price = () => language.t("¥");
  answer({ property: { chainBasic: { currencyType: 1, isEnableRegUpgrade: 1 } } });
  await userCenter.getClinicChainBasicConfig();
  expect([price(), userCenter.isAllowedRegUpgrade, userCenter.enableEqCoefficient]).toEqual(["MOP$", true, false]);
  answer({});
  await userCenter.getClinicChainBasicConfig(false);
  // The load fails before it reaches the language, so that stays, while the setting itself is gone
  // and the upgrade counts as off.
  expect([price(), userCenter.isAllowedRegUpgrade]).toEqual(["MOP$", false]);
  // This load succeeds without `chainBasic`, so the currency falls back to 0 and the language to
  // the default.
  answer({ property: {} });
  await userCenter.getClinicChainBasicConfig(false);
  expect(price()).toBe("¥");

  answer({ property: { chainBasic: { currencyType: 1 } } });
  await userCenter.getClinicChainBasicConfig(false);
  // Moving to another chain must undo the language of the former one.
  userCenter._changeWorkplace(Object.assign(new Clinic(), { chainId: "another" }), userCenter.employee);
  expect(price()).toBe("¥");
});

test("a page that opens before the chain's settings have loaded waits for them and doesn't ask again", async () => {
  const asked = answer({ property: { chainBasic: { isEnableRegUpgrade: 1 } } });
  // Deliberately not awaited: the load must still be under way when `askRegUpgrade` joins it.
  const atStart = userCenter.getClinicChainBasicConfig(false);
  expect(userCenter.isAllowedRegUpgrade).toBe(false);
  expect(await userCenter.askRegUpgrade()).toBe(true);
  await atStart;
  expect(asked).toHaveLength(1);
});

test("when the mall doesn't answer, the latest order is kept", async () => {
  answer({ getLastOrderDetail: { id: "order" } });
  await userCenter.getLastOrderDetail();
  answer({});
  await expect(userCenter.getLastOrderDetail(false)).rejects.toThrow();
  expect(userCenter.mallOrderDetailRsp).toEqual({ id: "order" });
});

test("custom usages are asked for again as long as there are none", async () => {
  // The reply has no `customUsages`, so it doesn't count as loaded, even with the cache allowed.
  const asked = answer({ property: { scope: "clinic" } });
  await userCenter.getClinicCustomUsagesConfig();
  await userCenter.getClinicCustomUsagesConfig();
  expect(asked).toHaveLength(2);
});

test.each([
  [RegionConst.CHENG_DU, 1],
  [RegionConst.NATIONAL_DEFAULT, undefined],
])("in %s the switch of insurance statements is %s", async (region, expected) => {
  // Both regions get the same replies; only for Chengdu is the switch asked for and set.
  answer({ "shebao/clinic/config": { region }, "property/v3": 1 });
  expect((await userCenter.getSheBaoClinicConfig())?._isEnableShebaoSettle).toBe(expected);
});

test.each([
  [HisType.normal, false],
  [HisType.drumelo, true],
])("a clinic of the edition %s loads the approval settings: %s", async (hisType, expected) => {
  userCenter.clinic!.hisType = hisType;
  answer({});
  // The spy still calls the real method, whose failure `_initModuleConfig` ignores.
  const load = vi.spyOn(userCenter, "getApprovalSettingList");
  userCenter._initModuleConfig();
  expect(load.mock.calls.length > 0).toBe(expected);
  // `userCenter` is shared by the tests, so the spy would otherwise stay on it.
  load.mockRestore();
});
