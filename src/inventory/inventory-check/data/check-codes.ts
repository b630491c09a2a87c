// What client and service share about stock checks.
import { ModuleIds } from "@/user-center/clinic-codes";

/** Any of these modules lets an employee count. */
export const CHECK_PERMISSION: readonly ModuleIds[] = [
  ModuleIds.MODULE_ID_NONE,
  ModuleIds.MODULE_ID_INVENTORY,
  ModuleIds.MODULE_ID_INVENTORY_STOCK,
  ModuleIds.pharmacyInventory,
  ModuleIds.pharmacyStocktaking,
];

/** `type` of a task. */
export enum CheckTaskType {
  fullCheck = 0,
  subTask = 1,
}

/** What is to be counted: the goods of these types, and those of these custom types. Without any: all goods. */
export interface CheckScope {
  typeId?: string[] | undefined;
  customTypeId?: string[] | undefined;
}

export function isInScope(
  goods: { typeId?: number | undefined; customTypeId?: string | undefined },
  { typeId = [], customTypeId = [] }: CheckScope = {},
): boolean {
  if (typeId.length + customTypeId.length === 0) return true;
  return typeId.includes(String(goods.typeId)) || customTypeId.includes(String(goods.customTypeId));
}
