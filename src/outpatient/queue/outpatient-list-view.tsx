import type { ReactNode } from "react";
import { session } from "@/base-business/session";
import { KivListView } from "@/base-ui/list/kiv-list-view";
import { BaseBlocNetworkView } from "@/base-ui/pages/network-view";
import { showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import { KIVEmptyView } from "@/base-ui/views/empty-view";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import type { Filters } from "@/base-ui/widgets/filter/filters";
import { KIVNetworkPageContentStatus } from "@/bloc/content-status";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { urlDispatcher } from "@/url-dispatcher/url-dispatcher";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { userCenter } from "@/user-center/user-center";
import { OutpatientInvoiceStatus } from "../data/outpatient-codes";
import type { OutpatientListItem } from "../data/outpatient-replies";
import { PatientListItemView } from "../patient-views/patient-list-item";
import { patientStatusColor } from "../patient-views/patient-status";
import { StatusCountDownView } from "../patient-views/status-count-down-view";
import { openSheet } from "./open-sheet";
import { type OutpatientListOptions, OutpatientListViewBloc, type State } from "./outpatient-list-view-bloc";
import { statusStyleOf, visitSummary } from "./queue-rows";

/** Stands below the rows, or in their place. */
type Notice = "empty" | "failed";

const openChat = (conversationId: string | undefined): void =>
  urlDispatcher.open(`${URLProtocols.OUTPATIENT_NET_OUTPATIENT}?conversationId=${conversationId}`);

/** Consultation sheets, page by page. */
export class OutpatientListView extends BaseBlocNetworkView<OutpatientListViewBloc, OutpatientListOptions> {
  override contentStatus = KIVNetworkPageContentStatus.loading;

  constructor(props: OutpatientListOptions) {
    super(props);
    this.bloc = new OutpatientListViewBloc(props);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    this.bloc.state.subscribe((state) => this.follow(state)).addToDisposableBag(this);
  }

  private follow({ loading, loadError, rows }: State): void {
    this.isEmptyContent = rows.length === 0;
    const status = KIVNetworkPageContentStatus;
    // An empty list is content too, so that it can be pulled down.
    this.setContentStatus(loading ? status.loading : loadError ? status.error : status.show_data, loadError);
  }

  changeFilter(filter: Filters): void {
    void this.bloc.requestChangeFilter(filter);
  }

  /** The list has come into view again: its rows stay until the new ones are there. */
  readonly changeTab = (): void => {
    void this.bloc.requestLoadDataWithOutLoading();
  };

  search(keyword: string): void {
    void this.bloc.requestSearchPatient(keyword);
  }

  override reloadData(): void {
    void this.bloc.requestReloadDate();
  }

  private readonly loadMore = () => void this.bloc.requestLoadMore();

  private readonly renderRow = (row: OutpatientListItem | Notice): ReactNode => {
    if (row === "empty")
      return <KIVEmptyView tips={this.props.searchContent === undefined ? "暂无患者" : "没有找到门诊单"} />;
    if (row === "failed")
      return (
        <KivView style={{ ...KIVStyles.centerChild, height: Sizes.dp50 }} onClick={this.changeTab}>
          <KivText style={TextStyles.t14NT2}>加载失败，点击重试</KivText>
        </KivView>
      );
    return row.consultation ? this.renderChat(row) : this.renderVisit(row);
  };

  private renderVisit(row: OutpatientListItem): ReactNode {
    const statusTextStyle = statusStyleOf(row);
    return (
      <PatientListItemView
        patient={row.patient}
        description={visitSummary(row, session.employeeId)}
        time={row.created}
        status={row.statusName}
        statusTextStyle={statusTextStyle}
        statusView={userCenter.clinic?.isDentistryClinic ? this.renderDuration(row) : undefined}
        onClick={() => openSheet(row)}
      />
    );
  }

  /** Dental clinics watch how long somebody has been waiting. */
  private renderDuration(row: OutpatientListItem): ReactNode {
    const { status, statusName, statusLastModified: since } = row;
    const isWaiting = status === OutpatientInvoiceStatus.waitVisit && since;
    return (
      <StatusCountDownView
        statusText={statusName}
        color={patientStatusColor(statusStyleOf(row))}
        since={isWaiting ? new Date(since.getTime() - this.bloc.currentState.clockLead) : undefined}
        onClick={isWaiting && !row.draftId ? () => void this.changeStatus(row) : undefined}
      />
    );
  }

  private async changeStatus(row: OutpatientListItem): Promise<void> {
    const title = row.patient?.name ?? "";
    const [chosen] = (await showOptionsBottomSheet({ title, options: ["完成接诊", "更换医生"] })) ?? [];
    if (chosen === undefined) return;
    const { chooseDoctor, finishVisit } = await import("./visit-status");
    const change = await (chosen === 0 ? finishVisit(row) : chooseDoctor(row));
    if (change) await this.bloc.requestModifyStatus(change);
  }

  private renderChat(row: OutpatientListItem): ReactNode {
    const { conversationId, unReadCount, patientHeadImgUrl, patientName, replyTime, created, statusName } =
      row.consultation!;
    return (
      <PatientListItemView
        patient={row.patient}
        anonymousName={patientName}
        patientHeadImgUrl={patientHeadImgUrl}
        redPointText={unReadCount || undefined}
        description={visitSummary(row, session.employeeId)}
        time={replyTime ?? created}
        status={statusName}
        statusTextStyle={statusStyleOf(row)}
        onClick={() => openChat(conversationId)}
      />
    );
  }

  override renderContent(): ReactNode {
    const { rows, loading, loadError, hasMore, keyword } = this.bloc.currentState;
    const hasLooked = !loading && (keyword || this.props.searchContent === undefined);
    const notices: Notice[] = loadError ? ["failed"] : rows.length === 0 && hasLooked ? ["empty"] : [];
    const entries: (OutpatientListItem | Notice)[] = [...rows, ...notices];
    return (
      <KivListView
        dataSource={entries}
        renderRow={this.renderRow}
        getRowKey={(index) => {
          const entry = entries[index]!;
          return typeof entry === "string" ? entry : (entry.id ?? entry.draftId!);
        }}
        loading={loading}
        // the end stays in view after a failure: only a tap tries again
        onEndReached={loadError || !hasMore ? undefined : this.loadMore}
        onRefresh={this.changeTab}
        style={{ flex: 1, backgroundColor: Colors.white }}
      />
    );
  }
}
