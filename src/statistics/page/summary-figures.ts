import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { mayEnter } from "@/home/home-tab/module-access";
import { type Clinic, ModuleIds } from "@/user-center/clinic";
import type { StatSummaryData } from "../data/revenue-records";
import { StatisticsAgent } from "../data/statistics-agent";
import type {
  DispensingPersonnelRow,
  GetChargeGoodsAchievementRsp,
  GetExecuteSummaryRsp,
  WorkbenchRegistrationExpense,
} from "../data/work-records";

/** Today's work. What isn't the employee's business is absent. Kept as JSON between two openings of the page. */
export interface SummaryFigures {
  /** what his bills have brought in */
  statSummaryDetail?: StatSummaryData | undefined;
  disposingStatSummaryDetail?: DispensingPersonnelRow | undefined;
  doctorStatSummaryDetail?: WorkbenchRegistrationExpense | undefined;
  statClinicSummaryDetail?: StatSummaryData | undefined;
  treatmentExecuteDetail?: GetExecuteSummaryRsp | undefined;
  chargeGoodsAchievementDetail?: GetChargeGoodsAchievementRsp | undefined;
}

export async function loadSummaryFigures(clinic: Clinic, employeeId: string): Promise<SummaryFigures> {
  const today = new Date();
  const clinicId = clinic.clinicId ?? "";
  const ifIn = <T>(modules: ModuleIds[], load: () => Promise<T>) =>
    mayEnter(clinic, modules) ? load() : Promise.resolve(undefined);
  const billing = [ModuleIds.MODULE_ID_OUTPATIENT, ModuleIds.MODULE_ID_CHARGE];
  const rows = { clinicId, offset: 0, size: 100 };
  const [own, dispensing, doctor, whole, executed, goods] = await Promise.all([
    ifIn(billing, () => StatisticsAgent.getStatSummaryData(today, today, clinicId, true, employeeId)),
    ifIn([ModuleIds.MODULE_ID_PHARMACY], () =>
      StatisticsAgent.getAchievementDispensingPersonnel({ clinicId, employeeId }),
    ),
    ifIn([ModuleIds.MODULE_ID_OUTPATIENT], () =>
      StatisticsAgent.getWorkbenchRegistrationExpense(today, today, clinicId, employeeId),
    ),
    ifIn([ModuleIds.MODULE_ID_STATISTICS], () => StatisticsAgent.getStatSummaryData(today, today, clinicId)),
    ifIn([ModuleIds.MODULE_ID_NURSE_STATION], () => StatisticsAgent.getExecuteSummary({ ...rows, employeeId })),
    ifIn(billing, () => StatisticsAgent.getChargeGoodsAchievement({ ...rows, employees: [employeeId] })),
  ]);
  return {
    statSummaryDetail: own,
    disposingStatSummaryDetail: dispensing?.list?.[0],
    doctorStatSummaryDetail: doctor,
    statClinicSummaryDetail: whole,
    treatmentExecuteDetail: executed,
    chargeGoodsAchievementDetail: goods,
  };
}

export interface SummaryCard {
  title: string;
  items: { title: string; count: number | string | undefined }[];
}

const money = (amount: number | undefined) => KIVUtils.formatPrice(amount ?? 0);

/** A card for each kind of work that the employee does. */
export function summaryCards(figures: SummaryFigures, clinic: Clinic | undefined): SummaryCard[] {
  const { statSummaryDetail: own, disposingStatSummaryDetail: dispensing, doctorStatSummaryDetail: doctor } = figures;
  const { statClinicSummaryDetail: whole, chargeGoodsAchievementDetail: goods } = figures;
  const executed = figures.treatmentExecuteDetail?.summary;
  const feeOf = (name: string) => whole?.feeTypes?.find((fee) => fee.name === name)?.value;
  const cards: [ModuleIds[], SummaryCard][] = [
    [
      [ModuleIds.MODULE_ID_STATISTICS],
      {
        title: "门店收入",
        items: [
          { title: "总收入", count: money(whole?.totalAmount) },
          { title: "挂号费", count: money(feeOf("挂号费")) },
          { title: "治疗费", count: money(feeOf("治疗费")) },
        ],
      },
    ],
    [
      [ModuleIds.MODULE_ID_OUTPATIENT],
      {
        title: "我的门诊",
        items: [
          { title: "挂号人次", count: doctor?.totalCount },
          { title: "已诊", count: doctor?.treatedCount },
          { title: "待诊", count: doctor?.treatingCount },
        ],
      },
    ],
    [
      [ModuleIds.MODULE_ID_OUTPATIENT, ModuleIds.MODULE_ID_CHARGE],
      {
        title: "我的开单",
        items: [
          { title: "开单收入", count: money(own?.totalAmount) },
          { title: "项目种数", count: goods?.total },
        ],
      },
    ],
    [
      [ModuleIds.MODULE_ID_PHARMACY],
      {
        title: "我的发药",
        items: [
          { title: "发药单数", count: dispensing?.dispensingNumber },
          { title: "发药处方", count: dispensing?.__allPrescriptionCount },
          { title: "发药种数", count: dispensing?.typeNumber },
        ],
      },
    ],
    [
      [ModuleIds.MODULE_ID_NURSE_STATION],
      {
        title: "我的执行",
        items: [
          { title: "执行次数", count: executed?.totalCount },
          { title: "服务人数", count: executed?.servicePersonCount },
          { title: "执行金额", count: money(executed?.totalActualAmount) },
        ],
      },
    ],
  ];
  return cards.flatMap(([modules, card]) => (mayEnter(clinic, modules) ? card : []));
}
