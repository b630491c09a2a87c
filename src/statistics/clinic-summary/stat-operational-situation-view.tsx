/*
 * Draws the section on customers and visits, in one variant for clinics and one for hospitals. A
 * single SituationReport feeds all of it: renderBaseData shows the customer flow as a grid, and
 * renderCards hands each kind of patient its own part of the report. The cards are plain functions
 * that hold no state and accept missing parts. The hospital view inherits the bloc and the grid
 * and replaces only the cards.
 */
import type { ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { counted } from "../data/figures";
import type {
  GetAnalysisOfRetailPatients,
  InpatientWorkReportRsp,
  PhysicPatientAnalysisData,
  VisitFigures,
} from "../data/operation-records";
import { StatisticsUtils } from "../filter/statistics-utils";
import { FigureGrid } from "../views/performance-stat-item";
import { PieChartView } from "../views/pie-chart-view";
import { StatCard } from "../views/stat-card";
import { TextRows } from "../views/text-rows";
import { type SituationReport, StatOperationalSituationViewBloc } from "./summary-blocs";
import { SummarySection } from "./summary-section";

/**
 * The chart compares numbers of visits, the grid below it their income. Both come from one merged
 * object, because the service reports them in different places.
 */
const OutpatientCard = ({ visits }: { visits: VisitFigures }) => (
  <StatCard title="门诊患者分析">
    <PieChartView
      title="完诊人次"
      data={[
        { label: "初诊", value: visits.firstVisitPatientCount, color: Colors.mainColor },
        { label: "复诊", value: visits.returnVisitPatientCount, color: Colors.theme4 },
      ]}
    />
    <FigureGrid
      columns={2}
      figures={[
        { title: "初诊收入", count: visits.firstVisitAmount },
        { title: "复诊收入", count: visits.returnVisitAmount },
        { title: "初诊客单价", count: visits.firstVisitAmountPerSheet },
        { title: "复诊客单价", count: visits.returnVisitAmountPerSheet },
      ]}
    />
  </StatCard>
);

/**
 * Without sales data the card is still drawn, with every figure undefined rather than 0.
 */
const RetailCard = ({ sales = {} }: { sales: GetAnalysisOfRetailPatients | undefined }) => (
  <StatCard title="零售患者分析">
    <PieChartView
      title="零售人次"
      data={[
        { label: "新客", value: sales.newPatientCount, color: Colors.mainColor },
        { label: "老客", value: sales.oldPatientCount, color: Colors.theme4 },
      ]}
    />
    <FigureGrid
      columns={2}
      figures={[
        { title: "新客收入", count: sales.newAmount },
        { title: "老客收入", count: sales.oldAmount },
      ]}
    />
  </StatCard>
);

/**
 * The nested defaults cover a missing report as well as a report without a summary. In the totals
 * a missing number stays unknown, but in the rows it is written as 0. A ward with 3 admissions, 2
 * discharges and 18 patients reads "入院3，出院2" and, at the end, "在院18". Without ward data, no rows
 * are passed on.
 */
const InpatientCard = ({ wards: { summary = {}, data } = {} }: { wards: InpatientWorkReportRsp | undefined }) => (
  <StatCard title="住院患者分析">
    <FigureGrid
      columns={4}
      figures={[
        counted("入院", summary.admittedCount),
        counted("出院", summary.dischargedCount),
        counted("在院", summary.inHospitalCount),
        counted("平均住院日", summary.averageDays),
      ]}
    />
    <TextRows
      rows={data?.map(({ wardName, admittedCount = 0, dischargedCount = 0, inHospitalCount = 0 }) => ({
        title: wardName,
        content1: `入院${admittedCount}，出院${dischargedCount}`,
        tailContent: `在院${inHospitalCount}`,
      }))}
    />
  </StatCard>
);

/**
 * The first three figures are numbers of people and go through counted; the last two are amounts
 * and are passed as they are.
 */
const CheckUpCard = ({ checkUps = {} }: { checkUps: PhysicPatientAnalysisData | undefined }) => (
  <StatCard title="体检患者分析">
    <FigureGrid
      figures={[
        counted("体检人次", checkUps.totalCount),
        counted("个检", checkUps.personalCount),
        counted("团检", checkUps.groupCount),
        { title: "体检收入", count: checkUps.amount },
        { title: "客单价", count: checkUps.amountPerPatient },
      ]}
    />
  </StatCard>
);

/** Combines the figures of visits. Their number is in the customer flow, their income only in the analysis. */
const visitsOf = ({ customerFlowStatistics, analysisOutpatients }: SituationReport): VisitFigures => ({
  ...customerFlowStatistics,
  ...analysisOutpatients?.summary,
});

/** The number of customers and the reasons for their visits. */
export class StatOperationalSituationView extends SummarySection<SituationReport> {
  /**
   * The hospital view uses this bloc too, so the parts that only its cards show have to come with
   * the same report.
   */
  override bloc = new StatOperationalSituationViewBloc(this.props);
  protected override readonly title = "客流统计";

  /**
   * A report without customer flow is treated as an empty one, so the grid keeps its titles.
   */
  protected override renderBaseData({ customerFlowStatistics: flow = {} }: SituationReport): ReactNode {
    // for a whole chain, customers of any of its clinics count as known
    const isChain = !this.bloc.currentState.currentClinic.id;
    // These two are only added for users who may see visits. That makes six figures in two rows of
    // three; without them, the remaining four fill one row of four.
    const visits = [counted("完诊人次", flow.patientCompleteCount), counted("完诊付费", flow.patientCompletePayCount)];
    return (
      <FigureGrid
        columns={StatisticsUtils.containVisits() ? 3 : 4}
        figures={[
          counted("到店人数", flow.arrivalPeopleCount),
          counted("新客", isChain ? flow.chainClinicNewCustomers : flow.clinicNewCustomers),
          counted("老客", isChain ? flow.chainClinicOldCustomers : flow.clinicOldCustomers),
          ...(StatisticsUtils.containVisits() ? visits : []),
          counted("零售人次", flow.retailTraffic),
        ]}
      />
    );
  }

  /**
   * The outpatient card follows the same permission as the visits in the grid. When visitsOf
   * merges its two sources, a field that both contain is taken from the analysis.
   */
  protected override renderCards(report: SituationReport): ReactNode {
    return (
      <>
        {StatisticsUtils.containVisits() && <OutpatientCard visits={visitsOf(report)} />}
        <RetailCard sales={report.retailPatientAnalysis} />
      </>
    );
  }
}

/** The same for a hospital, including wards and check-ups. */
export class StatOperationSituationHospitalView extends StatOperationalSituationView {
  /**
   * Unlike the clinic's version, this one shows the outpatient card without asking containVisits,
   * while the inherited grid still does. Wards and check-ups may be missing from the report; their
   * cards then appear without figures.
   */
  protected override renderCards(report: SituationReport): ReactNode {
    return (
      <>
        <OutpatientCard visits={visitsOf(report)} />
        <InpatientCard wards={report.inpatientWardData} />
        <CheckUpCard checkUps={report.physicalPatientAnalysis} />
        <RetailCard sales={report.retailPatientAnalysis} />
      </>
    );
  }
}
