import { JsonMapper } from "@/common-base-module/json-mapper";
import { TimeUtils } from "@/common-base-module/time-utils";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { type BillingPerformance, StatDailyRevenue, StatSummaryData } from "./revenue-records";

interface Period {
  /** nothing: today */
  beginDate?: Date | undefined;
  endDate?: Date | undefined;
}

const days = ({ beginDate = new Date(), endDate = new Date() }: Period) => ({
  beginDate: TimeUtils.formatDate(beginDate),
  endDate: TimeUtils.formatDate(endDate),
});

const flag = (isSet: boolean) => (isSet ? 1 : 0);

/** The reports on what clinics and their staff have done and earned. An empty `clinicId` stands for the whole chain. */
export class StatisticsAgent {
  static getStatSummaryData(
    beginDate: Date,
    endDate: Date,
    clinicId?: string,
    isIncludeReg = true,
    employeeId = "",
    employeeType?: string,
  ): Promise<StatSummaryData | undefined> {
    const period = days({ beginDate: beginDate > endDate ? endDate : beginDate, endDate });
    return KIVApiNetwork.get("stat/revenue/overview/summary", {
      queryParameters: { ...period, clinicId, includeReg: flag(isIncludeReg), employeeId, employeeType },
      clearUndefined: true,
      clazz: StatSummaryData,
    });
  }

  static async getRevenuesStatDetail({
    clinicId,
    beginDate,
    endDate,
    ...others
  }: {
    clinicId: string;
    beginDate: Date;
    endDate: Date;
    groupBy: "day" | "month";
  }): Promise<StatDailyRevenue[]> {
    const rows = await KIVApiNetwork.get<object[] | undefined>("stat/revenue/overview/revenue/trend", {
      queryParameters: { clinicId, ...days({ beginDate, endDate }), ...others },
    });
    return (rows ?? []).map((row) => JsonMapper.deserialize(StatDailyRevenue, row));
  }

  /** What each employee's bills have brought in. */
  static queryStatAchievementChargeAll({
    beginDate,
    endDate,
    ...others
  }: Period & { clinicId?: string | undefined; includeReg?: 0 | 1; includeWriter?: 0 | 1 }): Promise<
    BillingPerformance | undefined
  > {
    return KIVApiNetwork.get("sc/stat/achievement/charge/all/list-for-app", {
      queryParameters: { ...days({ beginDate, endDate }), ...others },
      clearUndefined: true,
    });
  }
}
