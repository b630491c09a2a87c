import { type Clinic, ModuleIds } from "@/user-center/clinic";

/** Whether the employee holds any of the modules. Who was given "every module" holds them all. */
export function mayEnter(clinic: Clinic | undefined, modules: readonly ModuleIds[]): boolean {
  return !!clinic?.can([ModuleIds.MODULE_ID_NONE, ...modules]);
}
