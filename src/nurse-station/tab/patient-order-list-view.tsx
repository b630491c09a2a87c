/*
 * Shows execution sheets as a paged list and opens the one that is tapped. The list view creates
 * its own bloc, which holds the rows, and gives them to a plain render function that derives
 * status, summary and tap action from the sheet alone. Whoever holds a ref to the view steers it
 * through its methods; the result comes back through the bloc's state, which is read at each
 * render.
 */
import type { ReactNode } from "react";
import { PagedListBlocView } from "@/base-ui/list/paged-list-bloc-view";
import { PagedListView } from "@/base-ui/list/paged-list-view";
import type { Filters } from "@/base-ui/widgets/filter/filters";
import type { ChargeInvoiceDetailData } from "@/charge/data/charge-records";
import { summaryOf } from "@/charge/tab/charge-rows";
import { urlDispatcher } from "@/url-dispatcher/url-dispatcher";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { PatientListItemView } from "@/views/patient/patient-list-item";
import { PatientListItemStatusTextStyle } from "@/views/patient/patient-status";
import { openCreatePage } from "../create/open-create-page";
import { ExecuteTabType } from "../data/nurse-codes";
import { isExecuted } from "../execute-sheet/execute-rules";
import { type ExecuteListOptions, ExecuteListViewBloc } from "./execute-list-view-bloc";

/** A link may have opened the list above a sheet. */
export async function openExecutionSheet(sheet: ChargeInvoiceDetailData): Promise<void> {
  const { id, isLocalDraft, localDraftId: draftId } = sheet;
  const address = URLProtocols.NURSE_STATION_EXECUTION_DETAIL;
  // A sheet that isn't a local draft is addressed by its id. For a draft, the address with its
  // draft id is asked about first, and the create page opens only if that isn't shown, so a draft
  // on show doesn't get a second page.
  if (!isLocalDraft) urlDispatcher.open(`${address}?orderId=${id}`);
  else if (!(await urlDispatcher.isShown(`${address}?draftId=${draftId}`))) await openCreatePage({ draftId });
}

function statusOf(sheet: ChargeInvoiceDetailData): [string, PatientListItemStatusTextStyle] {
  const { draft, visited, waitVisit } = PatientListItemStatusTextStyle;
  // Drafts are sorted out first, so isExecuted decides only about the other sheets.
  if (sheet.isLocalDraft) return ["草稿", draft];
  return isExecuted(sheet) ? ["已执行", visited] : ["待执行", waitVisit];
}

/** An execution sheet as a row. */
export function renderExecutionSheet(sheet: ChargeInvoiceDetailData): ReactNode {
  const { patient, created } = sheet;
  const [status, statusTextStyle] = statusOf(sheet);
  return (
    <PatientListItemView
      status={status}
      statusTextStyle={statusTextStyle}
      patient={patient?.name ? patient : undefined}
      description={summaryOf(sheet)}
      time={created}
      onClick={() => void openExecutionSheet(sheet)}
    />
  );
}

/** Execution sheets, page by page. */
export class PatientOrderListView extends PagedListBlocView<ExecuteListViewBloc, ExecuteListOptions> {
  constructor(props: ExecuteListOptions) {
    super(props);
    // The bloc gets the props once, here. Nothing in this class passes on later changes to them.
    this.bloc = new ExecuteListViewBloc(props);
  }

  /** Loads the rows again when the list is shown again. The old ones stay until then. */
  reload(): void {
    void this.bloc.requestReload();
  }
  changeFilter(filter: Filters): void {
    void this.bloc.requestChangeFilter(filter);
  }

  override renderContent(): ReactNode {
    // The tab type only affects the empty text here. Rows are keyed by id, or by draft id where
    // there is none, so a sheet needs one of the two.
    const isOfExecutions = this.props.tabType === ExecuteTabType.myExecute;
    return (
      <PagedListView
        list={this.bloc.currentState.list}
        rows={this.bloc.currentState.rows}
        renderRow={renderExecutionSheet}
        keyOf={({ id, localDraftId }) => id ?? localDraftId!}
        emptyText={this.emptyText(isOfExecutions ? "暂无执行记录" : "暂无开单记录", "暂无记录")}
      />
    );
  }
}
