import { mayEnter } from "@/user-center/module-access";
import { userCenter } from "@/user-center/user-center";
import { reportModules } from "../data/report-modules";

export class StatisticsUtils {
  /** Whether the employee may see the amounts billed by each employee. */
  static containBillAchievement(): boolean {
    return mayEnter(userCenter.clinic, reportModules.performance);
  }

  /** Whether the employee may see how the whole clinic is doing. */
  static containClinicSummary(): boolean {
    return mayEnter(userCenter.clinic, reportModules.operations);
  }

  /** Whether the clinic has visits and registration fees. Drugstores don't. */
  static containVisits(): boolean {
    return !userCenter.clinic?.isDrumelo;
  }
}
