/*
 * Requests the statistics reports and turns the replies into typed records. A method arranges its
 * filters and passes them to `read`, or to `report` where the usual handling of dates and absent
 * filters is enough; the bills behind the goods are posted directly instead. Nothing is kept
 * between calls, so they can run in any order. Reply classes are passed along as `clazz` because
 * some have getters that plain objects would lack.
 */
import { JsonMapper } from "@/common-base-module/json-mapper";
import { TimeUtils } from "@/common-base-module/time-utils";
import { type ApiRequestOptions, KIVApiNetwork } from "@/net/kiv-api-network";
import {
  GetAnalysisOfRetailPatients,
  GetManagementAnalysisOfOutpatients,
  GetStatConfigSelectRsp,
  InpatientWorkReportRsp,
  OperationOverviewData,
  type OutpatientSummary,
  PhysicPatientAnalysisData,
  VisitFigures,
} from "./operation-records";
import {
  AchievementScreeningInformationData,
  type BillingPerformance,
  EmployeesSelectionItem,
  GetRevenueExpenseReport,
  StatDailyRevenue,
  StatSummaryData,
} from "./revenue-records";
import { EmployeeTypeEnum } from "./stat-codes";
import {
  GetAchievementDispensingPersonnelRsp,
  GetChargeGoodsAchievementRsp,
  GetExecuteSummaryRsp,
  GetOperationChargeCashierListDetailRsp,
  WorkbenchCardInformation,
  WorkbenchDiagnosisTreatmentExpense,
  WorkbenchRegistrationExpense,
  WorkbenchTotalInvoicedAmountPersonTime,
} from "./work-records";

/** Loads a report. Its rows are plain objects; members that are null are left out. */
export const read = <T>(path: string, options?: ApiRequestOptions<T>): Promise<T> =>
  KIVApiNetwork.get(path, { ...options });

/**
 * Both days belong to the period, so a begin 40 days before the end covers 41 days.
 */
interface Period {
  /** absent: today */
  beginDate?: Date | undefined;
  /**
   * absent: today, so a period without either date is today alone
   */
  endDate?: Date | undefined;
}

/**
 * One employee's rows in one clinic, a page at a time. `GoodsQuery` takes over all but the
 * employee, since it filters by a list of them.
 */
interface EmployeeRows {
  employeeId: string;
  clinicId: string;
  offset: number;
  size: number;
}

/**
 * Formats both dates for the query. The defaults are evaluated at each call, so "today" stays
 * right in an app that runs past midnight. They apply to undefined only, not to null.
 */
const days = ({ beginDate = new Date(), endDate = new Date() }: Period) => ({
  beginDate: TimeUtils.formatDate(beginDate),
  endDate: TimeUtils.formatDate(endDate),
});

type ClinicPeriod = Period & { clinicId?: string | undefined };
type EmployeePeriod = ClinicPeriod & { employeeId?: string | undefined };

/** Filters for the performance of employees, and how it is counted. */
interface PerformanceQuery extends EmployeePeriod {
  employeeTypeEnum?: EmployeeTypeEnum;
  /**
   * 1 counts the registration fees, 0 leaves them out
   */
  includeReg?: Flag;
  includeWriter?: Flag;
  isContainOthersWriterAchievement?: Flag;
}

interface GoodsQuery extends Period, Omit<EmployeeRows, "employeeId"> {
  /**
   * ids; sent as JSON text in the query of the goods report, but as a plain array in the body of
   * the transaction report
   */
  employees?: string[];
  employeeTypeEnum?: EmployeeTypeEnum;
  /** only what this employee has entered in their name */
  copyWriterId?: string;
  isContainOthersWriterAchievement?: Flag;
}

/**
 * The form in which the service takes switches; `flag` converts a boolean to it.
 */
type Flag = 0 | 1;

/**
 * The common way to a report: the dates are taken out and formatted, the other members go into the
 * query under their own names. A member's name in `Q` is therefore the name of the parameter, and
 * renaming it changes the request.
 */
const report = <T, Q extends Period>(
  path: string,
  clazz: new () => T,
  { beginDate, endDate, ...others }: Q,
): Promise<T | undefined> =>
  read(path, {
    queryParameters: { ...days({ beginDate, endDate }), ...others },
    clearUndefined: true,
    clazz,
  });

/**
 * Undefined becomes 0, so a switch that should be on by default needs its own default of true
 * before it gets here, as `isIncludeReg` has.
 */
export const flag = (isSet: boolean | undefined): Flag => (isSet ? 1 : 0);

/** The reports on the work and income of clinics and employees. An empty `clinicId` means the whole chain. */
export class StatisticsAgent {
  static getStatSummaryData(
    beginDate: Date,
    endDate: Date,
    clinicId?: string,
    isIncludeReg = true,
    employeeId = "",
    employeeType?: EmployeeTypeEnum,
  ): Promise<StatSummaryData | undefined> {
    // Keeps the begin from lying after the end: from the 10th to the 8th becomes the 8th alone.
    // The end is the date that stays.
    const period = days({ beginDate: beginDate > endDate ? endDate : beginDate, endDate });
    return read("stat/revenue/overview/summary", {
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
    /**
     * "day" gives a row for each day, "month" one dated the first of the month
     */
    groupBy: "day" | "month";
  }): Promise<StatDailyRevenue[]> {
    // The reply is a bare array, so its rows are converted one by one below instead of through
    // `clazz`. Callers rely on this for `date`, which has to be a real Date.
    const rows = await read<object[] | undefined>("stat/revenue/overview/revenue/trend", {
      queryParameters: { clinicId, ...days({ beginDate, endDate }), ...others },
    });
    return (rows ?? []).map((row) => JsonMapper.deserialize(StatDailyRevenue, row));
  }

  /** The income from each employee's bills. */
  static queryStatAchievementChargeAll({
    beginDate,
    endDate,
    ...others
  }: PerformanceQuery): Promise<BillingPerformance | undefined> {
    // Without `clazz` the reply stays a plain object, which is enough for a type without getters.
    return read("sc/stat/achievement/charge/all/list-for-app", {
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
    // The employee's id goes out as `doctorId`. The page is fixed because the result type has only
    // counts and fees, no rows.
    return read("stat/revenue/overview/job-summary/income/doctor", {
      queryParameters: { ...days({ beginDate, endDate }), clinicId, doctorId: employeeId, offset: 0, size: 9 },
      clazz: WorkbenchRegistrationExpense,
    });
  }

  static getAchievementDispensingPersonnel({
    beginDate,
    endDate,
    ...others
  }: Period & { employeeId?: string; clinicId?: string }): Promise<GetAchievementDispensingPersonnelRsp | undefined> {
    // Callers can't set the two blank filters, as the parameter type has no members for them. The
    // dates come last and are the formatted ones.
    return read("stat/achievement/dispensing/operation/personnel", {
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
    // The filters are named one by one, so further members of the caller's object don't reach the
    // service.
    return read("stat/execute/summary", {
      queryParameters: { ...days({ beginDate, endDate }), employeeId, clinicId, offset, size },
      clazz: GetExecuteSummaryRsp,
    });
  }

  /** The billed goods, by default of all employees. */
  static getChargeGoodsAchievement({
    beginDate,
    endDate,
    employees = [],
    clinicId,
    offset,
    size,
    employeeTypeEnum = EmployeeTypeEnum.SELLER,
    copyWriterId = "",
    isContainOthersWriterAchievement = 1,
  }: GoodsQuery): Promise<GetChargeGoodsAchievementRsp | undefined> {
    // A query parameter holds a single text, hence the JSON: two employees become ["a","b"], none
    // becomes []. The role defaults to the seller.
    return read("stat/achievement/charge/goods", {
      queryParameters: {
        ...days({ beginDate, endDate }),
        employees: JSON.stringify(employees),
        clinicId,
        offset,
        size,
        employeeTypeEnum,
        copyWriterId,
        isContainOthersWriterAchievement,
      },
      clazz: GetChargeGoodsAchievementRsp,
    });
  }

  /** The bills behind `getChargeGoodsAchievement`. */
  static getChargeGoodsAchievementTransaction({
    beginDate = new Date(),
    endDate = new Date(),
    ...others
  }: Partial<GoodsQuery>): Promise<GetChargeGoodsAchievementRsp | undefined> {
    // Keeps hours, minutes and seconds, unlike a whole day: a begin at 14:30 leaves out the bills
    // of that morning.
    const moment = (date: Date) => TimeUtils.formatDate(date, "yyyy-MM-dd HH:mm:ss");
    // The other filters are sent as given; the defaults of `getChargeGoodsAchievement` don't apply
    // here.
    return KIVApiNetwork.post("stat/achievement/charge/transaction", {
      body: { ...others, beginDate: moment(beginDate), endDate: moment(endDate) },
      clazz: GetChargeGoodsAchievementRsp,
    });
  }

  /**
   * Takes no employee, because the figures are those of the signed-in user.
   */
  static getWorkbenchCardInformation(beginDate: Date, endDate: Date, clinicId: string) {
    return report("portal/overview/employee", WorkbenchCardInformation, { beginDate, endDate, clinicId });
  }

  static getWorkbenchDiagnosisTreatmentExpense(beginDate: Date, endDate: Date, employeeId: string) {
    const query = { beginDate, endDate, employeeId };
    return report("stat/revenue/overview/workbench/income/doctor", WorkbenchDiagnosisTreatmentExpense, query);
  }

  /**
   * The employee comes before the clinic here, but after it in `getStatSummaryData` and
   * `getWorkbenchRegistrationExpense`. Both are strings, so the compiler doesn't notice when they
   * are swapped.
   */
  static getWorkbenchTotalInvoicedAmountPersonTime(
    beginDate: Date,
    endDate: Date,
    employeeId?: string,
    clinicId?: string,
    scope?: string,
  ) {
    const query = { beginDate, endDate, employeeId, clinicId, scope };
    return report("stat/execute/overview/workbench/execute/amount", WorkbenchTotalInvoicedAmountPersonTime, query);
  }

  static getOperationChargeCashierListDetail(query: EmployeePeriod & { includeReg?: Flag }) {
    return report("stat/operation/charge/cashier/list", GetOperationChargeCashierListDetailRsp, query);
  }

  static getOutpatientSummaryDetail(query: EmployeePeriod) {
    return report("stat/outpatient/summary", VisitFigures, query);
  }

  static getManagementOutpatientDailyDetail(query: EmployeePeriod) {
    return report("stat/management/outpatient/daily", GetManagementAnalysisOfOutpatients, query);
  }

  static async getOutpatientSummary(query: { patientId: string }): Promise<OutpatientSummary[]> {
    const reply = await read<{ rows?: OutpatientSummary[] } | undefined>("stat/patient/index", {
      queryParameters: query,
    });
    // A missing reply and one without rows both give an empty list, as does a patient of another
    // chain.
    return reply?.rows ?? [];
  }

  static async getAchievementEmployeesSelection(
    beginDate: Date,
    endDate: Date,
    clinicId: string,
    employeeTypeEnum: EmployeeTypeEnum,
  ): Promise<EmployeesSelectionItem[] | undefined> {
    const rows = await read<object[] | undefined>("stat/revenue/employees/selection", {
      queryParameters: { ...days({ beginDate, endDate }), clinicId, employeeTypeEnum, includeWriter: 0 },
    });
    // Stays undefined without a reply, unlike `getRevenuesStatDetail`, which returns an empty
    // list; callers have to handle both cases.
    return rows?.map((row) => JsonMapper.deserialize(EmployeesSelectionItem, row));
  }

  static getAchievementScreeningInformation(
    beginDate: Date,
    endDate: Date,
    clinicId: string,
    isIncludeReg = true,
    includeWriter = true,
  ) {
    // The role is fixed to the seller, so the choices offered are those for sellers.
    return report("stat/achievement/charge/select", AchievementScreeningInformationData, {
      employeeTypeEnum: EmployeeTypeEnum.SELLER,
      beginDate,
      endDate,
      clinicId,
      includeReg: flag(isIncludeReg),
      includeWriter: flag(includeWriter),
    });
  }

  static getRevenueChargeReport(beginDate: Date, endDate: Date, clinicId: string, isIncludeReg = true) {
    const query = { beginDate, endDate, clinicId, includeReg: flag(isIncludeReg) };
    return report("stat/operation/charge/report/selection", GetRevenueExpenseReport, query);
  }

  /**
   * Registration fees are left out unless asked for, the opposite of `getStatSummaryData`.
   * `includeReg` is separated from the query so that the number is sent and not the boolean.
   */
  static queryStatRevenueHospitalSummary({ includeReg, ...query }: ClinicPeriod & { includeReg?: boolean }) {
    return report("sc/stat/revenue/overview/hospital/summary", StatSummaryData, {
      includeReg: flag(includeReg),
      ...query,
    });
  }

  static queryStatInpatientWorkReport({
    beginDate,
    endDate,
    ...others
  }: ClinicPeriod): Promise<InpatientWorkReportRsp | undefined> {
    // Doesn't go through `report`, which has no way to set `useBody`.
    return read("sc/stat/his/inpatient/work/report/ward", {
      queryParameters: { ...days({ beginDate, endDate }), ...others },
      clearUndefined: true,
      useBody: true,
      clazz: InpatientWorkReportRsp,
    });
  }

  static queryStatPhysicalPatientAnalysis(query: ClinicPeriod) {
    return report("sc/stat/his/pe/order/patient/analyse", PhysicPatientAnalysisData, query);
  }

  /**
   * Its `patientCompleteCount` equals the sum over the days of
   * `getManagementRevenueOperationDaily`, and its `retailTraffic` the `patientCount` of
   * `getManagementRevenueRetailDetail`.
   */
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
    // Calls `read` directly, since `report` would add a period.
    return read("stat/config/select", { clazz: GetStatConfigSelectRsp });
  }
}
