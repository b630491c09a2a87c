import { View } from "@host";
import type { ReactNode } from "react";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { RightArrowView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { userCenter } from "@/user-center/user-center";
import {
  type BillingPerformanceData,
  type BillingPerformanceRow,
  undeterminedDepartment,
} from "../data/revenue-records";
import { showPercentPanel } from "./percent-panel";
import { NothingInCard } from "./stat-card";

/** What each employee's bills have brought in. A tap on a row tells what for. */
export function BillingPerformanceListView<Row extends BillingPerformanceRow>({
  rows = [],
  factsOf,
}: {
  rows: readonly Row[] | undefined;
  /** stand under the name */
  factsOf: (row: Row) => (string | undefined)[];
}): ReactNode {
  if (rows.length === 0) return <NothingInCard />;
  return rows.map((row, index) => {
    const name = `${row.employeeName ?? ""}${row.isWriter ? "（代录）" : ""}`;
    return (
      <KivView
        key={`${name} ${index}`}
        style={{
          ...(index > 0 && KIVStyles.topLine),
          ...KIVStyles.rowAlignCenter,
          gap: Sizes.dp4,
          minHeight: Sizes.dp64,
        }}
        onClick={() => void showPercentPanel({ title: `${name}的业绩构成`, data: row.feeTypes })}
      >
        <View style={{ flex: 1, gap: Sizes.dp2 }}>
          <KivText style={TextStyles.t16NT1} numberOfLines={1}>
            {name}
          </KivText>
          <KivText style={TextStyles.t14NT3}>{factsOf(row).filter(Boolean).join("，")}</KivText>
        </View>
        <KivText style={TextStyles.t16NT1}>{KIVUtils.formatPrice(row.amount ?? 0)}</KivText>
        <RightArrowView />
      </KivView>
    );
  });
}

/** The clinic matters only where the whole chain is listed. A hospital's doctor has a row in each of his departments. */
export const clinicFacts =
  (clinicId: string) =>
  ({ clinicName, departmentName, patientCount = 0 }: BillingPerformanceData) => [
    clinicId ? undefined : clinicName,
    userCenter.clinic?.isNormalHospital ? departmentName || undeterminedDepartment : undefined,
    `${patientCount}人`,
  ];
