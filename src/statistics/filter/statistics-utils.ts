import { mayEnter } from "@/home/home-tab/module-access";
import { userCenter } from "@/user-center/user-center";
import { reportModules } from "../data/report-modules";

export class StatisticsUtils {
  /** Whether the employee may see who has billed how much. */
  static containBillAchievement(): boolean {
    return mayEnter(userCenter.clinic, reportModules.performance);
  }

  /** Whether the employee may see how the whole clinic is doing. */
  static containClinicSummary(): boolean {
    return mayEnter(userCenter.clinic, reportModules.operations);
  }

  /** A drugstore has no visits to count, and no registration fees. */
  static containVisits(): boolean {
    return !userCenter.clinic?.isDrumelo;
  }
}
