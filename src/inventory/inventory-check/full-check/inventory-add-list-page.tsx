/*
 * Lists the employee's stock check tasks and opens the page that fits the tapped one. The rows
 * come from the PagedList in the bloc's state, which also reloads them, so the page itself holds
 * no data. TaskRow tells a part from a whole check by parentTaskId alone.
 */
import type { ReactNode } from "react";
import { PagedListView } from "@/base-ui/list/paged-list-view";
import { BaseBlocPage } from "@/base-ui/pages/base-page";
import type { StockCheckTaskInfo } from "@/data/goods/stock-check-task";
import { OrderRowView } from "@/inventory/orders/list/order-row-view";
import { Colors } from "@/theme/colors";
import { taskTag } from "../utils/check-status";
import { InventoryAddListPageBloc } from "./inventory-add-list-page-bloc";
import { InventoryFullCheckTaskInvoicePage } from "./inventory-full-check-task-invoice-page";
import { InventorySubtaskDetailsPage } from "./inventory-subtask-details-page";

function TaskRow({ task }: { task: StockCheckTaskInfo }): ReactNode {
  const {
    taskId: id,
    type,
    taskName = "",
    parentTaskId,
    parentTaskName,
    pharmacy,
    kindCount = 0,
    finishCount = 0,
    taskCount = 0,
  } = task;
  // A part shows its parent's name and the number of kinds counted; a whole check shows finished
  // parts, such as 已完成2/5 for finishCount 2 and taskCount 5. Missing numbers are shown as 0.
  const facts = parentTaskId
    ? [parentTaskName, `已盘${kindCount}种`]
    : ["我创建的", `已完成${finishCount}/${taskCount}`];
  // The same test chooses the target, so the facts shown and the page opened agree.
  return (
    <OrderRowView
      title={taskName}
      status={taskTag(task)}
      facts={[...facts, pharmacy?.name]}
      date={task.create}
      onClick={() =>
        void (parentTaskId
          ? InventorySubtaskDetailsPage.show(task)
          : InventoryFullCheckTaskInvoicePage.show({ id, type }))
      }
    />
  );
}

export class InventoryAddListPage extends BaseBlocPage<InventoryAddListPageBloc> {
  override bloc = new InventoryAddListPageBloc();

  override getAppBarTitle(): string {
    return "盘点任务";
  }
  override getBackgroundColor(): string {
    return Colors.white;
  }

  override renderContent(): ReactNode {
    return (
      <PagedListView
        list={this.bloc.currentState.tasks}
        renderRow={({ task }) => <TaskRow task={task} />}
        keyOf={({ id = "" }) => id}
        emptyText="没有找到盘点任务"
      />
    );
  }
}
