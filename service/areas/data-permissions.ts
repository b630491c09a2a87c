/*
 * Holds the clinic's settings for data access and works out from them what one member may do. The
 * settings are the same for everyone; `permissionsOf` combines them with whether the member is a
 * manager. The result is grouped by area of the client, and some of its values are fixed or copied
 * from the settings.
 */
import { isManager, type Member } from "../world/people";

/** How the clinic has set who may see and do what. Where a list of people could be named: 0 whoever has the module, 1 managers. */
export const dataPermissions = {
  inventory: {
    goodsCostConfig: 0,
    goodsProfitConfig: 1,
    checkGoodsPrice: 0,
    damageGoodsPrice: 0,
    obtainGoodsPrice: 0,
    transGoodsPrice: 0,
    goodsAdjustPriceConfig: { goodsAdjustPrice: 0, employees: [], roles: [] },
    goodsArchivesConfig: { goodsArchives: 0, employees: [], roles: [] },
  },
  registration: { medicalHistory: 1, patientMobile: 0, modifyPayMode: 1, modifyRegistration: 0 },
  cashier: { goodsCostPrice: 0, patientHistory: 1, patientMobile: 0, modifyPayMode: 1 },
  crm: {
    doctorPatients: 1,
    executorPatients: 1,
    modifyFirstFromAway: { modifyFirstFromAway: 0 },
    modifyIdCard: { modifyIdCard: 0 },
    modifyName: { modifyName: 0 },
    modifySn: { modifySn: 0 },
    patientMobile: { patientMobile: 0 },
    patientPayAmount: { patientPayAmount: 0 },
  },
  dashboard: { chargerPermission: 1, doctorOutpatientFee: 1, doctorRegistrationFee: 1, kanbanPermission: 1 },
  outpatient: { goodsPrice: 1, historyPrescription: 1, prescriptionPrice: 1, totalPrice: 1 },
};

/** What the settings mean for one member, area by area. Whether they hold the area's module is the client's question. */
export function permissionsOf(member: Member) {
  // The meaning of the numbers turns around here: a setting of 0 gives everybody a 1 for allowed,
  // and any other setting gives it to managers alone. So `goodsCostConfig` 0 yields 1 for all,
  // while `goodsProfitConfig` 1 yields 1 for a manager and 0 for others.
  const allows = (setting: number) => (setting === 0 || isManager(member) ? 1 : 0);
  // Only these four areas feed the result. Where a setting also has lists of employees and roles,
  // just its number is read.
  const { inventory, registration, cashier, outpatient } = dataPermissions;
  // Values that go through `allows` are answers for this member. `medicalHistory` and `goodsPrice`
  // are passed on as set, so there the number keeps the meaning it has in the settings. The areas
  // for nurses and the pharmacy are fixed at 1, and the last three are sent empty.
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
      isCanOperateGoodsArchives: allows(inventory.goodsArchivesConfig.goodsArchives),
      isCanOperateGoodsAdjustPrice: allows(inventory.goodsAdjustPriceConfig.goodsAdjustPrice),
      isCanSeeTransGoodsPrice: allows(inventory.transGoodsPrice),
      isCanSeeDamageGoodsPrice: allows(inventory.damageGoodsPrice),
      isCanSeeObtainGoodsPrice: allows(inventory.obtainGoodsPrice),
      isCanSeeCheckGoodsPrice: allows(inventory.checkGoodsPrice),
    },
    nurse: { historySheet: 1, medicalHistory: 1, isCanSeePatientMobile: 1 },
    outpatient: { goodsPrice: outpatient.goodsPrice, isCanSeePatientMobile: 1 },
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
