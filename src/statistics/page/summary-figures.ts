import { TimeUtils } from "@/common-base-module/time-utils";
import { OnlinePropertyConfigProvider } from "@/data/settings/online-property-config-provider";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import type { Clinic } from "@/user-center/clinic";
import { ModuleIds } from "@/user-center/clinic-codes";
import { mayEnter } from "@/user-center/module-access";
import { counted, dispensingFigures, type Figure, known, treatmentFigures } from "../data/figures";
import { reportModules } from "../data/report-modules";
import type { StatSummaryData } from "../data/revenue-records";
import { StatSummaryCardType } from "../data/stat-codes";
import { StatisticsAgent } from "../data/statistics-agent";
import type {
  DispensingPersonnelRow,
  GetExecuteSummaryRsp,
  WorkbenchCardInformation,
  WorkbenchRegistrationExpense,
} from "../data/work-records";

/**
 * The figures of today's work. Members are undefined if they don't concern the employee or the clinic doesn't show them
 * to him. Stored as JSON to show them immediately the next time.
 */
export interface SummaryFigures {
  /** the money that he has taken */
  statSummaryDetail?: WorkbenchCardInformation | undefined;
  disposingStatSummaryDetail?: DispensingPersonnelRow | undefined;
  doctorStatSummaryDetail?: WorkbenchRegistrationExpense | undefined;
  statClinicSummaryDetail?: StatSummaryData | undefined;
  treatmentExecuteDetail?: GetExecuteSummaryRsp | undefined;
  /** what he billed: the number of different goods and the amount */
  chargeGoodsAchievementDetail?: { count: number | undefined; amount: number } | undefined;
  /** the number of billed lines */
  chargeGoodsAchievementTransactionDetail?: { count: number | undefined } | undefined;
}

/**
 * The kinds of work that the employee has rights for and that the clinic offers. A head office serves nobody, and a
 * drugstore treats nobody.
 */
function workOf(clinic: Clinic | undefined) {
  const serves = (...modules: ModuleIds[]) => !clinic?.isChainAdminClinic && mayEnter(clinic, modules);
  const treats = (...modules: ModuleIds[]) => !clinic?.isDrumelo && serves(...modules);
  return {
    consults: treats(ModuleIds.MODULE_ID_OUTPATIENT, ModuleIds.hospitalOutpatientStation),
    executes: treats(ModuleIds.MODULE_ID_NURSE_STATION),
    charges: serves(ModuleIds.MODULE_ID_CHARGE, ModuleIds.hospitalChargeStation),
    dispenses: serves(ModuleIds.MODULE_ID_PHARMACY, ModuleIds.hospitalPharmacyStation),
    manages: mayEnter(clinic, reportModules.operations),
  };
}

export async function loadSummaryFigures(clinic: Clinic, employeeId: string): Promise<SummaryFigures> {
  const today = new Date();
  const { clinicId = "", isChainAdminClinic } = clinic;
  const permission = await OnlinePropertyConfigProvider.instance.getClinicDataPermission();
  const { consults, executes, charges, dispenses, manages } = workOf(clinic);
  const seesAccounts = charges && !permission?.cashierNotAllowedCheckAccount;
  const seesBilling = seesAccounts || (consults && !permission?.doctorNotAllowedOutpatientFee);
  const rows = { clinicId, offset: 0, size: 100 };
  // this request needs exact times, so both ends of the day are sent
  const wholeDay = { beginDate: TimeUtils.getTodayStart(), endDate: TimeUtils.getTodayEnd() };
  const billing = { ...rows, ...wholeDay, employees: [employeeId] };
  const [takings, dispensing, doctor, whole, executed, goods, lines] = await Promise.all([
    seesAccounts ? StatisticsAgent.getWorkbenchCardInformation(today, today, clinicId) : undefined,
    dispenses ? StatisticsAgent.getAchievementDispensingPersonnel({ clinicId, employeeId }) : undefined,
    consults ? StatisticsAgent.getWorkbenchRegistrationExpense(today, today, clinicId, employeeId) : undefined,
    manages ? StatisticsAgent.getStatSummaryData(today, today, isChainAdminClinic ? "" : clinicId) : undefined,
    executes ? StatisticsAgent.getExecuteSummary({ ...rows, employeeId }) : undefined,
    seesBilling ? StatisticsAgent.getChargeGoodsAchievement(billing) : undefined,
    seesBilling ? StatisticsAgent.getChargeGoodsAchievementTransaction(billing) : undefined,
  ]);
  return {
    statSummaryDetail: takings,
    disposingStatSummaryDetail: dispensing?.list?.[0],
    doctorStatSummaryDetail: doctor,
    statClinicSummaryDetail: whole,
    treatmentExecuteDetail: executed,
    chargeGoodsAchievementDetail: goods?.total && { count: goods.total.count, amount: goods.total.totalSum },
    chargeGoodsAchievementTransactionDetail: lines?.total && { count: lines.total.count },
  };
}

export interface SummaryCard {
  title: string;
  figures: Figure[];
  /** the report with more details */
  url?: string;
}

const dailyReport = (type: StatSummaryCardType) => `${URLProtocols.STAT_PERFORMANCE}?type=${type}`;

/** A card for each kind of work that the employee does. */
export function summaryCards(figures: SummaryFigures, clinic: Clinic | undefined): SummaryCard[] {
  const {
    statSummaryDetail: takings,
    disposingStatSummaryDetail: dispensing,
    doctorStatSummaryDetail: doctor,
  } = figures;
  const { statClinicSummaryDetail: whole, chargeGoodsAchievementDetail: goods } = figures;
  const executed = figures.treatmentExecuteDetail?.summary;
  const cards: (SummaryCard | false | undefined)[] = [
    whole && {
      title: "门店收入",
      url: URLProtocols.STAT_CLINIC_PERFORMANCE,
      figures: [
        { title: "总收入", count: whole.totalAmount },
        ...known([{ title: "退费金额", count: whole.refundAmount }, counted("消费人数", whole.patientCount)]),
      ],
    },
    doctor && {
      title: "我的门诊",
      url: dailyReport(StatSummaryCardType.outpatientDailyReport),
      figures: [
        counted("挂号人次", doctor.totalCount),
        counted("已诊", doctor.treatedCount),
        counted("待诊", doctor.treatingCount),
      ],
    },
    takings && {
      title: "我的收银",
      url: dailyReport(StatSummaryCardType.chargeDailyReport),
      figures: [
        { title: "实收金额", count: takings.amount },
        counted("收费笔数", takings.chargeCount),
        counted("退费笔数", takings.refundCount),
      ],
    },
    goods && {
      title: "我的开单",
      figures: [
        { title: "开单收入", count: goods.amount },
        counted("项目种数", goods.count),
        counted("开单条数", figures.chargeGoodsAchievementTransactionDetail?.count),
      ],
    },
    workOf(clinic).dispenses && {
      title: "我的发药",
      url: dailyReport(StatSummaryCardType.dispensingDailyReport),
      figures: dispensingFigures(dispensing),
    },
    executed && {
      title: "我的执行",
      url: dailyReport(StatSummaryCardType.treatmentAndPhysiotherapy),
      figures: treatmentFigures(executed),
    },
  ];
  return cards.filter((card) => !!card);
}
