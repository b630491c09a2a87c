import { View } from "@host";
import { type ReactNode, useState } from "react";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { BillingPerformanceRow, NamedAmount } from "../data/revenue-records";
import { StatisticsUtils } from "../filter/statistics-utils";
import { PercentItemView } from "../views/figure-rows";
import { LabelChooseView } from "../views/label-choose-view";
import { NothingInCard } from "../views/stat-card";
import type { State } from "./statistics-page-bloc";

const Shares = ({ parts = [], total }: { parts?: NamedAmount[] | undefined; total: number }): ReactNode =>
  parts.length === 0 ? (
    <NothingInCard />
  ) : (
    parts.map(({ name = "", value = 0 }, index) => (
      <PercentItemView
        key={name}
        name={name}
        percent={total > 0 ? value / total : 0}
        amount={value}
        drawTopLine={index > 0}
      />
    ))
  );

const BillingPerformanceView = ({
  row: { isWriter, employeeName, amount = 0, patientCount = 0 },
  clinicName,
  drawTopLine,
}: {
  row: BillingPerformanceRow;
  clinicName: string | undefined;
  drawTopLine: boolean;
}): ReactNode => (
  <View style={{ ...(drawTopLine && KIVStyles.topLine), ...KIVStyles.rowAlignCenter, minHeight: Sizes.dp56 }}>
    <View style={{ flex: 1, gap: Sizes.dp2 }}>
      <KivText style={TextStyles.t16NT1} numberOfLines={1}>
        {`${employeeName}${isWriter ? "（代录）" : ""}`}
      </KivText>
      {clinicName ? <KivText style={TextStyles.t14NT3}>{clinicName}</KivText> : null}
    </View>
    <KivText style={TextStyles.t14NT2}>{`${patientCount}人`}</KivText>
    <KivText style={[TextStyles.t16NT1, { minWidth: Sizes.dp100, textAlign: "right" }]}>
      {KIVUtils.formatPrice(amount)}
    </KivText>
  </View>
);

/** Where the income comes from: by who has billed it, what it was for, and how it was paid. */
export function IncomeBreakdown({ state }: { state: State }): ReactNode {
  const { statSummaryData, achievement, currentClinic } = state;
  const total = statSummaryData?.totalAmount ?? 0;
  const billed = achievement?.data ?? [];
  const tabs = [
    ...(StatisticsUtils.containBillAchievement()
      ? [
          {
            label: "开单业绩",
            content: billed.length ? (
              billed.map((row, index) => (
                <BillingPerformanceView
                  key={`${row.employeeName} ${index}`}
                  row={row}
                  clinicName={currentClinic.id ? undefined : row.clinicName}
                  drawTopLine={index > 0}
                />
              ))
            ) : (
              <NothingInCard />
            ),
          },
        ]
      : []),
    { label: "费用类型", content: <Shares parts={statSummaryData?.feeTypes} total={total} /> },
    {
      label: "支付方式",
      content: <Shares parts={statSummaryData?.payModes?.filter(({ name }) => name !== "-")} total={total} />,
    },
  ];
  const [chosen, choose] = useState(0);
  return (
    <>
      <LabelChooseView labels={tabs.map(({ label }) => label)} selectIndex={chosen} onChanged={choose} />
      {tabs[chosen]!.content}
    </>
  );
}
