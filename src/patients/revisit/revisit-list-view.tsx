/*
 * Shows the list of a `RevisitListViewBloc` as patient rows, and a tap on a row opens the sheet of
 * that follow-up. The view makes the bloc from its own props, and a parent that holds a ref drives
 * it through `changeFilter` and `reload`. Both return at once, and the new rows arrive later
 * through the bloc's list.
 */
import type { ReactNode } from "react";
import { PagedListBlocView } from "@/base-ui/list/paged-list-bloc-view";
import { PagedListView } from "@/base-ui/list/paged-list-view";
import type { Filters } from "@/base-ui/widgets/filter/filters";
import { shortDate } from "@/base-ui/widgets/filter/time-filters";
import type { RevisitRecordDetail } from "@/data/revisit/revisit-records";
import { urlDispatcher } from "@/url-dispatcher/url-dispatcher";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { PatientListItemView } from "@/views/patient/patient-list-item";
import { type RevisitListOptions, RevisitListViewBloc } from "./revisit-list-view-bloc";
import { markOf } from "./revisit-status-mark";

export class RevisitListView extends PagedListBlocView<RevisitListViewBloc, RevisitListOptions> {
  constructor(props: RevisitListOptions) {
    super(props);
    // The constructor runs once for a mounted view, so later values of `tab` or `searchContent`
    // don't reach the bloc through this line.
    this.bloc = new RevisitListViewBloc(props);
  }

  changeFilter(filters: Filters): void {
    void this.bloc.requestModifyFilters(filters);
  }

  /** The rows stay until the new ones are there. */
  reload(): void {
    void this.bloc.currentState.list.reload();
  }

  /**
   * Kept in a field so that `PagedListView` gets the same function at each render.
   */
  private readonly renderRow = (record: RevisitRecordDetail): ReactNode => {
    const { id, patient, target, scheduleTime, executeTime } = record;
    // A follow-up with an execution time shows that day, any other its planned day. With neither,
    // the row gets no time.
    const day = executeTime ?? scheduleTime;
    const [status, statusTextStyle] = markOf(record);
    return (
      <PatientListItemView
        patient={patient}
        description={target}
        time={day && shortDate(day)}
        status={status}
        statusTextStyle={statusTextStyle}
        onClick={() => urlDispatcher.open(`${URLProtocols.REVISIT_SHEET}?id=${id}`)}
      />
    );
  };

  override renderContent(): ReactNode {
    return (
      <PagedListView
        list={this.bloc.currentState.list}
        renderRow={this.renderRow}
        keyOf={({ id }) => id!}
        emptyText={this.emptyText("暂无随访", "没有找到随访")}
      />
    );
  }
}
