// The service imports this file too, so it must import only codes.
import { ModuleIds } from "@/user-center/clinic-codes";

const performance = [
  ModuleIds.MODULE_ID_STATISTICS,
  ModuleIds.MODULE_ID_STATISTICS_ACHIEVEMENT,
  ModuleIds.MODULE_ID_STATISTICS_ACHIEVEMENT_BILLING,
  ModuleIds.MODULE_ID_HOSPITAL_REVENUE_DOCTOR_ACHIEVEMENT,
];

const operations = [
  ModuleIds.MODULE_ID_STATISTICS,
  ModuleIds.MODULE_ID_STATISTICS_BUSINESS,
  ModuleIds.MODULE_ID_STATISTICS_BUSINESS_OVERVIEW,
  ModuleIds.MODULE_ID_STATISTICS_OPERATIONAL_SITUATION,
  ModuleIds.YUN_YING_RI_BAO,
  ModuleIds.YUN_YING_GAI_KUANG,
  ModuleIds.MODULE_ID_HOSPITAL_MEDICAL_STATISTICS,
  ModuleIds.MODULE_ID_HOSPITAL_OPERATION_OVERVIEW,
];

const accounts = [
  ModuleIds.MODULE_ID_STATISTICS,
  ModuleIds.MODULE_ID_STATISTICS_CLINIC_REVENUE,
  ModuleIds.MODULE_ID_HOSPITAL_REVENUE_CHARGE_REPORT,
];

/** The types of reports. An employee can open one if he has any of its modules. */
export const reportModules = {
  /** the clinic's income, shown first in the statistics */
  income: [...performance, ...operations, ...accounts],
  /** the work and billing of each employee */
  performance,
  /** patients and the reasons for their visits */
  operations,
  /** the income taken by each cashier */
  accounts,
  onlineOrders: [ModuleIds.MODULE_ID_STATISTICS],
};

export type ReportKind = keyof typeof reportModules;
