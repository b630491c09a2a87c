// Codes that client and service share. This file imports nothing, so that the service can read it too.

/** Kinds of items that nurses execute. Settings hold their sum; `All` spares naming each. */
export enum EnableExecuteItemType {
  All = 0,
  NEED_DEDUCT = 1,
  INFUSION_PRESCRIPTION = 2,
  ATOMIZING_PRESCRIPTION = 4,
  /** skin tests */
  PI_SHI = 8,
  NURSE = 16,
  EXTERNAL_PRESCRIPTION = 32,
}

/** Kinds of items that bring a sheet into the nurses' list, with the same bits. */
export enum EnterListSettingsItemTypeEnum {
  NEED_DEDUCT = 1,
  INFUSION_PRESCRIPTION = 2,
  ATOMIZING_PRESCRIPTION = 4,
  PI_SHI = 8,
  NURSE = 16,
  EXTERNAL_PRESCRIPTION = 32,
}

/** The choices for how long a finished visit may still be changed. */
export enum OutpatientSettingUpdateLimit {
  Infinity = 0,
  MouthOf1 = 1,
  DayOf14 = 2,
  DayOf7 = 3,
  DayOf3 = 4,
  DayOf1 = 5,
}

/** Whether doctors see their own income from treatments. */
export enum CheckOutpatientConfig {
  notAllowed = 0,
  allowed = 1,
}

/** Whether doctors see their own income from registrations. */
export enum CheckRegistrationConfig {
  notAllowed = 0,
  allowed = 1,
}

/** Which of the clinic's accounts a cashier sees. */
export enum CheckAccountConfig {
  notCheck = 0,
  /** those that the employee has handled */
  personalCheck = 1,
  allCheck = 2,
}

/** Which prices doctors see. */
export enum OutpatientDataPermissionGoodsPriceType {
  allowedTotalPrice = 0,
  /** those of single items too */
  allowedAll = 1,
  notAllowed = 2,
}

/** Which of a patient's earlier prescriptions doctors see. */
export enum OutpatientDataPermissionHistoryPrescriptionType {
  onlyMyself = 0,
  allowedAll = 1,
  notAllowed = 2,
}

/** To whom a setting permits something. */
export enum PermittedTo {
  /** whoever has the right to the area */
  everybody = 0,
  isManager = 1,
  /** only the employees that the setting names */
  mustReserveEmployee = 2,
  /** managers and leading staff; the latter have no role of their own, and a stock keeper is not one of them */
  management = 3,
}

export interface EmployeesData {
  id: string;
  name?: string;
  mobile?: string;
  countryCode?: string;
  status?: number;
  created?: string;
}

export interface NamedPermission {
  type: PermittedTo;
  /** empty unless `type` asks for names */
  employees: EmployeesData[];
}

export interface InventoryGoodsAdjustPriceConfig {
  goodsAdjustPrice: PermittedTo;
  employees: EmployeesData[];
  roles?: unknown[];
}

export interface InventoryGoodsArchivesConfig {
  goodsArchives: PermittedTo;
  employees: EmployeesData[];
  roles?: unknown[];
}

export interface InventoryDataPermission {
  /** seeing what goods cost, and what the clinic earns by them */
  goodsCostConfig: PermittedTo;
  goodsProfitConfig: PermittedTo;
  /** seeing prices in stock taking, loss reports, requisitions and transfers */
  checkGoodsPrice: PermittedTo;
  damageGoodsPrice: PermittedTo;
  obtainGoodsPrice: PermittedTo;
  transGoodsPrice: PermittedTo;
  goodsAdjustPriceConfig: InventoryGoodsAdjustPriceConfig;
  goodsArchivesConfig: InventoryGoodsArchivesConfig;
}

export interface RegistrationDataPermission {
  medicalHistory: number;
  patientMobile: PermittedTo;
  modifyPayMode: PermittedTo;
  modifyRegistration: PermittedTo;
}

export interface CashierDataPermission {
  /** purchase prices are shown while bargaining */
  goodsCostPrice: number;
  patientHistory: number;
  patientMobile: PermittedTo;
  modifyPayMode: PermittedTo;
}

export interface CrmDataPermission {
  doctorPatients: number;
  executorPatients: number;
  /** changing how the patient first came to the clinic */
  modifyFirstFromAway: NamedPermission;
  modifyIdCard: NamedPermission;
  modifyName: NamedPermission;
  /** changing the record number */
  modifySn: NamedPermission;
  patientMobile: NamedPermission;
  patientPayAmount: NamedPermission;
}

export interface DashboardDataPermission {
  chargerPermission: CheckAccountConfig;
  doctorOutpatientFee: CheckOutpatientConfig;
  doctorRegistrationFee: CheckRegistrationConfig;
  kanbanPermission: number;
}

export interface OutpatientDataPermission {
  goodsPrice: OutpatientDataPermissionGoodsPriceType;
  historyPrescription: OutpatientDataPermissionHistoryPrescriptionType;
  prescriptionPrice?: number;
  totalPrice?: number;
}

/** The clinic's data permissions, by area. What is neither a choice of people nor an enum is 1 for yes and 0 for no. */
export interface DataPermissionSettings {
  inventory: InventoryDataPermission;
  registration: RegistrationDataPermission;
  cashier: CashierDataPermission;
  crm: CrmDataPermission;
  dashboard: DashboardDataPermission;
  outpatient: OutpatientDataPermission;
  /** opening sheets that others have executed to their end */
  nurse: { historySheet: PermittedTo };
}

/** Whether a setting lets an employee through who has the right to the area. */
export function isPermitted(
  to: PermittedTo,
  employee: { id?: string | undefined; isManager?: boolean | undefined },
  named: readonly EmployeesData[] = [],
): boolean {
  if (to === PermittedTo.everybody) return true;
  if (to === PermittedTo.mustReserveEmployee) return named.some(({ id }) => id === employee.id);
  return !!employee.isManager;
}
