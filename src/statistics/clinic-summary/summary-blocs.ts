/*
 * Loads the reports behind three sections of the summary: income, billing by employee and numbers
 * of patients. Each bloc gives its base class a filter and a clinic, and its `load` turns a query
 * into one report object. The first two also request the counting notes once and add them to each
 * report. Whether the signed-in clinic is a hospital decides on some of the requests. The billing
 * bloc may drop the chosen employee and load again.
 */
import { min, subYears } from "date-fns";
import { userCenter } from "@/user-center/user-center";
import type {
  GetAnalysisOfRetailPatients,
  GetManagementAnalysisOfOutpatients,
  GetStatConfigSelectRsp,
  InpatientWorkReportRsp,
  OperationOverviewData,
  PhysicPatientAnalysisData,
} from "../data/operation-records";
import type { BillingPerformance, StatSummaryData } from "../data/revenue-records";
import { EmployeeTypeEnum } from "../data/stat-codes";
import { flag, StatisticsAgent } from "../data/statistics-agent";
import type { ChargeGoodsAchievement } from "../data/work-records";
import {
  dropEmployee,
  type EmployeeChoices,
  employeesOf,
  SAVE_STATISTICS_OPERATION_FILTER_STATUS,
  SAVE_STATISTICS_REVENUE_FILTER_STATUS,
  StatFilter,
} from "../filter/stat-filter";
import { loadBillingPerformance } from "../report/billing-performance";
import { loadRegistrationFeeStr } from "../report/registration-fee-name";
import { ReportBloc, type ReportQuery, type ReportStart } from "../report/report-bloc";
import { RevenueBloc } from "../report/revenue-bloc";

/**
 * A function, not a constant, so that each load asks about the clinic signed in at that time.
 * Without a clinic the answer is false.
 */
const isHospital = () => !!userCenter.clinic?.isNormalHospital;

/**
 * The clinic's rules for counting and its names for fees. They only explain the figures, so the report also works
 * without them.
 */
interface CountingNotes {
  /**
   * Its request may fail without failing the report, so readers must cope with `undefined`.
   */
  statAchievementCommissionConfig: GetStatConfigSelectRsp | undefined;
  registrationFeeStr: string | undefined;
}

async function loadCountingNotes(): Promise<CountingNotes> {
  const [statAchievementCommissionConfig, registrationFeeStr] = await Promise.all([
    StatisticsAgent.getStatConfigSelect().catchIgnore(),
    loadRegistrationFeeStr(),
  ]);
  return { statAchievementCommissionConfig, registrationFeeStr };
}

export interface OperationReport extends CountingNotes {
  statSummaryData: StatSummaryData;
}

export class StatOperationViewBloc extends RevenueBloc<OperationReport> {
  /**
   * Requested once per bloc. Each load awaits this same promise, so a changed filter doesn't
   * request the notes again.
   */
  private readonly notes = loadCountingNotes();

  /**
   * `clinic` goes to the base class separately and isn't part of the filter. `start` is spread
   * last, so its values win over the defaults set here.
   */
  constructor({ clinic, ...start }: ReportStart = {}) {
    const sharedPreferencesKey = SAVE_STATISTICS_OPERATION_FILTER_STATUS;
    super(new StatFilter({ canRegistration: true, sharedPreferencesKey, ...start }), clinic);
  }

  protected override loadChoices(beginDate: Date, endDate: Date) {
    return StatisticsAgent.getRevenueChargeReport(beginDate, endDate, "");
  }

  protected override async load({ beginDate, endDate, clinicId, isIncludeReg }: ReportQuery): Promise<OperationReport> {
    // The two services take the same filters in different forms: the hospital's as an object with
    // `includeReg`, the other as positional arguments.
    const summary = await (isHospital()
      ? StatisticsAgent.queryStatRevenueHospitalSummary({ beginDate, endDate, clinicId, includeReg: isIncludeReg })
      : StatisticsAgent.getStatSummaryData(beginDate, endDate, clinicId, isIncludeReg));
    // A missing reply becomes an empty object, so that cards can read its fields without a check.
    return { statSummaryData: summary ?? {}, ...(await this.notes) };
  }
}

export interface PerformanceReport extends CountingNotes {
  achievement: BillingPerformance;
  employees: EmployeeChoices;
}

export class StatPerformanceRevenueViewBloc extends ReportBloc<PerformanceReport> {
  private readonly notes = loadCountingNotes();

  constructor({ clinic, ...start }: ReportStart = {}) {
    const offered = { canIncludeWriter: true, canRegistration: true, canSelectEmployee: true };
    const sharedPreferencesKey = SAVE_STATISTICS_REVENUE_FILTER_STATUS;
    super(new StatFilter({ ...offered, sharedPreferencesKey, ...start }), clinic);
  }

  /**
   * The employees offered by the view don't come from here but with the report, from
   * `loadEmployees`.
   */
  protected override loadChoices(beginDate: Date, endDate: Date) {
    return StatisticsAgent.getAchievementScreeningInformation(beginDate, endDate, "");
  }

  /**
   * Checks the chosen employee against the clinic's lists before it asks for the billing. If he
   * isn't in them, it starts again without him. The second pass has no employee and skips the
   * check, so it can't repeat endlessly.
   */
  protected override async load(query: ReportQuery): Promise<PerformanceReport> {
    // Not awaited here: without a chosen employee, the lists and the billing load at the same
    // time.
    const choices = loadEmployees(query);
    // Stays empty if no employee is chosen or there is no list to compare with; then the query is
    // used as it is.
    const known = query.employee && employeesOf(await choices, query.employeeType);
    // With employee 7 chosen and only 1 and 2 in the list, the report is loaded for all employees.
    if (known && !known.some(({ id }) => id === query.employee!.id)) return this.load(this.forAll(query));
    const [achievement = {}, employees] = await Promise.all([loadBillingPerformance(query), choices]);
    return { achievement, employees, ...(await this.notes) };
  }

  /** What an employee has billed in the shown period, counted by the same rules. */
  async loadBilledGoods(employeeId: string): Promise<ChargeGoodsAchievement[]> {
    // These are the filters at the time of the call. The employee comes from the argument, not
    // from the filter.
    const { beginDate, endDate, clinicId, employeeType, isContainOthersWriterAchievement } =
      this.currentState.paramOptions;
    // Asks for a single page of 100 entries, starting with the first.
    const reply = await StatisticsAgent.getChargeGoodsAchievement({
      beginDate,
      endDate,
      clinicId,
      employees: [employeeId],
      employeeTypeEnum: employeeType,
      isContainOthersWriterAchievement: flag(isContainOthersWriterAchievement),
      offset: 0,
      size: 100,
    });
    return reply?.data ?? [];
  }

  /** The query without its employee, whom the clinic doesn't have. The filter forgets him, too. */
  private forAll(query: ReportQuery): ReportQuery {
    // The state's filter and the bloc's own `filters` both hold the choice, so he is removed from
    // both.
    const { filter, currentClinic } = this.currentState;
    // not for an answer that comes after another clinic was chosen
    if (query.clinicId === currentClinic.id) for (const filters of [filter, this.filters]) dropEmployee(filters);
    // A copy, so the caller's query keeps its employee. He is left out here even if the clinic has
    // changed and the filters were not touched.
    return { ...query, employee: undefined };
  }
}

/**
 * The employees to choose from. Those of the whole past year are loaded, because the period is chosen at the same time.
 */
async function loadEmployees({ beginDate, clinicId }: ReportQuery): Promise<EmployeeChoices> {
  // One value for both requests, so that their periods end at the same moment.
  const now = new Date();
  // The results keep the order of the types: sellers first, then agents. Changing one order
  // without the other would swap the lists. The earlier date wins: a period from last week still
  // loads a year, one from two years ago loads two. Each request ignores its own failure, so the
  // other list survives.
  const [achievementEmployeesSelectionData, includeEmployeesSelectionData] = await Promise.all(
    [EmployeeTypeEnum.SELLER, EmployeeTypeEnum.AGENT].map((type) =>
      StatisticsAgent.getAchievementEmployeesSelection(
        min([beginDate, subYears(now, 1)]),
        now,
        clinicId,
        type,
      ).catchIgnore(),
    ),
  );
  return { achievementEmployeesSelectionData, includeEmployeesSelectionData };
}

export interface SituationReport {
  customerFlowStatistics: OperationOverviewData | undefined;
  analysisOutpatients: GetManagementAnalysisOfOutpatients | undefined;
  retailPatientAnalysis: GetAnalysisOfRetailPatients | undefined;
  /** only for hospitals */
  inpatientWardData: InpatientWorkReportRsp | undefined;
  physicalPatientAnalysis: PhysicPatientAnalysisData | undefined;
}

export class StatOperationalSituationViewBloc extends ReportBloc<SituationReport> {
  constructor({ clinic, ...start }: ReportStart = {}) {
    super(new StatFilter(start), clinic);
  }

  protected override async load({ beginDate, endDate, clinicId }: ReportQuery): Promise<SituationReport> {
    // Only the period and the clinic are passed on; other fields of the query don't affect this
    // report.
    const query = { beginDate, endDate, clinicId };
    // The names must stay in the order of the requests below. Outside hospitals the last two are
    // plain `undefined`, which `Promise.all` passes through without a request. Errors aren't
    // caught here, so one failed request fails the whole load.
    const [
      customerFlowStatistics,
      analysisOutpatients,
      retailPatientAnalysis,
      inpatientWardData,
      physicalPatientAnalysis,
    ] = await Promise.all([
      StatisticsAgent.getOperationOverviewDetail(query),
      StatisticsAgent.getManagementRevenueOperationDaily(query),
      StatisticsAgent.getManagementRevenueRetailDetail(query),
      isHospital() ? StatisticsAgent.queryStatInpatientWorkReport(query) : undefined,
      isHospital() ? StatisticsAgent.queryStatPhysicalPatientAnalysis(query) : undefined,
    ]);
    return {
      customerFlowStatistics,
      analysisOutpatients,
      retailPatientAnalysis,
      inpatientWardData,
      physicalPatientAnalysis,
    };
  }
}
