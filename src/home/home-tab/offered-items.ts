import type { Clinic } from "@/user-center/clinic";
import { ModuleIds } from "@/user-center/clinic-codes";
import { mayEnter } from "@/user-center/module-access";
import { GridItemId, type HomeGridItemParams } from "./home-grid-items";
import type { State } from "./home-page-state";

/** The modules of which one is needed to see statistics. */
export function statisticsModuleList(clinic: Clinic | undefined): ModuleIds[] {
  const everywhere = [ModuleIds.MODULE_ID_STATISTICS, ModuleIds.MODULE_ID_STATISTICS_BUSINESS];
  if (clinic?.isNormalHospital)
    return [
      ...everywhere,
      ModuleIds.MODULE_ID_HOSPITAL_REVENUE_DOCTOR_ACHIEVEMENT,
      ModuleIds.MODULE_ID_HOSPITAL_REVENUE_CHARGE_REPORT,
      ModuleIds.MODULE_ID_HOSPITAL_MEDICAL_STATISTICS,
      ModuleIds.MODULE_ID_HOSPITAL_OPERATION_OVERVIEW,
    ];
  return [
    ...everywhere,
    ModuleIds.MODULE_ID_STATISTICS_BUSINESS_OVERVIEW,
    ModuleIds.MODULE_ID_STATISTICS_CLINIC_REVENUE,
    ModuleIds.MODULE_ID_STATISTICS_OPERATIONAL_SITUATION,
    ModuleIds.MODULE_ID_STATISTICS_ACHIEVEMENT,
    ModuleIds.MODULE_ID_STATISTICS_ACHIEVEMENT_BILLING,
    ModuleIds.YUN_YING_RI_BAO,
    ModuleIds.YUN_YING_GAI_KUANG,
  ];
}

/** Items that a head office doesn't have, because it sees no patients. */
const atTheCounter = new Set([
  GridItemId.outpatient,
  GridItemId.quickOutpatient,
  GridItemId.nurseStation,
  GridItemId.register,
  GridItemId.yuyueKanban,
  GridItemId.charge,
  GridItemId.quickCharge,
  GridItemId.pharmacy,
]);

/** Whether the employee may open the item, and the clinic uses it. */
export function isOffered(
  { id, ids, chainAdmin }: HomeGridItemParams,
  clinic: Clinic | undefined,
  state: State,
): boolean {
  const { clinicBasicSetting } = state;
  const switchedOff: Partial<Record<GridItemId, boolean>> = {
    [GridItemId.quickOutpatient]: !state.isOpenQuickDiagnosis,
    // shown until the setting is loaded, so that other items don't move
    [GridItemId.quickCharge]: !!clinicBasicSetting && !state.isOpenDirectSale,
    [GridItemId.settlement]: clinicBasicSetting?.isEnableShebaoSettle !== 1,
    [GridItemId.orderCloud]: !state.isShowOrderCloud,
  };
  const modules = id === GridItemId.statistics ? statisticsModuleList(clinic) : ids;
  const belongsHere = clinic?.isChainAdminClinic ? !atTheCounter.has(id) : !chainAdmin;
  return mayEnter(clinic, modules) && belongsHere && !switchedOff[id];
}
