/*
 * Shows a patient's history as a list under his details. The page creates the bloc, which starts
 * loading at once, and reads the bloc's current state whenever it renders. A row finds out through
 * `sheetMemberOf` which kind of entry it has, and takes picture, title, lines and click action
 * from `traceKinds`, so what is special to a kind stays out of this code.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { PagedListView } from "@/base-ui/list/paged-list-view";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseBlocPage } from "@/base-ui/pages/base-page";
import { AssetImageView } from "@/base-ui/views/asset-image";
import { RightArrowView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { TimeUtils } from "@/common-base-module/time-utils";
import type { Patient } from "@/data/patient/patient";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { PatientTrace } from "../data/patient-traces";
import { PatientInfoWithTagsAndTraceSummary } from "./patient-info-with-tags";
import { PatientTracePageBloc } from "./patient-trace-page-bloc";
import { sheetMemberOf, type TraceKind, traceKinds } from "./trace-kinds";

/** The page with a patient's history. */
export class PatientTracePage extends BaseBlocPage<PatientTracePageBloc, { patient: Patient }> {
  constructor(props: { patient: Patient }) {
    super(props);
    // Made from the patient passed at construction. Rendering takes the patient from the bloc's
    // state and not from the props, so the heading and the entries belong to the same one.
    this.bloc = new PatientTracePageBloc(props.patient);
  }

  static show(patient: Patient): Promise<void> {
    return KIVNavigator.navigateToPage(<PatientTracePage patient={patient} />);
  }

  override getAppBarTitle(): string {
    return "患者详情";
  }
  override getBackgroundColor(): string {
    return Colors.white;
  }

  override renderContent(): ReactNode {
    // `traceCount` is the total reported by the service, not the number of rows loaded: with 30 of
    // 75 entries in the list, the heading already says 共75条.
    const { patient, traces, traceCount } = this.bloc.currentState;
    return (
      <>
        <PatientInfoWithTagsAndTraceSummary patient={patient} traceCount={traceCount} />
        <PagedListView
          list={traces}
          renderRow={(trace) => <TraceRow trace={trace} />}
          keyOf={({ id }) => id!}
          emptyText="暂无历史记录"
          showsEnd
        />
      </>
    );
  }
}

/**
 * An entry of no known kind still gets a row, titled 其他记录 and with its date, but without lines,
 * arrow or click action.
 */
function TraceRow({ trace: { actionAbstract = {}, recordHappened } }: { trace: PatientTrace }): ReactNode {
  // The member that holds the id of the sheet, such as `chargeSheetId`, is also the key of the
  // kind in `traceKinds`.
  const member = sheetMemberOf(actionAbstract);
  const kind: TraceKind | undefined = member && traceKinds[member];
  // Click action and arrow both depend on `kind`, so an arrow appears just where a press opens
  // something. Lines without a text are skipped. The title of a line is its React key, so
  // `linesOf` must not give the same title twice for one entry.
  return (
    <KivView
      style={{
        ...KIVStyles.rowAlignCenter,
        ...KIVStyles.bottomLine,
        gap: Sizes.dp12,
        paddingHorizontal: Sizes.listHorizontalMargin,
        paddingVertical: Sizes.dp12,
      }}
      onClick={kind && (() => void kind.open(actionAbstract))}
    >
      <AssetImageView
        name={kind?.picture}
        ignoreTheme={false}
        style={{ alignSelf: "flex-start", width: Sizes.dp36, height: Sizes.dp36 }}
      />
      <View style={{ flex: 1, gap: Sizes.dp4 }}>
        <View style={KIVStyles.rowAlignCenterSpaceBetween}>
          <KivText style={TextStyles.t16MT1}>{kind?.title ?? "其他记录"}</KivText>
          <KivText style={TextStyles.t14NT3}>{TimeUtils.formatDate(recordHappened, "yyyy-MM-dd")}</KivText>
        </View>
        {kind?.linesOf(actionAbstract).map(([title, subTitle]) =>
          subTitle ? (
            <View key={title} style={{ flexDirection: "row", gap: Sizes.dp8 }}>
              <KivText style={TextStyles.t14NT3}>{title}</KivText>
              <KivText style={[TextStyles.t14NT2, { flex: 1 }]} numberOfLines={2}>
                {subTitle}
              </KivText>
            </View>
          ) : null,
        )}
      </View>
      {kind && <RightArrowView />}
    </KivView>
  );
}
