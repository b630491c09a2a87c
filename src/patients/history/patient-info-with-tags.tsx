/*
 * Draws the head of a page about a patient: the card with his details and, in the second
 * component, a bar with the number of history entries below it. Both take everything from their
 * props and keep no state, so the number is as current as the parent's last render.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KivText } from "@/base-ui/views/kiv-text";
import type { Patient } from "@/data/patient/patient";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { PatientCardContent } from "@/views/patient/patient-card";

/** The patient's details at the top of a page. */
export const PatientInfoWithTags = ({ patient }: { patient: Patient }): ReactNode => (
  <View
    style={{
      ...KIVStyles.bottomLine,
      paddingLeft: Sizes.listHorizontalMargin,
      paddingRight: Sizes.dp4,
      paddingBottom: Sizes.dp4,
      backgroundColor: Colors.white,
    }}
  >
    <PatientCardContent patient={patient} />
  </View>
);

/** The same above the patient's history, with the number of entries. */
export function PatientInfoWithTagsAndTraceSummary(props: { patient: Patient; traceCount: number }): ReactNode {
  // A count of 0 gives an empty text, so 共0条 appears neither for an empty history nor before the
  // first page has arrived. A count of 12 gives 共12条.
  return (
    <>
      <PatientInfoWithTags patient={props.patient} />
      <View
        style={{
          ...KIVStyles.rowAlignCenterSpaceBetween,
          ...KIVStyles.listHorizontalPadding,
          height: Sizes.dp36,
          backgroundColor: Colors.window_bg,
        }}
      >
        <KivText style={TextStyles.t14MT2}>历史记录</KivText>
        <KivText style={TextStyles.t14NT2}>{props.traceCount ? `共${props.traceCount}条` : ""}</KivText>
      </View>
    </>
  );
}
