/*
 * Checks how a DataPermission record turns the clinic's settings into answers about the signed-in
 * employee. The first test takes the record from the settings provider after a real sign-in, the
 * others build it from JSON so that exact combinations of rights can be tried. The last test signs
 * nobody in, because the getters it reads depend on the record alone.
 */
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { DataPermission } from "./data-permission";
import { OnlinePropertyConfigProvider } from "./online-property-config-provider";
import { PermittedTo } from "./setting-codes";

beforeEach(resetHost);
afterEach(signOut);

test("only employees whom the clinic permits it can change a patient's name and numbers", async () => {
  const allowed = async (...who: Parameters<typeof signInAs>) => {
    await signInAs(...who);
    const permission = await OnlinePropertyConfigProvider.instance.getClinicDataPermission();
    return [permission!.can("modifySn"), permission!.can("modifyIdCard"), permission!.can("modifyName")];
  };
  expect(await allowed("doctor")).toEqual([true, true, true]);
  expect(await allowed("manager", "lakeside")).toEqual([true, true, false]);
  expect(await allowed("travellingDoctor", "lakeside")).toEqual([true, false, true]);
  // Without a setting the answer is undefined, not false, so callers must treat "no rule" and
  // "refused" as different cases.
  expect(new DataPermission().can("modifyName")).toBeUndefined();
});

// The first two rows differ only in the role: an empty employee list refuses, but any role lets
// him try. The last row has no price right at all, which also counts as permission to try.
test.each([
  [{ goodsAdjustPrice: PermittedTo.mustReserveEmployee, employees: [] }, false],
  [{ goodsAdjustPrice: PermittedTo.mustReserveEmployee, employees: [], roles: [{ id: 5 }] }, true],
  [{ goodsAdjustPrice: PermittedTo.management, employees: [] }, true],
  [undefined, true],
])("with the price right %j the phone lets a stock keeper try: %s", async (goodsAdjustPriceConfig, mayTry) => {
  await signInAs("stockKeeper");
  const permission = JsonMapper.deserialize(DataPermission, { inventory: { goodsAdjustPriceConfig } });
  expect(permission.canAdjustGoodsPrice).toBe(mayTry);
});

test("employees are told why they can't see accounts or change a payment method", () => {
  const permission = JsonMapper.deserialize(DataPermission, {
    cashier: { modifyPayMode: PermittedTo.mustReserveEmployee },
    registration: { modifyPayMode: PermittedTo.isManager },
    dashboard: { chargerPermission: 0 },
  });
  expect(permission.cashierModifyPayModeTypeStr).toBe("仅指定成员可修改");
  expect(permission.registrationModifyPayModeTypeStr).toBe("仅管理员可修改");
  expect(permission.cashierNotAllowedCheckAccount).toBe(true);
  // A record without a dashboard group hides nothing, since undefined differs from the 0 that
  // forbids checking accounts.
  expect(new DataPermission().cashierNotAllowedCheckAccount).toBe(false);
});
