// Codes that client and service share. This file imports nothing, so that the service can read it too.

/** Product type of a clinic. */
export enum HisType {
  normal = 0,
  dentistry = 1,
  ophthalmology = 2,
  /** drugstore edition */
  drumelo = 10,
  normalHospital = 100,
}

/** Position of a clinic in its chain: `nodeType` of a clinic. */
export enum ClinicNodeType {
  single = 0,
  chainAdmin = 1,
  chainSub = 2,
}

/** `roleId` of a clinic's administrator. Everybody else has `ROLEID_MEMBER`. */
export const ROLEID_MANAGER = 1;
export const ROLEID_MEMBER = 2;

/** Ids of the role records in `roles`. There is no 8. */
export enum ModuleRolesId {
  ROLE_ADMIN_ID = 0,
  ROLE_DOCTOR_ID = 1,
  ROLE_NURSE_ID = 2,
  ROLE_SURVEYOR_ID = 3,
  ROLE_PHYSIOTHERAPIST_ID = 4,
  ROLE_DOCTOR_ASSIST_ID = 5,
  ROLE_CLERK_ID = 6,
  ROLE_STOCK_MANAGER_ID = 7,
  ROLE_OPTOMETRY_ID = 9,
  ROLE_INSPECT_ID = 10,
  ROLE_CONSULTANT_ID = 11,
  ROLE_HOSPITAL_DOCTOR_ID = 102,
  _HOSPITAL_NURSE_ID = 104,
  ROLE_CASHIER_ID = 110,
  ROLE_DISPENSER_ID = 111,
}

export const RolesType = {
  ROLE_DOCTOR_ID: ModuleRolesId.ROLE_DOCTOR_ID,
  ROLE_PHYSIOTHERAPIST_ID: ModuleRolesId.ROLE_PHYSIOTHERAPIST_ID,
  ROLE_DOCTOR_ASSIST_ID: ModuleRolesId.ROLE_DOCTOR_ASSIST_ID,
} as const;

/**
 * Module ids of an employee's rights. An administrator holds everything from `MODULE_ID_REGISTER` up to, not including,
 * `MODULE_ID_OUTPATIENT_RECORD`: a new module gets an id between the two.
 */
export enum ModuleIds {
  /** in an employee's list: every module */
  MODULE_ID_NONE = 0,
  MODULE_ID_REGISTER = 1,
  MODULE_ID_OUTPATIENT = 2,
  MODULE_ID_CHARGE = 3,
  MODULE_ID_PHARMACY = 4,
  MODULE_ID_NURSE_STATION = 5,
  MODULE_ID_PATIENT = 6,
  MODULE_ID_MANAGE = 7,
  MODULE_ID_CLINIC_PURCHASE = 8,

  MODULE_ID_INVENTORY = 10,
  MODULE_ID_INVENTORY_MEDICINE = 11,
  MODULE_ID_INVENTORY_STOCK = 12,
  MODULE_ID_INVENTORY_LOSS_OUT = 13,
  pharmacyInventory = 14,
  pharmacyStocktaking = 15,

  MODULE_ID_STATISTICS = 20,
  MODULE_ID_STATISTICS_BUSINESS_OVERVIEW = 21,
  MODULE_ID_STATISTICS_CLINIC_REVENUE = 22,
  MODULE_ID_STATISTICS_BUSINESS = 23,
  MODULE_ID_STATISTICS_OPERATIONAL_SITUATION = 24,
  MODULE_ID_STATISTICS_ACHIEVEMENT = 25,
  MODULE_ID_STATISTICS_ACHIEVEMENT_BILLING = 26,
  /** operations daily report */
  YUN_YING_RI_BAO = 27,
  /** operations overview */
  YUN_YING_GAI_KUANG = 28,

  hospitalOutpatientStation = 40,
  hospitalPharmacyStation = 41,
  hospitalChargeStation = 42,
  MODULE_ID_HOSPITAL_REVENUE_DOCTOR_ACHIEVEMENT = 43,
  MODULE_ID_HOSPITAL_REVENUE_CHARGE_REPORT = 44,
  MODULE_ID_HOSPITAL_MEDICAL_STATISTICS = 45,
  MODULE_ID_HOSPITAL_OPERATION_OVERVIEW = 46,

  MODULE_ID_OUTPATIENT_RECORD = 100,
}

export const ModuleIdUtils = {
  All_INVENTORY_MODULE_LIST: [
    ModuleIds.MODULE_ID_INVENTORY,
    ModuleIds.MODULE_ID_INVENTORY_MEDICINE,
    ModuleIds.MODULE_ID_INVENTORY_STOCK,
    ModuleIds.MODULE_ID_INVENTORY_LOSS_OUT,
    ModuleIds.pharmacyInventory,
    ModuleIds.pharmacyStocktaking,
  ],
};
