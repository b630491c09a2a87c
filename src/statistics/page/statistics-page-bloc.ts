import type { BillingPerformance, StatSummaryData } from "../data/revenue-records";
import { withoutRegistrationFee } from "../data/shares";
import { StatisticsAgent } from "../data/statistics-agent";
import { StatFilter } from "../filter/stat-filter";
import { StatisticsUtils } from "../filter/statistics-utils";
import { loadBillingPerformance } from "../report/billing-performance";
import { loadRegistrationFeeStr } from "../report/registration-fee-name";
import type { ReportQuery } from "../report/report-bloc";
import { RevenueBloc } from "../report/revenue-bloc";

export interface IncomeReport {
  statSummaryData: StatSummaryData | undefined;
  achievement: BillingPerformance | undefined;
  registrationFeeStr: string | undefined;
}

export class StatisticsPageBloc extends RevenueBloc<IncomeReport> {
  constructor() {
    super(new StatFilter({ canRegistration: true, canIncludeWriter: StatisticsUtils.containBillAchievement() }));
  }

  protected override async load(query: ReportQuery): Promise<IncomeReport> {
    const { beginDate, endDate, clinicId, isIncludeReg } = query;
    const [achievement, summary, registrationFeeStr] = await Promise.all([
      StatisticsUtils.containBillAchievement() ? loadBillingPerformance(query) : undefined,
      StatisticsAgent.getStatSummaryData(beginDate, endDate, clinicId, isIncludeReg),
      loadRegistrationFeeStr(),
    ]);
    return {
      achievement,
      registrationFeeStr,
      statSummaryData: summary && !isIncludeReg ? withoutRegistrationFee(summary) : summary,
    };
  }
}
