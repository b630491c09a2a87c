/*
 * Turns the query of a report into one request for the billing figures and returns its answer
 * unchanged.
 */
import type { BillingPerformance } from "../data/revenue-records";
import { flag, StatisticsAgent } from "../data/statistics-agent";
import type { ReportQuery } from "./report-bloc";

/** Loads the amounts billed by each employee, counted by the chosen rules. */
export function loadBillingPerformance(query: ReportQuery): Promise<BillingPerformance | undefined> {
  // With no employee chosen, employeeId is undefined. The three counting rules go through flag,
  // while the dates and the clinic are passed as they are.
  const { beginDate, endDate, clinicId, employee, employeeType } = query;
  return StatisticsAgent.queryStatAchievementChargeAll({
    beginDate,
    endDate,
    clinicId,
    employeeId: employee?.id,
    employeeTypeEnum: employeeType,
    includeReg: flag(query.isIncludeReg),
    includeWriter: flag(query.isIncludeWriter),
    isContainOthersWriterAchievement: flag(query.isContainOthersWriterAchievement),
  });
}
