import type { ReactNode } from "react";
import { BaseBlocComponent } from "@/base-ui/base-component";
import { PagedListView } from "@/base-ui/list/paged-list-view";
import { Toast } from "@/base-ui/toast/toast";
import type { Filters } from "@/base-ui/widgets/filter/filters";
import type { ChargeInvoiceDetailData } from "@/charge/data/charge-records";
import { isOn } from "@/data/settings/switches";
import { PatientListItemView } from "@/outpatient/patient-views/patient-list-item";
import { PatientListItemStatusTextStyle } from "@/outpatient/patient-views/patient-status";
import { urlDispatcher } from "@/url-dispatcher/url-dispatcher";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { ChargeExecuteStatus, ExecuteTabType } from "../data/nurse-codes";
import { type ExecuteListOptions, ExecuteListViewBloc } from "./execute-list-view-bloc";

const isExecuted = ({ executeStatus }: ChargeInvoiceDetailData): boolean =>
  executeStatus === ChargeExecuteStatus.EXECUTION_ORDER_STATUS_EXECUTED;

/** Not everybody may look up what was done. Until the rights are known, nobody is kept from the work. */
function canOpen(sheet: ChargeInvoiceDetailData): boolean {
  const config = ClinicAgent.keptEmployeesMeConfig;
  return !isExecuted(sheet) || !config || isOn(config.employeeDataPermission?.nurse?.historySheet);
}

export function openExecutionSheet(sheet: ChargeInvoiceDetailData): void {
  if (canOpen(sheet)) urlDispatcher.open(`${URLProtocols.NURSE_STATION_EXECUTION_DETAIL}?orderId=${sheet.id}`);
  else void Toast.show("没有查看已执行单据的权限", { warning: true });
}

function renderRow(sheet: ChargeInvoiceDetailData): ReactNode {
  const { patient, abstractInfo, created } = sheet;
  const isDone = isExecuted(sheet);
  return (
    <PatientListItemView
      patient={patient?.name ? patient : undefined}
      description={abstractInfo}
      time={created}
      status={isDone ? "已执行" : "待执行"}
      statusTextStyle={isDone ? PatientListItemStatusTextStyle.visited : PatientListItemStatusTextStyle.waitVisit}
      onClick={() => openExecutionSheet(sheet)}
    />
  );
}

/** Execution sheets, page by page. */
export class PatientOrderListView extends BaseBlocComponent<ExecuteListViewBloc, ExecuteListOptions> {
  constructor(props: ExecuteListOptions) {
    super(props);
    this.bloc = new ExecuteListViewBloc(props);
  }

  /** The list has come into view again: its rows stay until the new ones are there. */
  reload(): void {
    void this.bloc.requestReload();
  }
  changeFilter(filter: Filters): void {
    void this.bloc.requestChangeFilter(filter);
  }
  search(keyword: string): void {
    void this.bloc.requestSearchPatient(keyword);
  }

  private emptyText(): string | undefined {
    const { tabType } = this.props;
    if (tabType === undefined) return this.bloc.currentState.keyword ? "暂无记录" : undefined;
    return tabType === ExecuteTabType.myExecute ? "暂无执行记录" : "暂无开单记录";
  }

  override renderContent(): ReactNode {
    return (
      <PagedListView
        list={this.bloc.currentState.list}
        renderRow={renderRow}
        keyOf={({ id }) => id!}
        emptyText={this.emptyText()}
      />
    );
  }
}
