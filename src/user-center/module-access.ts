import type { Clinic } from "@/user-center/clinic";
import { ModuleIds } from "@/user-center/clinic-codes";

/** Whether the employee has one of the modules. `MODULE_ID_NONE` stands for all modules. */
export function mayEnter(clinic: Clinic | undefined, modules: readonly ModuleIds[]): boolean {
  return !!clinic?.can([ModuleIds.MODULE_ID_NONE, ...modules]);
}

/** Whether the employee takes and returns money. Others at the front desk do so only for registration fees. */
export const isCashier = (clinic: Clinic | undefined): boolean =>
  mayEnter(clinic, [ModuleIds.MODULE_ID_CHARGE, ModuleIds.hospitalChargeStation]);
