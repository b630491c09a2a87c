import type { ReactNode } from "react";
import { PagedListBlocView } from "@/base-ui/list/paged-list-bloc-view";
import { PagedListView } from "@/base-ui/list/paged-list-view";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import type { Filters } from "@/base-ui/widgets/filter/filters";
import { shortDate } from "@/base-ui/widgets/filter/time-filters";
import type { RevisitRecordDetail } from "@/data/revisit/revisit-records";
import { PatientListItemView } from "@/views/patient/patient-list-item";
import { RevisitInvoicePage } from "./revisit-invoice-page";
import { type RevisitListOptions, RevisitListViewBloc } from "./revisit-list-view-bloc";
import { markOf } from "./revisit-status-mark";

export class RevisitListView extends PagedListBlocView<RevisitListViewBloc, RevisitListOptions> {
  constructor(props: RevisitListOptions) {
    super(props);
    this.bloc = new RevisitListViewBloc(props);
  }

  changeFilter(filters: Filters): void {
    void this.bloc.requestModifyFilters(filters);
  }

  /** The rows stay until the new ones are there. */
  reload(): void {
    void this.bloc.currentState.list.reload();
  }

  private readonly renderRow = (record: RevisitRecordDetail): ReactNode => {
    const { id, patient, target, scheduleTime, executeTime } = record;
    const day = executeTime ?? scheduleTime;
    const [status, statusTextStyle] = markOf(record);
    return (
      <PatientListItemView
        patient={patient}
        description={target}
        time={day && shortDate(day)}
        status={status}
        statusTextStyle={statusTextStyle}
        onClick={() => void KIVNavigator.navigateToPage(<RevisitInvoicePage id={id!} />)}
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
