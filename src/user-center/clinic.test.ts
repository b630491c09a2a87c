/*
 * Checks how `Clinic` derives an employee's rights from role id, module list and roles. Plain
 * fields go through `JsonMapper`, as a reply would, so that the getters run on a real `Clinic`.
 * The cases keep two questions apart: `can` looks at the modules that the role or the list gives,
 * while getters such as `isChargeEmployee` look at the list alone.
 */
import { expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { Clinic } from "./clinic";
import { ModuleIds, ModuleIdUtils, ModuleRolesId } from "./clinic-codes";

const clinic = (fields: Partial<Clinic>) => JsonMapper.deserialize(Clinic, fields);

test("an administrator has every module of the range, whatever his module list says", () => {
  const manager = clinic({ roleId: Clinic.ROLEID_MANAGER, moduleIds: "" });
  expect(manager.can(ModuleIds.MODULE_ID_REGISTER)).toBe(true);
  expect(manager.can(ModuleIdUtils.All_INVENTORY_MODULE_LIST)).toBe(true);
  // The administrator's range starts at `MODULE_ID_REGISTER` and stops just before
  // `MODULE_ID_OUTPATIENT_RECORD`, so its upper end isn't held.
  expect(manager.can(ModuleIds.MODULE_ID_OUTPATIENT_RECORD)).toBe(false);
  // False although `can` would grant the range: this getter reads only `moduleIds`, which is empty
  // here.
  expect(manager.isChargeEmployee).toBe(false);
});

test("everybody else has the modules of his list", () => {
  const { MODULE_ID_CHARGE, MODULE_ID_PATIENT, MODULE_ID_PHARMACY } = ModuleIds;
  const cashier = clinic({ roleId: 2, moduleIds: `${MODULE_ID_CHARGE},${MODULE_ID_PATIENT}` });
  expect(cashier.can(MODULE_ID_CHARGE)).toBe(true);
  // One match is enough: the cashier lacks the pharmacy but has the patients. An empty request
  // matches nothing.
  expect(cashier.can([MODULE_ID_PHARMACY, MODULE_ID_PATIENT])).toBe(true);
  expect(cashier.can(MODULE_ID_PHARMACY)).toBe(false);
  expect(cashier.can([])).toBe(false);
  expect([cashier.isChargeEmployee, cashier.isPatientRights, cashier.isPurchasing]).toEqual([true, true, false]);
});

test("the id that means every module grants nothing unless it is asked for", () => {
  // Without a `roleId` the clinic isn't a manager's, so the list holds just this one id. The first
  // four getters name it among the ids they accept; the last three checks don't.
  const owner = clinic({ moduleIds: String(ModuleIds.MODULE_ID_NONE) });
  const { isManagerModule, isPurchasing, isPatientRights, hasStockCheckPermission } = owner;
  expect([isManagerModule, isPurchasing, isPatientRights, hasStockCheckPermission]).toEqual(Array(4).fill(true));
  expect([owner.isChargeEmployee, owner.isDispensingEmployee, owner.can(ModuleIds.MODULE_ID_CHARGE)]).toEqual(
    Array(3).fill(false),
  );
});

// Splitting "" gives one empty text and "," gives two; like "all" they parse to NaN and are
// dropped. If an empty text became 0, it would grant every module to the getters that accept that
// id.
test.each([undefined, "", ",", "all"])("the module list %j grants nothing", (moduleIds) => {
  const guest = clinic({ moduleIds });
  expect(guest.can(ModuleIds.MODULE_ID_NONE)).toBe(false);
  expect(guest.isManagerModule || guest.hasStockCheckPermission).toBe(false);
});

test("can check one role or several", () => {
  const doctor = clinic({ roles: [{ id: ModuleRolesId.ROLE_DOCTOR_ID }] });
  expect(doctor.canOfRole(ModuleRolesId.ROLE_DOCTOR_ID)).toBe(true);
  expect(doctor.canOfRole([ModuleRolesId.ROLE_NURSE_ID, ModuleRolesId.ROLE_DOCTOR_ID])).toBe(true);
  expect(doctor.canOfRole(ModuleRolesId.ROLE_ADMIN_ID)).toBe(false);
  expect(clinic({}).canOfRole(ModuleRolesId.ROLE_ADMIN_ID)).toBe(false);
});
