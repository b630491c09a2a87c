/*
 * Shows what was billed in a period: a first card with the total and the average per patient, then
 * a table with the billing rows. The base class decides when the two render methods run and hands
 * them the loaded report. A tap on a row asks the same bloc for that doctor's goods, so the panel
 * follows the filters set at that moment.
 */
import type { ReactNode } from "react";
import { loadToOpen } from "@/base-ui/toast/load-to-open";
import { counted } from "../data/figures";
import type { BillingPerformanceData } from "../data/revenue-records";
import type { EmployeeChoices } from "../filter/stat-filter";
import { BillingPerformanceListView } from "../views/billing-performance-list-view";
import { showRowsPanel } from "../views/percent-panel";
import { FigureGrid } from "../views/performance-stat-item";
import { CardNote, StatCard } from "../views/stat-card";
import { billedGoodsRows, TextRows } from "../views/text-rows";
import { TotalLine } from "../views/total-line";
import { performanceRules } from "./counting-rules";
import { type PerformanceReport, StatPerformanceRevenueViewBloc } from "./summary-blocs";
import { SummarySection } from "./summary-section";

/** The amounts billed by each employee. */
export class StatPerformanceRevenueView extends SummarySection<PerformanceReport, StatPerformanceRevenueViewBloc> {
  override bloc = new StatPerformanceRevenueViewBloc(this.props);
  protected override readonly title = "业绩合计";

  protected override get employees(): EmployeeChoices {
    // Before the first report there is nobody to choose yet; `undefined` would mean, as in the
    // base class, that the section has no choice of employees.
    return this.bloc.currentState.report?.employees ?? {};
  }

  protected override renderBaseData({
    achievement,
    statAchievementCommissionConfig,
    registrationFeeStr,
  }: PerformanceReport): ReactNode {
    // A missing summary counts as 0. The average then stops at `patientCount &&` and gives 0
    // instead of dividing: 900 from 3 patients gives 300, 0 from 0 gives 0.
    const { amount = 0, patientCount = 0 } = achievement.summary ?? {};
    const { isIncludeReg } = this.bloc.currentState.paramOptions;
    return (
      <>
        <TotalLine amount={amount} isIncludeReg={isIncludeReg} feeName={registrationFeeStr} />
        <FigureGrid
          columns={2}
          figures={[
            counted("消费人数", patientCount),
            { title: "人均消费", count: patientCount && amount / patientCount },
          ]}
        />
        <CardNote text={performanceRules(statAchievementCommissionConfig)} />
      </>
    );
  }

  /**
   * The type must be written out, because a readonly `false` would get the type `false` and the
   * hospital's subclass couldn't set `true`.
   */
  protected readonly isOfHospital: boolean = false;

  /** Opens what a doctor has billed. The service doesn't divide it by his departments. */
  private readonly showBilledGoods = async ({ doctorId = "", doctorName = "" }: BillingPerformanceData) => {
    // An empty list is truthy, so the panel also opens for a doctor without goods; it stays closed
    // only if there is no result.
    const goods = await loadToOpen(() => this.bloc.loadBilledGoods(doctorId));
    if (goods) await showRowsPanel(`${doctorName}，全部科室`, <TextRows rows={billedGoodsRows(goods)} />);
  };

  protected override renderCards({ achievement }: PerformanceReport): ReactNode {
    return (
      <StatCard title="开单业绩">
        <BillingPerformanceListView
          rows={achievement.data}
          isOfHospital={this.isOfHospital}
          showsClinic={!this.bloc.currentState.currentClinic.id}
          onCheck={this.showBilledGoods}
        />
      </StatCard>
    );
  }
}

/** The same for a hospital, where doctors have a row for each of their departments. */
export class StatPerformanceRevenueHospitalView extends StatPerformanceRevenueView {
  /**
   * Read while rendering, when the fields of the subclass are already set.
   */
  protected override readonly isOfHospital = true;
}
