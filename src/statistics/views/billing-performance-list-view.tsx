/*
 * Renders one line per row of billing data, with the name and a few facts on the left and the
 * signed amount on the right. The facts depend on whether the rows belong to a hospital. A row
 * reacts to taps and has an arrow only if it has a doctor's id and the caller passed `onCheck`.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { RightArrowView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import {
  type BillingPerformanceData,
  type BillingPerformanceRow,
  undeterminedDepartment,
} from "../data/revenue-records";
import { NothingInCard } from "./stat-card";

/**
 * The income from each employee's bills. The clinic is only shown for a whole chain. Doctors of a hospital have a row
 * for each department.
 */
export function BillingPerformanceListView({
  rows = [],
  isOfHospital,
  showsClinic,
  onCheck,
}: {
  /**
   * While it is undefined, the default of an empty list applies and the card's empty text is
   * shown.
   */
  rows: readonly (BillingPerformanceRow & BillingPerformanceData)[] | undefined;
  isOfHospital?: boolean | undefined;
  showsClinic?: boolean;
  /** called for a tap on a row that names its doctor */
  onCheck?: (row: BillingPerformanceData) => void;
}): ReactNode {
  if (rows.length === 0) return <NothingInCard />;
  return rows.map((row, index) => {
    // A row for a writer gets a suffix, so "李" becomes "李（代录）".
    const name = `${row.employeeName ?? row.doctorName ?? ""}${row.isWriter ? "（代录）" : ""}`;
    // Missing counts are shown as 0: a hospital row with 3 outpatients and nothing else reads
    // "门诊3，住院0" after the placeholder for its department. Outside a hospital, a hidden or missing
    // clinic name is falsy and is filtered out before joining, while "0人" is a non-empty text and
    // stays.
    const facts = isOfHospital
      ? [
          row.departmentName || undeterminedDepartment,
          `门诊${row.outpatientCount ?? 0}`,
          `住院${row.hospitalCount ?? 0}`,
        ]
      : [showsClinic && row.clinicName, `${row.patientCount ?? 0}人`];
    // The key includes the index because one doctor can have several rows with the same name.
    return (
      <KivView
        key={`${name} ${index}`}
        style={{
          ...(index > 0 && KIVStyles.topLine),
          ...KIVStyles.rowAlignCenter,
          gap: Sizes.dp4,
          minHeight: Sizes.dp64,
        }}
        onClick={row.doctorId && onCheck ? () => onCheck(row) : undefined}
      >
        <View style={{ flex: 1, gap: Sizes.dp2 }}>
          <KivText style={TextStyles.t16NT1} numberOfLines={1}>
            {name}
          </KivText>
          <KivText style={TextStyles.t14NT3}>{facts.filter(Boolean).join("，")}</KivText>
        </View>
        <KivText style={TextStyles.t16NT1}>{KIVUtils.formatSigned(row.amount)}</KivText>
        {row.doctorId && onCheck && <RightArrowView />}
      </KivView>
    );
  });
}
