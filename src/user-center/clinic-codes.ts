// Codes that client and service share. The service imports this file too, so it must not import anything.

/** The kind of clinic, which decides which edition of the product it uses. */
export enum HisType {
  normal = 0,
  dentistry = 1,
  ophthalmology = 2,
  /** drugstore edition */
  drumelo = 10,
  normalHospital = 100,
}

/** `nodeType` of a clinic: its place in a chain. */
export enum ClinicNodeType {
  single = 0,
  chainAdmin = 1,
  chainSub = 2,
}

/** `roleId` of a clinic's administrator. All others have `ROLEID_MEMBER`. */
export const ROLEID_MANAGER = 1;
export const ROLEID_MEMBER = 2;

/** The ids of roles in `roles`; 8 isn't used. */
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
 * The modules that an employee may use. An administrator has all from `MODULE_ID_REGISTER` up to, but not including,
 * `MODULE_ID_OUTPATIENT_RECORD`, so give a new module an id in that range.
 */
export enum ModuleIds {
  /** in an employee's list it means every module */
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
