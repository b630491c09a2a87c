/*
 * Draws a sheet's executions from the state of its bloc, and offers to change or undo them while
 * the edit mode is on. Taps go to the bloc as requests or open the execute form; the page keeps no
 * data of its own. What a request changes comes back through the bloc's state.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { AppBarButton } from "@/base-ui/buttons/app-bar-button";
import { BaseBlocNetworkPage } from "@/base-ui/pages/base-page";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { BlocHelper } from "@/bloc/bloc-helper";
import type { ChargeInvoiceDetailData } from "@/charge/data/charge-records";
import { Sizes } from "@/theme/sizes";
import type { ExecuteRecordItem } from "../data/execute-records";
import { PatientOrderExecutePageMode } from "../execute-form/form-state";
import { openExecuteForm } from "../execute-form/open-execute-form";
import { CreationView, canUndo, ExecuteItemView } from "./execute-item-view";
import { ExecuteRecordPageBloc } from "./execute-record-page-bloc";

interface Props {
  detailData: ChargeInvoiceDetailData;
}

/** The list of a sheet's executions, including cancelled ones. */
export class ExecuteRecordPage extends BaseBlocNetworkPage<ExecuteRecordPageBloc, Props> {
  constructor(props: Props) {
    super(props);
    this.bloc = new ExecuteRecordPageBloc(props.detailData);
  }

  override getAppBarTitle(): string {
    return "执行历史";
  }
  override getRightAppBarIcons(): ReactNode[] {
    const { editing, items } = this.bloc.currentState;
    // The button is left out when no record can be undone, but not during the edit mode: after the
    // last such record is undone, “完成” is still needed to leave it.
    if (!editing && !items.some(canUndo)) return [];
    return [
      <AppBarButton key="edit" text={editing ? "完成" : "编辑"} onClick={() => this.bloc.requestToggleEditMode()} />,
    ];
  }
  /**
   * Returns at once; the records arrive later through the state.
   */
  override reloadData(): void {
    this.bloc.requestReload();
  }

  override componentDidMount(): void {
    super.componentDidMount();
    BlocHelper.connectLoadingStatus(this.bloc, this);
  }

  /**
   * The form gets the record along with the modify mode, so it changes this execution and doesn't
   * add another.
   */
  private actionsOf(record: ExecuteRecordItem) {
    const mode = PatientOrderExecutePageMode.modify;
    return {
      onModify: () => openExecuteForm(this.props.detailData, { mode, executeDetailInfo: record }),
      onUndo: () => this.bloc.requestUndoExecuteRecord(record),
    };
  }

  override renderContent(): ReactNode {
    const { items, executeDetail, showChainName, editing, detailData } = this.bloc.currentState;
    // The items of all forms in one list, where a missing list counts as empty: forms with [a, b],
    // nothing and [c] give [a, b, c]. `executedLines` takes such a list to find the teeth of an
    // item by its id.
    const ordered = (detailData.chargeForms ?? []).flatMap(({ chargeFormItems }) => chargeFormItems ?? []);
    return (
      <KivScrollView style={{ flex: 1 }}>
        {items.map((record) => (
          <ExecuteItemView
            key={record.id}
            executeRecordItem={record}
            ordered={ordered}
            showClinic={showChainName}
            actions={editing && canUndo(record) ? this.actionsOf(record) : undefined}
          />
        ))}
        {executeDetail && <CreationView detail={executeDetail} />}
        <View style={{ height: Sizes.dp24 }} />
      </KivScrollView>
    );
  }
}
