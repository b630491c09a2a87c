/*
 * Draws the rows of one queue or search and passes the user's actions on to its bloc. A row with a
 * consultation is drawn as a chat and opens the conversation; the others are drawn as visits and
 * open their sheet. The parent page reaches the list through a ref to change its day or reload it.
 * In dental clinics, a waiting visit's status can also be tapped to finish it or change the
 * doctor, and the result goes back to the bloc as a request.
 */
import type { ReactNode } from "react";
import { session } from "@/base-business/session";
import { PagedListBlocView } from "@/base-ui/list/paged-list-bloc-view";
import { PagedListView } from "@/base-ui/list/paged-list-view";
import { showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import { openLate } from "@/base-ui/toast/load-to-open";
import type { Filters } from "@/base-ui/widgets/filter/filters";
import { urlDispatcher } from "@/url-dispatcher/url-dispatcher";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { userCenter } from "@/user-center/user-center";
import { PatientListItemView } from "@/views/patient/patient-list-item";
import { patientStatusColor } from "@/views/patient/patient-status";
import { StatusCountDownView } from "@/views/patient/status-count-down-view";
import { OutpatientInvoiceStatus } from "../data/outpatient-codes";
import type { OutpatientListItem } from "../data/outpatient-replies";
import { openSheet } from "./open-sheet";
import { type OutpatientListOptions, OutpatientListViewBloc } from "./outpatient-list-view-bloc";
import { statusStyleOf, visitSummary } from "./queue-rows";

const openChat = (conversationId: string | undefined): void =>
  urlDispatcher.open(`${URLProtocols.OUTPATIENT_NET_OUTPATIENT}?conversationId=${conversationId}`);

type ListProps = OutpatientListOptions & { emptyView?: ReactNode };

/** Consultation sheets, page by page. */
export class OutpatientListView extends PagedListBlocView<OutpatientListViewBloc, ListProps> {
  constructor(props: ListProps) {
    super(props);
    // The tab and the search text go to the bloc as its options, while `emptyView` is only read
    // when rendering.
    this.bloc = new OutpatientListViewBloc(props);
  }

  changeFilter(filter: Filters): void {
    void this.bloc.requestChangeFilter(filter);
  }

  /** Loads the rows again when the list is shown again. The old ones stay until then. */
  readonly changeTab = (): void => {
    void this.bloc.innerState.list.reload();
  };

  /**
   * An arrow function, because it is handed to the paged list as a bare function and still needs
   * `this`. A list without a tab can hold both kinds of row.
   */
  private readonly renderRow = (row: OutpatientListItem): ReactNode =>
    row.consultation ? this.renderChat(row) : this.renderVisit(row);

  private renderVisit(row: OutpatientListItem): ReactNode {
    const statusTextStyle = statusStyleOf(row);
    return (
      <PatientListItemView
        patient={row.patient}
        description={visitSummary(row, session.employeeId)}
        time={row.created ?? row.statusLastModified}
        status={row.statusName}
        statusTextStyle={statusTextStyle}
        statusView={userCenter.clinic?.isDentistryClinic ? this.renderDuration(row) : undefined}
        onClick={() => void openSheet(row)}
      />
    );
  }

  /** The status and how long it has lasted, which matters to dental clinics. */
  private renderDuration(row: OutpatientListItem): ReactNode {
    const { status, statusName, statusLastModified: since } = row;
    // Holds the date itself, or something falsy when the visit is not waiting or has no date; then
    // there is neither a running time nor a tap. The date is the service's, so the clock lead is
    // taken off: if the service is 5 seconds ahead, 10:00:05 there becomes 10:00:00 here. A row
    // with a draft shows the time but cannot be tapped.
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
    // The answer holds the indexes of the chosen options. A dismissed sheet gives none, so
    // `chosen` is undefined and nothing happens.
    const [chosen] = (await showOptionsBottomSheet({ title, options: ["完成接诊", "更换医生"] })) ?? [];
    if (chosen === undefined) return;
    // The code for both actions is loaded only once an option is chosen. Index 0 finishes the
    // visit and 1 changes the doctor; without a resulting change, no request is sent.
    const change = await openLate(
      () => import("./visit-status"),
      ({ chooseDoctor, finishVisit }) => (chosen === 0 ? finishVisit(row) : chooseDoctor(row)),
    );
    if (change) await this.bloc.requestModifyStatus(change);
  }

  private renderChat(row: OutpatientListItem): ReactNode {
    // `renderRow` comes here only when there is a consultation. Its own reply time and status go
    // before those of the row, and an unread count of 0 becomes undefined so that no number is
    // passed on.
    const { conversationId, unReadCount, patientHeadImgUrl, patientName, replyTime, created, statusName } =
      row.consultation!;
    return (
      <PatientListItemView
        patient={row.patient}
        anonymousName={patientName}
        patientHeadImgUrl={patientHeadImgUrl}
        redPointText={unReadCount || undefined}
        description={visitSummary(row, session.employeeId)}
        time={replyTime ?? created ?? row.statusLastModified}
        status={statusName ?? row.statusName}
        statusTextStyle={statusStyleOf(row)}
        onClick={() => openChat(conversationId)}
      />
    );
  }

  override renderContent(): ReactNode {
    // The rows come from the state and not from `list`, because only the state's rows include the
    // drafts. A draft without a sheet has no id yet, so its draft id serves as the key.
    const { list, rows } = this.bloc.currentState;
    return (
      <PagedListView
        list={list}
        rows={rows}
        renderRow={this.renderRow}
        keyOf={({ id, draftId }) => id ?? draftId!}
        emptyText={this.emptyText("暂无患者", "没有找到门诊单")}
        emptyView={this.props.emptyView}
      />
    );
  }
}
