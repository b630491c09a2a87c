import { mayEnter } from "@/home/home-tab/module-access";
import { ModuleIds } from "@/user-center/clinic";
import { userCenter } from "@/user-center/user-center";

export class StatisticsUtils {
  /** Whether the employee may see who has billed how much. */
  static containBillAchievement(): boolean {
    return mayEnter(userCenter.clinic, [
      ModuleIds.MODULE_ID_STATISTICS,
      ModuleIds.MODULE_ID_STATISTICS_ACHIEVEMENT,
      ModuleIds.MODULE_ID_STATISTICS_ACHIEVEMENT_BILLING,
    ]);
  }

  /** Whether the employee may see how the whole clinic is doing. */
  static containClinicSummary(): boolean {
    return mayEnter(userCenter.clinic, [
      ModuleIds.MODULE_ID_STATISTICS,
      ModuleIds.MODULE_ID_STATISTICS_BUSINESS,
      ModuleIds.MODULE_ID_STATISTICS_BUSINESS_OVERVIEW,
      ModuleIds.MODULE_ID_HOSPITAL_OPERATION_OVERVIEW,
    ]);
  }
}
