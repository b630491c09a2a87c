// Shared with the service, so this file imports codes alone.
import { ModuleIds } from "../../user-center/clinic-codes";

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

/** The kinds of report, each with the modules of which any one opens it. */
export const reportModules = {
  /** the clinic's takings, with which the statistics begin for whoever may enter them */
  income: [...performance, ...operations, ...accounts],
  /** what each employee has done and billed */
  performance,
  /** who has come, and what for */
  operations,
  /** what each cashier has taken */
  accounts,
  onlineOrders: [ModuleIds.MODULE_ID_STATISTICS],
};

export type ReportKind = keyof typeof reportModules;
