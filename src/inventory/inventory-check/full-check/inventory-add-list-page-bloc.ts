import { merge } from "rxjs";
import { Bloc } from "@/bloc/bloc";
import { PagedList } from "@/bloc/paged-list";
import type { StockCheckTaskInfo } from "@/data/goods/stock-check-task";
import { InventoryAgent } from "@/inventory/data/inventory-agent";

type Tasks = PagedList<{ id: string | undefined; task: StockCheckTaskInfo }>;

/** The full checks that the employee has made, and the parts that he was given. */
export class InventoryAddListPageBloc extends Bloc<{ tasks: Tasks }> {
  private readonly tasks: Tasks = new PagedList(
    async (offset, limit) => {
      const all = (await InventoryAgent.getStockCheckTasks()) ?? [];
      const rows = all.slice(offset, offset + limit).map((task) => ({ id: task.taskId, task }));
      return { rows, totalCount: all.length };
    },
    () => {
      // after a failed load nothing is offered, because the tasks may be finished or deleted
      if (this.tasks.error !== undefined) this.tasks.rows = [];
      this.emitState(this.initialState());
    },
  );

  constructor() {
    super();
    this.tasks
      .follow(merge(InventoryAgent.taskStatusPublisher, InventoryAgent.subTaskErrorPublisher))
      .addToDisposableBag(this);
    void this.tasks.reload();
  }

  override initialState(): { tasks: Tasks } {
    return { tasks: this.tasks };
  }
}
