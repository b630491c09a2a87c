import { ModuleIds } from "../src/user-center/clinic-codes";
import { type ServiceContext, ServiceError } from "./http";
import { holdsModule } from "./world/people/people";

/** Who may use an area's calls: employees with one of these modules, or everybody. */
export type Holders = readonly ModuleIds[] | "everybody";

export const everybody = "everybody";
export const doctors = [ModuleIds.MODULE_ID_OUTPATIENT, ModuleIds.hospitalOutpatientStation];
export const cashiers = [ModuleIds.MODULE_ID_CHARGE, ModuleIds.hospitalChargeStation];
export const pharmacists = [ModuleIds.MODULE_ID_PHARMACY, ModuleIds.hospitalPharmacyStation];
export const frontDesk = [ModuleIds.MODULE_ID_REGISTER];
export const nurses = [ModuleIds.MODULE_ID_NURSE_STATION];

/** Employees who treat or serve patients. They may read what the other desks know about a visit. */
export const caregivers = [
  ...[...doctors, ...cashiers, ...pharmacists, ...frontDesk, ...nurses],
  ModuleIds.MODULE_ID_PATIENT,
  ModuleIds.MODULE_ID_OUTPATIENT_RECORD,
];
export const stockKeepers = [
  ModuleIds.MODULE_ID_INVENTORY,
  ModuleIds.MODULE_ID_INVENTORY_MEDICINE,
  ModuleIds.MODULE_ID_INVENTORY_STOCK,
  ModuleIds.MODULE_ID_INVENTORY_LOSS_OUT,
  ModuleIds.pharmacyInventory,
  ModuleIds.pharmacyStocktaking,
  ModuleIds.MODULE_ID_CLINIC_PURCHASE,
];
/** Stock keepers who may also receive and move goods. The others only edit goods, count them or write them off. */
export const stockMovers = [
  ModuleIds.MODULE_ID_INVENTORY,
  ModuleIds.MODULE_ID_INVENTORY_STOCK,
  ModuleIds.pharmacyInventory,
];
export const stockWriters = [...stockMovers, ModuleIds.MODULE_ID_INVENTORY_LOSS_OUT];

export function requireOneOf(c: ServiceContext, holders: Holders, refusal = "您没有使用该功能的权限"): void {
  if (holders === everybody || holders.some((module) => holdsModule(c.var.session.member, module))) return;
  throw new ServiceError(403, refusal);
}
