/*
 * Draws the lines of a full check or of one of its parts and hands each action of the user to the
 * bloc. The bloc starts loading as soon as it is built, and the page only draws from its
 * `currentState`. Two separate switches decide what can be done: `canEdit` from the bloc brings
 * the editing actions, while the type `summary` brings the button that finishes the whole check.
 * It is the bloc that closes the page and thereby gives `show` its result.
 */
import type { ReactNode } from "react";
import { AppBarButton } from "@/base-ui/buttons/app-bar-button";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseBlocNetworkPage } from "@/base-ui/pages/base-page";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { ToolBar, ToolBarButtonStyle1 } from "@/base-ui/tool-bar/tool-bar";
import { BlocHelper } from "@/bloc/bloc-helper";
import type { StockCheckTaskInfo } from "@/data/goods/stock-check-task";
import { OrderHeadRow } from "@/inventory/orders/sheet/order-sheet-page";
import { kindsIn } from "../data/check-task-good-item";
import type { CoCheckTaskData } from "../data/co-check-task-data";
import { isMyPart } from "../utils/check-status";
import { ChangeAmountRow, CountList, type LineActions, TaskAddColumnView } from "../views/count-list";
import { InventorySubtaskDetailsPageBloc } from "./inventory-subtask-details-page-bloc";
import { InventorySubTaskDetailsPageType } from "./job-bloc";

const { counting, onlyRead, summary } = InventorySubTaskDetailsPageType;

interface Props {
  /** the part, or the full check to show all of its lines */
  checkTask: StockCheckTaskInfo;
  type: InventorySubTaskDetailsPageType;
}

/** The lines of one part of a full check, or of the whole check. */
export class InventorySubtaskDetailsPage extends BaseBlocNetworkPage<InventorySubtaskDetailsPageBloc, Props> {
  /**
   * The constructor of `JobBloc` already requests the first load, so nothing else has to start it
   * when the page opens.
   */
  override bloc = new InventorySubtaskDetailsPageBloc(this.props.checkTask, this.props.type);

  private readonly actions: LineActions = {
    modify: (line) => void this.bloc.requestModifyCount(line),
    remove: (line) => void this.bloc.requestDeleteLine(line),
  };

  /**
   * Opens a part, which only its owner can change, or as `summary` the lines of a full check. Returns whether the check
   * was finished.
   */
  static show(
    checkTask: StockCheckTaskInfo,
    type = isMyPart(checkTask) ? counting : onlyRead,
  ): Promise<boolean | undefined> {
    // The bloc closes the page with `!!toCountAgain`. That is true for an empty list too, so a
    // check with nothing left to count still gives true, while a page that closes because its task
    // is gone gives false.
    return KIVNavigator.navigateToPage(<InventorySubtaskDetailsPage checkTask={checkTask} type={type} />, {
      enableGestureRecognizer: false,
    });
  }

  override componentDidMount(): void {
    super.componentDidMount();
    BlocHelper.connectLoadingStatus(this.bloc, this);
  }

  override reloadData(): void {
    void this.bloc.requestReload();
  }
  override onBackClick(): void {
    void this.bloc.requestBackPage();
  }
  override pageName(): string {
    return "盘点子任务";
  }
  /**
   * Read from the props rather than from the loaded task, so the title is there while the lines
   * are still loading.
   */
  override getAppBarTitle(): string | undefined {
    return this.props.type === summary ? "盘点汇总表" : this.props.checkTask.taskName;
  }

  /**
   * `canEdit` starts as false, so the button is missing until the bloc has allowed editing.
   */
  override getRightAppBarIcons(): ReactNode[] {
    if (!this.bloc.currentState.canEdit) return [];
    return [<AppBarButton key="submit" text="提交" onClick={() => void this.bloc.requestSubmit()} />];
  }

  /**
   * While editing, the kinds are counted from the lines on the screen, so the number follows each
   * change. Otherwise the service's `kindCount` is shown, because lines can come in pages of 50:
   * of 120 lines, the list may hold only the first 50. A part is headed by the name of its parent
   * task, and a task without a parent name by its own.
   */
  private renderHead(job: CoCheckTaskData): ReactNode {
    const { canEdit, employeesMeConfig } = this.bloc.currentState;
    const { parentTaskName, taskName, ownerName, pharmacy, kindCount = 0 } = job.taskInfo ?? {};
    return (
      <SheetCard>
        <OrderHeadRow title="盘点名称" content={parentTaskName ?? taskName} />
        <OrderHeadRow title="盘点库房" content={pharmacy?.name} />
        {!canEdit && <OrderHeadRow title="负责人" content={ownerName} />}
        {!canEdit && <ChangeAmountRow totals={job} employee={employeesMeConfig} />}
        <OrderHeadRow title="已盘品种" content={`${canEdit ? kindsIn(job.list) : kindCount}种`} bottomLine={false} />
      </SheetCard>
    );
  }

  override renderContent(): ReactNode {
    const { bloc } = this;
    const { detailData, canEdit, focusKey } = bloc.currentState;
    // The bloc's `job` getter takes for granted that `detailData` is set. The list and the button
    // to finish, which lead to it, are therefore not drawn before the first load has succeeded.
    if (!detailData) return null;
    return (
      <>
        <CountList
          head={this.renderHead(detailData)}
          lines={detailData.list}
          emptyText={canEdit ? "请添加盘点药品" : "还没有盘点药品"}
          actions={canEdit ? this.actions : undefined}
          focusKey={focusKey}
          onEndReached={() => void bloc.requestLoadMore()}
        />
        {canEdit && <TaskAddColumnView onAdd={(qrScan) => void bloc.requestAddGoods(qrScan)} />}
        {this.props.type === summary && (
          <ToolBar>
            <ToolBarButtonStyle1 text="完成盘点" onClick={() => void bloc.requestSummary()} />
          </ToolBar>
        )}
      </>
    );
  }
}
