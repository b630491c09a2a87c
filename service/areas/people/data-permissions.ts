/*
 * Holds the clinics' settings of who may see and do what, and judges members by them. There are
 * two sets, a usual one and a stricter one derived from it, and dataPermissionsOf picks one by
 * clinic id. The other functions start from that choice and ask isPermitted with the employee's id
 * and whether he is a manager. Two of them decide on an action, price changes and patient
 * corrections, and permissionsOf turns the settings into the flags the client gets.
 */
import {
  CheckAccountConfig,
  CheckOutpatientConfig,
  CheckRegistrationConfig,
  type DataPermissionSettings,
  type EmployeesData,
  isPermitted,
  OutpatientDataPermissionGoodsPriceType,
  OutpatientDataPermissionHistoryPrescriptionType,
  PermittedTo,
} from "../../../src/data/settings/setting-codes";
import { ServiceError } from "../../http";
import type { PatientDetails } from "../../world/patients/patients";
import { exampleClinics, examplePeople } from "../../world/people/example-people";
import { type Clinic, isManager, type Member } from "../../world/people/people";

/**
 * This object and the next are shared by several settings, so changing one in place would change
 * each right that uses it.
 */
const everybody = { type: PermittedTo.everybody, employees: [] };
const managers = { type: PermittedTo.isManager, employees: [] };

/**
 * The strict settings are spread from these, so a value changed here also changes there unless it
 * is overridden. The values are of two kinds: PermittedTo levels, which need isPermitted, and
 * plain codes or numbers, which are passed on as they are.
 */
const usual: DataPermissionSettings = {
  inventory: {
    goodsCostConfig: PermittedTo.everybody,
    goodsProfitConfig: PermittedTo.isManager,
    checkGoodsPrice: PermittedTo.everybody,
    damageGoodsPrice: PermittedTo.everybody,
    obtainGoodsPrice: PermittedTo.everybody,
    transGoodsPrice: PermittedTo.everybody,
    goodsAdjustPriceConfig: { goodsAdjustPrice: PermittedTo.everybody, employees: [] },
    goodsArchivesConfig: { goodsArchives: PermittedTo.everybody, employees: [] },
  },
  registration: {
    medicalHistory: 1,
    patientMobile: PermittedTo.everybody,
    modifyPayMode: PermittedTo.isManager,
    modifyRegistration: PermittedTo.everybody,
  },
  cashier: {
    goodsCostPrice: 0,
    patientHistory: 1,
    patientMobile: PermittedTo.everybody,
    modifyPayMode: PermittedTo.isManager,
  },
  crm: {
    doctorPatients: 1,
    executorPatients: 1,
    modifyFirstFromAway: everybody,
    modifyIdCard: everybody,
    modifyName: everybody,
    modifySn: everybody,
    patientMobile: everybody,
    patientPayAmount: everybody,
  },
  dashboard: {
    chargerPermission: CheckAccountConfig.personalCheck,
    doctorOutpatientFee: CheckOutpatientConfig.allowed,
    doctorRegistrationFee: CheckRegistrationConfig.allowed,
    kanbanPermission: 1,
  },
  outpatient: {
    goodsPrice: OutpatientDataPermissionGoodsPriceType.allowedAll,
    historyPrescription: OutpatientDataPermissionHistoryPrescriptionType.allowedAll,
  },
  nurse: { historySheet: PermittedTo.everybody },
};

/**
 * Needed for the strict settings, where the right to change a patient's name lists this one
 * doctor. The serial setting modifySn is not overridden there and stays open to everybody.
 */
const { id, name } = examplePeople.travellingDoctor;
/** The lakeside clinic lets its staff see less. */
const strict: DataPermissionSettings = {
  ...usual,
  registration: { ...usual.registration, patientMobile: PermittedTo.isManager },
  cashier: { ...usual.cashier, patientMobile: PermittedTo.isManager },
  crm: {
    ...usual.crm,
    modifyFirstFromAway: managers,
    modifyIdCard: managers,
    modifyName: { type: PermittedTo.mustReserveEmployee, employees: [{ id, name }] },
    patientMobile: managers,
  },
  dashboard: { ...usual.dashboard, chargerPermission: CheckAccountConfig.notCheck },
  outpatient: { ...usual.outpatient, goodsPrice: OutpatientDataPermissionGoodsPriceType.allowedTotalPrice },
  nurse: { historySheet: PermittedTo.isManager },
};

/** A clinic's settings of who may see and do what. */
export const dataPermissionsOf = ({ clinicId }: Pick<Clinic, "clinicId">) =>
  clinicId === exampleClinics.lakeside.clinicId ? strict : usual;

/**
 * Both sets of settings share the same inventory part, so the answer currently does not depend on
 * the clinic. The list of employees is passed along for a level that goes by named persons.
 */
export function mayAdjustPrices(member: Member): boolean {
  const { goodsAdjustPrice, employees } = dataPermissionsOf(member.clinic).inventory.goodsAdjustPriceConfig;
  return isPermitted(goodsAdjustPrice, { id: member.employee.id, isManager: isManager(member) }, employees);
}

/** The details of a patient that a clinic may let only certain employees correct. */
const guardedDetails = {
  modifyName: "name",
  modifyIdCard: "idCard",
  modifySn: "sn",
  modifyFirstFromAway: "sourceId",
} as const;

/** Refuses a change of what is guarded. Whoever may not correct a detail can still fill in a missing one. */
export function requirePatientRights(member: Member, patient: PatientDetails, changes: PatientDetails): void {
  // The settings are those of the member's own clinic, though the patient belongs to the whole
  // chain. The same correction can therefore pass in one clinic and be refused in another.
  const { crm } = dataPermissionsOf(member.clinic);
  const employee = { id: member.employee.id, isManager: isManager(member) };
  // Object.keys is typed as plain strings, so the cast restores the names that index both
  // guardedDetails and the crm settings. A right added to guardedDetails is checked here without
  // further code.
  for (const right of Object.keys(guardedDetails) as (keyof typeof guardedDetails)[]) {
    const detail = guardedDetails[right];
    // All three conditions must hold. Stored "A" and sent "B" is a correction; stored empty and
    // sent "B" fills a gap; a detail absent from the changes is left alone. A detail that is
    // present but undefined does count as a correction when a value is stored.
    const isCorrected = !!patient[detail] && detail in changes && changes[detail] !== patient[detail];
    const { type, employees } = crm[right];
    // The first forbidden correction throws, so a request that mixes allowed and forbidden changes
    // is refused as a whole, provided the caller checks before it stores.
    if (isCorrected && !isPermitted(type, employee, employees)) throw new ServiceError(403, "没有修改该患者资料的权限");
  }
}

/**
 * The rights of a member in each area, by the clinic's settings. The client checks separately whether he has the area's
 * module.
 */
export function permissionsOf(member: Member) {
  // Built once, as each flag below is judged for the same employee.
  const employee = { id: member.employee.id, isManager: isManager(member) };
  // Turns a level into the 1 or 0 the client expects. The list of names is needed only for
  // settings that carry one; here that is the goods archives.
  const allows = (to: PermittedTo, named?: EmployeesData[]) => (isPermitted(to, employee, named) ? 1 : 0);
  // Settings that already are codes or numbers, such as patientHistory, goodsCostPrice and
  // goodsPrice, go into the reply unchanged and must not pass through allows. Flags written as a
  // fixed 1 do not depend on the clinic, so the strict settings for patientMobile reach only the
  // cashier and registration areas.
  const { inventory, registration, cashier, outpatient, nurse } = dataPermissionsOf(member.clinic);
  const { goodsArchivesConfig } = inventory;
  return {
    cashier: {
      isCanSeePatientMobile: allows(cashier.patientMobile),
      isCanSeePatientHistory: cashier.patientHistory,
      isCanSeeModifyPayMode: allows(cashier.modifyPayMode),
      isCanSeeGoodsCostPrice: cashier.goodsCostPrice,
    },
    inventory: {
      isCanSeeGoodsCost: allows(inventory.goodsCostConfig),
      isCanSeeGoodsProfit: allows(inventory.goodsProfitConfig),
      isCanOperateGoodsArchives: allows(goodsArchivesConfig.goodsArchives, goodsArchivesConfig.employees),
      isCanSeeTransGoodsPrice: allows(inventory.transGoodsPrice),
      isCanSeeDamageGoodsPrice: allows(inventory.damageGoodsPrice),
      isCanSeeObtainGoodsPrice: allows(inventory.obtainGoodsPrice),
      isCanSeeCheckGoodsPrice: allows(inventory.checkGoodsPrice),
    },
    nurse: { historySheet: allows(nurse.historySheet), medicalHistory: 1, isCanSeePatientMobile: 1 },
    outpatient: {
      goodsPrice: outpatient.goodsPrice,
      isCanSeePatientMobile: 1,
    },
    pharmacy: { isCanSeePatientHistory: 1, isCanSeePatientMobile: 1 },
    registration: {
      isCanSeeModifyPayMode: allows(registration.modifyPayMode),
      isCanSeeModifyRegistration: allows(registration.modifyRegistration),
      isCanSeePatientMobile: allows(registration.patientMobile),
      medicalHistory: registration.medicalHistory,
    },
    crm: {},
    dashboard: {},
    statistics: {},
  };
}
