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
  /** managers and the staff who run the stock */
  management = 3,
}

export interface EmployeesData {
  id: string;
  name?: string;
}

export interface NamedPermission {
  type: PermittedTo;
  /** empty unless `type` asks for names */
  employees: EmployeesData[];
}

/** The clinic's data permissions, by area. What is neither a choice of people nor an enum is 1 for yes and 0 for no. */
export interface DataPermissionSettings {
  inventory: {
    /** seeing what goods cost, and what the clinic earns by them */
    goodsCostConfig: PermittedTo;
    goodsProfitConfig: PermittedTo;
    /** seeing prices in stock taking, loss reports, requisitions and transfers */
    checkGoodsPrice: PermittedTo;
    damageGoodsPrice: PermittedTo;
    obtainGoodsPrice: PermittedTo;
    transGoodsPrice: PermittedTo;
    goodsAdjustPriceConfig: { goodsAdjustPrice: PermittedTo; employees: EmployeesData[] };
    goodsArchivesConfig: { goodsArchives: PermittedTo; employees: EmployeesData[] };
  };
  registration: {
    medicalHistory: number;
    patientMobile: PermittedTo;
    modifyPayMode: PermittedTo;
    modifyRegistration: PermittedTo;
  };
  cashier: {
    /** purchase prices are shown while bargaining */
    goodsCostPrice: number;
    patientHistory: number;
    patientMobile: PermittedTo;
    modifyPayMode: PermittedTo;
  };
  crm: {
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
  };
  dashboard: {
    chargerPermission: CheckAccountConfig;
    /** doctors see their own income from treatments, and from registrations */
    doctorOutpatientFee: number;
    doctorRegistrationFee: number;
    kanbanPermission: number;
  };
  outpatient: {
    goodsPrice: OutpatientDataPermissionGoodsPriceType;
    historyPrescription: OutpatientDataPermissionHistoryPrescriptionType;
  };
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
