import { type Clinic, ModuleIds } from "@/user-center/clinic";

/** Whether the employee has one of the modules. `MODULE_ID_NONE` stands for all modules. */
export function mayEnter(clinic: Clinic | undefined, modules: readonly ModuleIds[]): boolean {
  return !!clinic?.can([ModuleIds.MODULE_ID_NONE, ...modules]);
}
