/*
 * Draws the income section for clinics and, with other cards, for hospitals. The bloc loads an
 * OperationReport; renderBaseData turns it into the total and key figures, and renderCards into
 * the breakdowns below them. The hospital view inherits the bloc, the title and the key figures
 * and replaces only the cards. The income trend has a bloc of its own, which belongs to the
 * section's bloc.
 */
import type { ReactNode } from "react";
import { counted, known } from "../data/figures";
import type { NamedAmount } from "../data/revenue-records";
import { withFeeName } from "../data/shares";
import { IncomeTrendView } from "../report/income-trend-view";
import { PercentList } from "../views/percent-list";
import { showPercentPanel } from "../views/percent-panel";
import { FigureGrid } from "../views/performance-stat-item";
import { CardLink, CardNote, StatCard } from "../views/stat-card";
import { TotalLine } from "../views/total-line";
import { incomeRules } from "./counting-rules";
import { departmentIncome } from "./department-income";
import { type OperationReport, StatOperationViewBloc } from "./summary-blocs";
import { SummarySection } from "./summary-section";

/**
 * The parts may be undefined, and the card is drawn even then.
 */
const PercentCard = ({ title, parts }: { title: string; parts: NamedAmount[] | undefined }) => (
  <StatCard title={title}>
    <PercentList parts={parts} />
  </StatCard>
);

/** The clinic's income, by payment method and kind of fee. */
export class StatOperationView extends SummarySection<OperationReport, StatOperationViewBloc> {
  /**
   * Created once per instance from the initial props; later props don't reach it from here.
   */
  override bloc = new StatOperationViewBloc(this.props);
  protected override readonly title = "营业收入";

  protected override renderBaseData({
    statSummaryData,
    statAchievementCommissionConfig,
    registrationFeeStr,
  }: OperationReport): ReactNode {
    // Only the total falls back to 0; the other figures stay undefined if the service sends none.
    // The average per patient is worked out below: 1200 from 8 patients gives 150. With 0 or an
    // unknown number of patients, that number itself is used, so there is no division by zero.
    const { totalAmount = 0, patientCount, refundAmount, memberCard } = statSummaryData;
    // Without member card data, all three values are undefined.
    const { amount: paidByCards, principal, present } = memberCard ?? {};
    // Whether registration fees are included comes from the request's parameters, as the report
    // itself isn't asked for it.
    const { isIncludeReg } = this.bloc.currentState.paramOptions;
    return (
      <>
        <TotalLine amount={totalAmount} isIncludeReg={isIncludeReg} feeName={registrationFeeStr} />
        <FigureGrid
          columns={2}
          figures={known([
            counted("消费人数", patientCount),
            { title: "人均消费", count: patientCount && totalAmount / patientCount },
            { title: "退费金额", count: refundAmount },
            { title: "会员卡消费", count: paidByCards, principal, present },
          ])}
        />
        <CardNote text={incomeRules(statAchievementCommissionConfig)} />
      </>
    );
  }

  /**
   * The name for registration fees is applied to the kinds of fee only, not to the payment
   * methods.
   */
  protected override renderCards({ statSummaryData, registrationFeeStr }: OperationReport): ReactNode {
    return (
      <>
        <PercentCard title="支付方式" parts={statSummaryData.payModes} />
        <PercentCard title="费用类型" parts={withFeeName(statSummaryData.feeTypes, registrationFeeStr)} />
        <IncomeTrendView bloc={this.bloc.trend} />
      </>
    );
  }
}

function DepartmentIncomeCard({ departments }: { departments: NamedAmount[] }): ReactNode {
  const title = "科室收入分析";
  // The total also covers departments beyond the card's rows, so shares refer to the whole income:
  // with six departments of equal income, each has a sixth, although only five are listed.
  const { totalFee, inCard, isShowMore, all } = departmentIncome(departments);
  const _checkMoreInfo = () => void showPercentPanel({ title, totalFee, data: all });
  return (
    <StatCard title={title} tools={isShowMore && <CardLink text="更多" onClick={_checkMoreInfo} />}>
      <PercentList parts={inCard} total={totalFee} gainsOnly />
    </StatCard>
  );
}

/** The same for a hospital: by department and kind of fee. */
export class StatOperationHospitalView extends StatOperationView {
  protected override renderCards({ statSummaryData }: OperationReport): ReactNode {
    // Missing lists become empty ones, and their cards are left out. The lengths are compared with
    // 0 because React would print a bare 0. The kinds of fee have no such check, so their card is
    // always there.
    const { departments = [], feeTypes, payModes = [] } = statSummaryData;
    return (
      <>
        {departments.length > 0 && <DepartmentIncomeCard departments={departments} />}
        <PercentCard title="收入构成" parts={feeTypes} />
        {payModes.length > 0 && <PercentCard title="支付方式" parts={payModes} />}
        <IncomeTrendView bloc={this.bloc.trend} />
      </>
    );
  }
}
