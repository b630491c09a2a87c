// Codes that client and service share. The service imports this file too, so it must not import anything.

/** Types of items that nurses carry out. Settings contain a sum of these; 0 means all. */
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

/** Types of items for which a sheet is in the nurses' list, with the same values. */
export enum EnterListSettingsItemTypeEnum {
  NEED_DEDUCT = 1,
  INFUSION_PRESCRIPTION = 2,
  ATOMIZING_PRESCRIPTION = 4,
  PI_SHI = 8,
  NURSE = 16,
  EXTERNAL_PRESCRIPTION = 32,
}

/** How long a finished visit can still be changed. */
export enum OutpatientSettingUpdateLimit {
  Infinity = 0,
  MouthOf1 = 1,
  DayOf14 = 2,
  DayOf7 = 3,
  DayOf3 = 4,
  DayOf1 = 5,
}

/** Whether doctors can see their own income from treatments. */
export enum CheckOutpatientConfig {
  notAllowed = 0,
  allowed = 1,
}

/** Whether doctors can see their own income from registrations. */
export enum CheckRegistrationConfig {
  notAllowed = 0,
  allowed = 1,
}

/** Which of the clinic's accounts a cashier can see. */
export enum CheckAccountConfig {
  notCheck = 0,
  /** only his own */
  personalCheck = 1,
  allCheck = 2,
}

/** Which prices doctors can see. */
export enum OutpatientDataPermissionGoodsPriceType {
  allowedTotalPrice = 0,
  /** also those of single items */
  allowedAll = 1,
  notAllowed = 2,
}

/** Which of a patient's earlier prescriptions doctors can see. */
export enum OutpatientDataPermissionHistoryPrescriptionType {
  onlyMyself = 0,
  allowedAll = 1,
  notAllowed = 2,
}

/** Who is permitted something by a setting. */
export enum PermittedTo {
  /** everybody with rights to the area */
  everybody = 0,
  isManager = 1,
  /** only employees listed in the setting */
  mustReserveEmployee = 2,
  /** managers and leading staff. Leading staff have no role of their own, and stock keepers don't belong to them. */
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
  /** only filled if `type` requires a list */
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
  /** who can see the cost of goods and the profit on them */
  goodsCostConfig: PermittedTo;
  goodsProfitConfig: PermittedTo;
  /** who can see prices in stock checks, loss reports, requisitions and transfers */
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
  /** 1: purchase prices are shown while bargaining */
  goodsCostPrice: number;
  patientHistory: number;
  patientMobile: PermittedTo;
  modifyPayMode: PermittedTo;
}

export interface CrmDataPermission {
  doctorPatients: number;
  executorPatients: number;
  /** who can change how the patient first found the clinic */
  modifyFirstFromAway: NamedPermission;
  modifyIdCard: NamedPermission;
  modifyName: NamedPermission;
  /** who can change the file number */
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

/** The clinic's data permissions by area. Plain numbers are switches: 1 yes, 0 no. */
export interface DataPermissionSettings {
  inventory: InventoryDataPermission;
  registration: RegistrationDataPermission;
  cashier: CashierDataPermission;
  crm: CrmDataPermission;
  dashboard: DashboardDataPermission;
  outpatient: OutpatientDataPermission;
  /** who can open sheets that others have completed */
  nurse: { historySheet: PermittedTo };
}

/** Whether a setting permits something to an employee who has rights to the area. */
export function isPermitted(
  to: PermittedTo,
  employee: { id?: string | undefined; isManager?: boolean | undefined },
  named: readonly EmployeesData[] = [],
): boolean {
  if (to === PermittedTo.everybody) return true;
  if (to === PermittedTo.mustReserveEmployee) return named.some(({ id }) => id === employee.id);
  return !!employee.isManager;
}
