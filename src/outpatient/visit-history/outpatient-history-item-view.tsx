/*
 * Draws one row in the list of past visits and formats the time of a visit, which the dialog for a
 * single visit shows too. The row takes its text from the sheet alone and passes that same sheet
 * to `onClick`. Dental clinics get the diagnoses by tooth where there are some; otherwise one line
 * of text sums up the finding.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { StringUtils } from "@/base-ui/utils/string-utils";
import { RightArrowView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { TimeUtils } from "@/common-base-module/time-utils";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { userCenter } from "@/user-center/user-center";
import type { OutpatientInvoiceDetail } from "../data/consultation-sheet";
import { DentistryMedicalRecordItem } from "../invoice/page/record-cells";
import { toothDiagnoses } from "./record-rows";

interface Props {
  data: OutpatientInvoiceDetail;
  /**
   * Receives the row's own object, which may be less complete than the sheet the service gives for
   * a single visit.
   */
  onClick: (visit: OutpatientInvoiceDetail) => void;
}

/** When the visit was. */
export const visitTime = ({ diagnosedDate, created }: OutpatientInvoiceDetail): string =>
  TimeUtils.formatDate(diagnosedDate ?? created, "yyyy-MM-dd HH:mm") ?? "";

/** A past visit among others: when, with whom, and what was found. */
export function OutpatientHistoryItemView({ data, onClick }: Props): ReactNode {
  const { doctorName, departmentName, medicalRecord: record } = data;
  // Only the first row of tooth diagnoses is used. In other clinics, or without a record, `teeth`
  // is undefined and the plain text below is shown instead.
  const [teeth] = userCenter.clinic?.isDentistryClinic && record ? toothDiagnoses(record) : [];
  // Joining two missing values gives an empty string, so `||` is needed for the chief complaint to
  // step in; `??` would keep the empty string. A diagnosis without a syndrome appears alone, with
  // no comma.
  const finding = [record?.diagnosis, record?.syndrome].filter(Boolean).join("，") || record?.chiefComplaint;
  return (
    <KivView
      style={{
        ...KIVStyles.rowAlignCenter,
        ...KIVStyles.bottomLine,
        gap: Sizes.dp8,
        minHeight: Sizes.dp68,
        paddingHorizontal: Sizes.listHorizontalMargin,
        paddingVertical: Sizes.dp10,
        backgroundColor: Colors.white,
      }}
      onClick={() => onClick(data)}
    >
      <View style={{ flex: 1, gap: Sizes.dp4 }}>
        <View style={{ ...KIVStyles.rowAlignCenterSpaceBetween, gap: Sizes.dp12 }}>
          <KivText style={TextStyles.t16MT1}>{visitTime(data)}</KivText>
          <KivText style={[TextStyles.t14NT2, { flexShrink: 1 }]} numberOfLines={1}>
            {[departmentName, doctorName].filter(Boolean).join("\u2002")}
          </KivText>
        </View>
        {teeth?.teeth?.map(({ toothNos, text }, index) => (
          <DentistryMedicalRecordItem key={index} toothNos={toothNos} content={text} />
        )) ?? (
          <KivText style={TextStyles.t14NT2} numberOfLines={2}>
            {StringUtils.readable(finding) || "未填写诊断"}
          </KivText>
        )}
      </View>
      <RightArrowView />
    </KivView>
  );
}
