import { JsonMapper } from "@/common-base-module/json-mapper";
import { TimeUtils } from "@/common-base-module/time-utils";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import {
  GetAnalysisOfRetailPatients,
  GetManagementAnalysisOfOutpatients,
  GetStatConfigSelectRsp,
  OperationOverviewData,
} from "./operation-records";
import { type BillingPerformance, StatDailyRevenue, StatSummaryData } from "./revenue-records";
import {
  GetAchievementDispensingPersonnelRsp,
  GetChargeGoodsAchievementRsp,
  GetExecuteSummaryRsp,
  WorkbenchRegistrationExpense,
} from "./work-records";

interface Period {
  /** nothing: today */
  beginDate?: Date | undefined;
  endDate?: Date | undefined;
}

interface EmployeeRows {
  employeeId: string;
  clinicId: string;
  offset: number;
  size: number;
}

const days = ({ beginDate = new Date(), endDate = new Date() }: Period) => ({
  beginDate: TimeUtils.formatDate(beginDate),
  endDate: TimeUtils.formatDate(endDate),
});

type ClinicPeriod = Period & { clinicId?: string | undefined };

const report = <T>(path: string, clazz: new () => T, { beginDate, endDate, ...others }: ClinicPeriod): Promise<T> =>
  KIVApiNetwork.get(path, {
    queryParameters: { ...days({ beginDate, endDate }), ...others },
    clearUndefined: true,
    clazz,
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

  static getWorkbenchRegistrationExpense(
    beginDate: Date,
    endDate: Date,
    clinicId: string,
    employeeId: string,
  ): Promise<WorkbenchRegistrationExpense | undefined> {
    return KIVApiNetwork.get("stat/revenue/overview/job-summary/income/doctor", {
      queryParameters: { ...days({ beginDate, endDate }), clinicId, doctorId: employeeId, offset: 0, size: 9 },
      clazz: WorkbenchRegistrationExpense,
    });
  }

  static getAchievementDispensingPersonnel({
    beginDate,
    endDate,
    ...others
  }: Period & { employeeId?: string; clinicId?: string }): Promise<GetAchievementDispensingPersonnelRsp | undefined> {
    return KIVApiNetwork.get("stat/achievement/dispensing/operation/personnel", {
      queryParameters: { dispensingStatus: "", processType: "", ...others, ...days({ beginDate, endDate }) },
      clazz: GetAchievementDispensingPersonnelRsp,
    });
  }

  static getExecuteSummary({
    beginDate,
    endDate,
    employeeId,
    clinicId,
    offset,
    size,
  }: Period & EmployeeRows): Promise<GetExecuteSummaryRsp | undefined> {
    return KIVApiNetwork.get("stat/execute/summary", {
      queryParameters: { ...days({ beginDate, endDate }), employeeId, clinicId, offset, size },
      clazz: GetExecuteSummaryRsp,
    });
  }

  /** What was billed, goods by goods; without `employees` by anybody. */
  static getChargeGoodsAchievement({
    beginDate,
    endDate,
    employees = [],
    clinicId,
    offset,
    size,
  }: Period & Omit<EmployeeRows, "employeeId"> & { employees?: string[] }): Promise<
    GetChargeGoodsAchievementRsp | undefined
  > {
    return KIVApiNetwork.get("stat/achievement/charge/goods", {
      queryParameters: {
        ...days({ beginDate, endDate }),
        ...{ employees: JSON.stringify(employees), clinicId, offset, size },
        ...{ employeeTypeEnum: "SELLER", copyWriterId: "", isContainOthersWriterAchievement: 1 },
      },
      clazz: GetChargeGoodsAchievementRsp,
    });
  }

  static getOperationOverviewDetail(query: ClinicPeriod): Promise<OperationOverviewData | undefined> {
    return report("stat/management/general", OperationOverviewData, query);
  }

  static getManagementRevenueOperationDaily(
    query: ClinicPeriod,
  ): Promise<GetManagementAnalysisOfOutpatients | undefined> {
    return report("stat/management/daily/report", GetManagementAnalysisOfOutpatients, query);
  }

  static getManagementRevenueRetailDetail(query: ClinicPeriod): Promise<GetAnalysisOfRetailPatients | undefined> {
    return report("stat/management/revenue/retail", GetAnalysisOfRetailPatients, query);
  }

  static getStatConfigSelect(): Promise<GetStatConfigSelectRsp | undefined> {
    return KIVApiNetwork.get("stat/config/select", { clazz: GetStatConfigSelectRsp });
  }
}
