/*
 * Checks the settings routes through signed-in requests: the two forms of an answer, the meaning
 * of an empty scopeId, and who can see a value that was written.
 */
import { expect, test } from "vitest";
import { createService } from "../../app";
import { signIn } from "../../testing";

test("a setting is read inside its parent or bare, and kept for its owner alone", async () => {
  const service = createService();
  const cashier = signIn(service, "cashier");
  const own = "scope=cli_emp&scopeId=&key=clinicEmployeeChargeSettings";

  expect(await cashier.get("property?scope=chain&scopeId=&key=chainBasic.chargeRequiredSeller")).toEqual({
    chargeRequiredSeller: 0,
    scope: "chain",
    scopeId: "chain-qinghe",
  });
  expect(
    await cashier.get("property/v3?scope=clinic&scopeId=clinic-riverside&key=clinicBasic.isEnableShebaoSettle"),
  ).toBe(0);
  // A name that every object inherits must not count as a stored setting.
  expect(await cashier.get("property/v3?scope=clinic&scopeId=&key=clinicBasic.toString")).toBeNull();

  await cashier.put(`property?${own}`, { paid: { sameTimeDispensing: 1 } });
  // The value was written to the parent key, and reading with ".paid" added finds the part inside
  // it.
  expect(await cashier.get(`property/v3?${own}.paid`)).toEqual({ sameTimeDispensing: 1 });
  expect(await signIn(service, "manager").get(`property/v3?${own}.paid`)).toEqual({ sameTimeDispensing: 0 });
  await expect(cashier.get("property/v3?scope=clinic&scopeId=clinic-dental&key=field")).rejects.toMatchObject({
    status: 403,
  });
});
