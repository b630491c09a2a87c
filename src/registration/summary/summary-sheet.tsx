/*
 * Lays out a registration summary as a bottom sheet: a title with an optional status pill, the
 * patient's card, a scrolling area for the rows and the actions below it. A caller passes its
 * content to `showSummary`, which wraps it for the sheet, while `SummarySheet` arranges the parts
 * and `SummaryTextRow` builds on `SummaryRow` to turn a `SummaryLine` into a label and a value. No
 * state is kept here, so a change appears only when the caller renders with new props.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { showBottomSheet } from "@/base-ui/sheet/bottom-sheet";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { pxToDp, UiUtils } from "@/base-ui/utils/ui-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { SafeAreaBottomView } from "@/base-ui/views/safe-area-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { StatusPill } from "@/base-ui/views/status-mark";
import { HistoryPermissionModuleType } from "@/data/clinical-codes";
import type { Patient } from "@/data/patient/patient";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { PatientCardContent } from "@/views/patient/patient-card";
import type { RegistrationStatusV2 } from "../data/registration-codes";
import { MovedTimeMark } from "../sheet/moved-time-mark";
import { registrationStatusColor } from "../tab/registration-rows";
import type { SummaryLine } from "./registration-summary-rows";

/**
 * The wrapper may shrink, so a tall summary can fit the sheet, and it clips its content because
 * the white background of `SummarySheet` would otherwise cover the rounded top corners.
 */
export const showSummary = (summary: ReactNode): Promise<void> =>
  showBottomSheet(
    <View style={{ ...KIVStyles.dialogBaseTopRadius, flexShrink: 1, overflow: "hidden" }}>{summary}</View>,
  );

/** Keeps the height of the sheet while the content is loading. */
export const SummaryPlaceholder = ({ children }: { children?: ReactNode }): ReactNode => (
  <View style={{ height: pxToDp(322) + UiUtils.safeAreaBottomHeight() }}>{children}</View>
);

interface SummarySheetProps {
  title: string;
  statusName: string | undefined;
  /**
   * Only picks the colour of the pill; whether there is a pill at all depends on `statusName`.
   */
  statusV2: RegistrationStatusV2 | undefined;
  patient: Patient | undefined;
  canSeePatientPhone: boolean;
  diagnoseCount: number | undefined;
  /** If given, the patient's file can be opened. */
  onChangePatient?: (patient: Patient) => void;
  actions: ReactNode;
  /** the rows */
  children: ReactNode;
}

/** The layout of both summaries. */
export function SummarySheet({ title, statusName, statusV2, patient, ...props }: SummarySheetProps): ReactNode {
  // Both this view and the scroll view may shrink, so long content is scrolled in the middle while
  // the actions stay below it. The card is keyed by the patient's id, so it is mounted afresh when
  // another patient arrives.
  return (
    <View style={{ flexShrink: 1, backgroundColor: Colors.white }}>
      {BottomSheetHelper.createTitleBar(
        <View style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp8 }}>
          <KivText style={TextStyles.t18MT1}>{title}</KivText>
          {!!statusName && <StatusPill text={statusName} color={registrationStatusColor(statusV2)} />}
        </View>,
      )}
      <View style={{ paddingHorizontal: Sizes.dp16, backgroundColor: Colors.theme2_05 }}>
        <PatientCardContent
          key={patient?.id}
          patient={patient}
          type={HistoryPermissionModuleType.registration}
          canSeePatientMobileInRegister={props.canSeePatientPhone}
          diagnoseCount={props.diagnoseCount}
          onChange={props.onChangePatient}
        />
      </View>
      <KivScrollView style={{ flexShrink: 1 }}>
        <View style={{ gap: Sizes.dp8, paddingHorizontal: Sizes.dp16, paddingVertical: Sizes.dp12 }}>
          {props.children}
        </View>
      </KivScrollView>
      {props.actions}
      <SafeAreaBottomView />
    </View>
  );
}

/**
 * Has the same line height as the label in `SummaryRow`, which keeps the label level with the
 * first line of its value.
 */
export const summaryValueStyle = () => TextStyles.t16NT1.copyWith({ lineHeight: Sizes.dp24 });

/**
 * The children stand beside the label, so a child that should fill the rest of the row must bring
 * its own `flex: 1`, as in `SummaryTextRow`.
 */
export const SummaryRow = ({ title, children }: { title: string; children: ReactNode }): ReactNode => (
  <View style={{ flexDirection: "row" }}>
    <KivText style={TextStyles.t16NT2.copyWith({ lineHeight: Sizes.dp24 })}>{`${title}：`}</KivText>
    {children}
  </View>
);

/**
 * Without `maxLines`, or with 0, `numberOfLines` isn't passed at all; 2 passes
 * `numberOfLines={2}`. The row wraps, so the mark of a moved time goes below the text when both
 * don't fit side by side.
 */
export const SummaryTextRow = ({ title, text, maxLines, moved }: SummaryLine): ReactNode => (
  <SummaryRow title={title}>
    <View style={{ ...KIVStyles.rowAlignCenter, flex: 1, flexWrap: "wrap", columnGap: Sizes.dp8 }}>
      <KivText style={[summaryValueStyle(), { flexShrink: 1 }]} {...(maxLines && { numberOfLines: maxLines })}>
        {text}
      </KivText>
      {moved && <MovedTimeMark {...moved} />}
    </View>
  </SummaryRow>
);
