import type { DataPermission } from "@/data/settings/data-permission";
import { OnlinePropertyConfigProvider } from "@/data/settings/online-property-config-provider";
import { userCenter } from "@/user-center/user-center";
import type { VisitFigures } from "../data/operation-records";
import type { NamedAmount, StatSummaryData } from "../data/revenue-records";
import { sumOf } from "../data/shares";
import { EmployeeTypeEnum, FeeTypeId } from "../data/stat-codes";
import { flag, StatisticsAgent } from "../data/statistics-agent";
import type {
  DispensingPersonnelRow,
  GetChargeGoodsAchievementRsp,
  GetExecuteSummaryRsp,
  WorkbenchCardInformation,
  WorkbenchDiagnosisTreatmentExpenseHeaderItem,
} from "../data/work-records";
import { ReportBloc, type ReportQuery } from "../report/report-bloc";

// The query of a daily report. These are always about the signed-in employee.

const own = ({ beginDate, endDate, clinicId }: ReportQuery) => ({
  beginDate,
  endDate,
  clinicId,
  employeeId: userCenter.employee?.id ?? "",
});
const loadPermission = () => OnlinePropertyConfigProvider.instance.getClinicDataPermission();

export interface ChargeReport {
  statSummaryDetail?: StatSummaryData | undefined;
  takings?: WorkbenchCardInformation | undefined;
  /** whether the clinic doesn't show its cashiers the takings */
  isBarred: boolean;
}

export class PerformanceStatChargeViewBloc extends ReportBloc<ChargeReport> {
  protected override async load(query: ReportQuery): Promise<ChargeReport> {
    if ((await loadPermission())?.cashierNotAllowedCheckAccount) return { isBarred: true };
    const { beginDate, endDate, clinicId, employeeId } = own(query);
    const { isIncludeReg } = query;
    const [statSummaryDetail, cashiers] = await Promise.all([
      StatisticsAgent.getStatSummaryData(
        beginDate,
        endDate,
        clinicId,
        isIncludeReg,
        employeeId,
        EmployeeTypeEnum.CASHIER,
      ),
      StatisticsAgent.getOperationChargeCashierListDetail({ ...own(query), includeReg: flag(isIncludeReg) }),
    ]);
    return { statSummaryDetail, takings: cashiers?.list?.[0], isBarred: false };
  }
}

export class PerformanceStatDispensingViewBloc extends ReportBloc<DispensingPersonnelRow> {
  protected override async load(query: ReportQuery): Promise<DispensingPersonnelRow> {
    return (await StatisticsAgent.getAchievementDispensingPersonnel(own(query)))?.list?.[0] ?? {};
  }
}

export interface TreatmentReport {
  executeSummary: GetExecuteSummaryRsp | undefined;
  /** what he has billed */
  statSummaryDetail: GetChargeGoodsAchievementRsp | undefined;
}

export class PerformanceStatTreatmentViewBloc extends ReportBloc<TreatmentReport> {
  protected override async load(query: ReportQuery): Promise<TreatmentReport> {
    const rows = { ...own(query), offset: 0, size: 100 };
    const [executeSummary, statSummaryDetail] = await Promise.all([
      StatisticsAgent.getExecuteSummary(rows),
      StatisticsAgent.getChargeGoodsAchievement({ ...rows, employees: [rows.employeeId] }),
    ]);
    return { executeSummary, statSummaryDetail };
  }
}

export interface DoctorReport {
  visits: VisitFigures | undefined;
  prescriptionCount: number | undefined;
  registrationFee: number;
  /** only those that he may see */
  feeTypes: NamedAmount[];
  dataPermission: DataPermission | undefined;
}

export class PerformanceStatDoctorViewBloc extends ReportBloc<DoctorReport> {
  protected override async load(query: ReportQuery): Promise<DoctorReport> {
    const { beginDate, endDate, clinicId, employeeId } = own(query);
    const [visits, billed, income, dataPermission] = await Promise.all([
      StatisticsAgent.getOutpatientSummaryDetail(own(query)),
      StatisticsAgent.getWorkbenchTotalInvoicedAmountPersonTime(beginDate, endDate, employeeId, clinicId),
      StatisticsAgent.getWorkbenchDiagnosisTreatmentExpense(beginDate, endDate, employeeId),
      loadPermission(),
    ]);
    const isRegistration = ({ prop }: WorkbenchDiagnosisTreatmentExpenseHeaderItem) => prop === FeeTypeId.regFee;
    const { doctorNotAllowedRegistrationFee: hidesFee, doctorNotAllowedOutpatientFee: hidesOthers } =
      dataPermission ?? {};
    const shown = (income?.displayFeeTypes ?? []).filter((type) => !(isRegistration(type) ? hidesFee : hidesOthers));
    const amounts = (types: typeof shown) => types.map(({ label: name, _data: value }) => ({ name, value }));
    return {
      visits,
      prescriptionCount: billed?.prescriptionCount,
      registrationFee: sumOf(amounts(shown.filter(isRegistration))),
      feeTypes: amounts(shown),
      dataPermission,
    };
  }
}
