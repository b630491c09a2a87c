/*
 * Lists a patient's past visits in a bottom panel and answers with what was copied from one of
 * them. The page itself keeps no state: it draws what its bloc holds and turns a tap on a row into
 * a request to that bloc. The bloc opens the visit and closes the page with the choice, which is
 * how `show` gets its answer. For the case history the patient's card stands above the list.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { PagedListView } from "@/base-ui/list/paged-list-view";
import { BaseBlocPage } from "@/base-ui/pages/base-page";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { StatusPill } from "@/base-ui/views/status-mark";
import { HistoryPermissionModuleType } from "@/data/clinical-codes";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { PatientCardContent } from "@/views/patient/patient-card";
import type { OutpatientInvoiceDetail } from "../data/consultation-sheet";
import type { OutpatientHistoryDialogResult } from "../data/history-choice";
import { historyTitle, OutpatientHistoryPagType } from "./history-kind";
import { OutpatientHistoryItemView } from "./outpatient-history-item-view";
import { type OutpatientHistoryOptions, OutpatientHistoryPageBloc } from "./outpatient-history-page-bloc";

/** The past visits of a patient, in a panel. Each can be opened and copied from. */
export class OutpatientHistoryPage extends BaseBlocPage<OutpatientHistoryPageBloc, OutpatientHistoryOptions> {
  /** Answers what the doctor takes over; nothing when the page is closed. */
  static show(options: OutpatientHistoryOptions): Promise<OutpatientHistoryDialogResult | undefined> {
    return showBottomPanel(<OutpatientHistoryPage {...options} />);
  }

  constructor(props: OutpatientHistoryOptions) {
    super(props);
    // The bloc takes the options once, on construction, and starts loading right away. Props that
    // change later don't reach it.
    this.bloc = new OutpatientHistoryPageBloc(props);
  }

  override pageName(): string {
    return "就诊历史";
  }
  override getShowStatusBar(): boolean {
    return false;
  }
  /**
   * No app bar, because `renderContent` draws the title bar of a bottom panel itself.
   */
  override getAppBar(): ReactNode {
    return null;
  }
  override getBackgroundColor(): string {
    return Colors.white;
  }

  /**
   * The promise is dropped on purpose, since the bloc handles the outcome. As a field, the
   * function stays the same between renders.
   */
  private readonly open = (visit: OutpatientInvoiceDetail): void => void this.bloc.requestViewHistoryItem(visit);

  private readonly renderRow = (visit: OutpatientInvoiceDetail): ReactNode => (
    <OutpatientHistoryItemView data={visit} onClick={this.open} />
  );

  override renderContent(): ReactNode {
    // The count is part of the title, for example 就诊历史(12). Without a count from the service it
    // grows as more rows are loaded.
    const { list, totalCount } = this.bloc.currentState;
    const { type } = this.props;
    return (
      <View style={{ flex: 1, backgroundColor: Colors.white }}>
        {BottomSheetHelper.createTitleBar(`${historyTitle(type)}(${totalCount})`)}
        {type === OutpatientHistoryPagType.caseHistory && this.renderPatientCard()}
        <PagedListView list={list} renderRow={this.renderRow} keyOf={({ id }) => id!} emptyText="暂无就诊记录" />
      </View>
    );
  }

  /**
   * Drawn outside the paged list, so it stays in place while the visits scroll. The pill beside it
   * tells about the current visit, not a past one, and is left out without a text.
   */
  private renderPatientCard(): ReactNode {
    const { patient, revisitStatusName } = this.props;
    return (
      <View
        style={{
          ...KIVStyles.rowAlignCenter,
          ...KIVStyles.bottomLine,
          gap: Sizes.dp12,
          paddingHorizontal: Sizes.listHorizontalMargin,
        }}
      >
        <View style={KIVStyles.flex1}>
          <PatientCardContent patient={patient} type={HistoryPermissionModuleType.outpatient} />
        </View>
        {!!revisitStatusName && <StatusPill text={revisitStatusName} />}
      </View>
    );
  }
}
