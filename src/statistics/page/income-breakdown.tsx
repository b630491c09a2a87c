/*
 * Shows one of up to three breakdowns of the income under a row of labels. The tabs are built anew
 * on each render from the report, and the state holds only the index of the chosen one.
 */
import { type ReactNode, useState } from "react";
import { userCenter } from "@/user-center/user-center";
import { withFeeName } from "../data/shares";
import { StatisticsUtils } from "../filter/statistics-utils";
import { BillingPerformanceListView } from "../views/billing-performance-list-view";
import { LabelChooseView } from "../views/label-choose-view";
import { PercentList } from "../views/percent-list";
import type { IncomeReport } from "./statistics-page-bloc";

/** The income by employee, kind of fee and payment method. */
export function IncomeBreakdown({
  statSummaryData,
  achievement,
  registrationFeeStr,
  clinicId,
}: IncomeReport & { clinicId: string }): ReactNode {
  // Spreading `false` adds nothing, so without access to performance "费用类型" comes first. The
  // entries keep the order in which they are written here.
  const tabs = Object.entries({
    ...(StatisticsUtils.containBillAchievement() && {
      开单业绩: (
        <BillingPerformanceListView
          rows={achievement?.data}
          isOfHospital={userCenter.clinic?.isNormalHospital}
          showsClinic={!clinicId}
        />
      ),
    }),
    费用类型: <PercentList parts={withFeeName(statSummaryData?.feeTypes, registrationFeeStr)} />,
    支付方式: <PercentList parts={statSummaryData?.payModes} />,
  });
  // 0 is valid with or without the performance tab, because the other two are unconditional.
  const [chosen, choose] = useState(0);
  return (
    <>
      <LabelChooseView labels={tabs.map(([label]) => label)} selectIndex={chosen} onChanged={choose} />
      {tabs[chosen]![1]}
    </>
  );
}
