import { errorSummary } from "@/base-business/error-text";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { closePageOf, isOnTop } from "@/base-ui/navigator/close-page-of";
import { SureRequest } from "@/base-ui/toast/sure-request";
import { BaseLoadingState } from "@/bloc/base-loading-state";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { WorkingStateBloc } from "@/bloc/working-state-bloc";
import { assignPresent } from "@/common-base-module/merge";
import { StockCheckTaskInfo } from "@/data/goods/stock-check-task";
import { InventoryAgent } from "@/inventory/data/inventory-agent";
import { InventoryApiErrorCode } from "@/inventory/data/inventory-codes";
import { refusalCode } from "@/inventory/orders/data/order-calls";
import { ClinicSettingsAgent } from "@/user-center/clinic-settings-agent";
import type { EmployeesMeConfig } from "@/user-center/employees-me-config";
import type { CheckScope } from "../data/check-codes";
import { checkTaskDraftManager } from "../data/check-drafts";
import type { CoCheckTaskData } from "../data/co-check-task-data";
import { warn } from "../utils/count-steps";

export enum InventorySubTaskDetailsPageType {
  /** the employee counts his part */
  counting,
  onlyRead,
  /** the lines of all parts, to finish the check */
  summary,
}

export class JobState extends BaseLoadingState {
  detailData: CoCheckTaskData | undefined;
  /** Whether the lines can be changed and submitted. */
  canEdit = false;
  /** Whether there are changes that the service doesn't have yet. */
  hasChange = false;
  hasMore = false;
  /** the last counted line, to scroll to it */
  focusKey: string | undefined;
  employeesMeConfig: EmployeesMeConfig | undefined;

  clone(): JobState {
    return Object.assign(new JobState(), this);
  }
}

/** Whether the service refused because the task was deleted or finished in the meantime. */
export const isGone = (error: unknown): boolean =>
  refusalCode(error) === InventoryApiErrorCode.deleted || refusalCode(error) === InventoryApiErrorCode.submitted;

const pageSize = 50;

class _EventInit extends BlocEvent {}
class _EventLoadMore extends BlocEvent {}

/** Loads the lines of a part or of a whole check. */
export abstract class JobBloc extends WorkingStateBloc<JobState> {
  protected readonly innerState = new JobState();
  protected readonly request = new SureRequest(this);
  protected isClosed = false;
  private isLoadingMore = false;

  constructor(
    protected readonly checkTask: StockCheckTaskInfo,
    protected readonly type: InventorySubTaskDetailsPageType,
  ) {
    super();
    this.innerState.startLoading();
    void this.requestReload();
  }

  requestReload(): Promise<void> {
    return this.dispatch(new _EventInit());
  }
  requestLoadMore(): Promise<void> {
    return this.dispatch(new _EventLoadMore());
  }

  /** The loaded task. Only use it once it is shown. */
  protected get job(): CoCheckTaskData {
    return this.innerState.detailData!;
  }

  protected get ids() {
    return { taskId: this.checkTask.taskId, parentTaskId: this.checkTask.parentTaskId };
  }

  /** The task as the service tells it; until then, as the page was opened with it. */
  protected get task(): StockCheckTaskInfo {
    return this.innerState.detailData?.taskInfo ?? this.checkTask;
  }

  protected get scope(): CheckScope {
    return { typeId: this.task.typeIds?.map(String) };
  }

  /** Loads lines. The page that opened this one knows what the answer doesn't tell about the task. */
  protected async load(page: { offset?: number; limit?: number } = {}): Promise<CoCheckTaskData> {
    const job = await InventoryAgent.getStockCheckTaskJob({ ...this.ids, ...page });
    job.taskInfo = assignPresent(new StockCheckTaskInfo(), this.checkTask, job.taskInfo);
    return job;
  }

  protected async open(): Promise<CoCheckTaskData> {
    const job = await this.load({ limit: pageSize });
    this.innerState.hasMore = job.list.length >= pageSize;
    return job;
  }

  protected async close(result?: unknown): Promise<void> {
    if (this.isClosed) return;
    this.isClosed = true;
    await closePageOf(this, result);
  }

  /** Shows why a step has failed. Closes the page if the task no longer exists. */
  protected async tell(error: unknown): Promise<void> {
    await showConfirmDialog("提示", errorSummary(error));
    if (!isGone(error)) return;
    await checkTaskDraftManager.removeDraft(this.checkTask.taskId!).catchIgnore();
    const isWatched = isOnTop(this);
    await this.close();
    // leads back to the list, which would close what the user has opened meanwhile
    if (isWatched) InventoryAgent.subTaskErrorPublisher.next();
    else InventoryAgent.taskStatusPublisher.next();
  }

  @actionEvent(_EventInit)
  protected async _mapEventInit(): Promise<void> {
    const state = this.innerState;
    state.startLoading();
    this.update();
    try {
      [state.detailData, state.employeesMeConfig] = await Promise.all([
        this.open(),
        ClinicSettingsAgent.getEmployeesMeConfig(true).catchIgnore(),
      ]);
      state.stopLoading();
    } catch (error) {
      state.setLoadingError(error);
    }
    this.update();
    if (isGone(state.loadError) && !this.isDisposed) await this.tell(state.loadError);
  }

  @actionEvent(_EventLoadMore)
  protected async _mapEventLoadMore(): Promise<void> {
    const { job, innerState: state } = this;
    if (!state.hasMore || this.isLoadingMore) return;
    this.isLoadingMore = true;
    const query = { offset: job.list.length, limit: pageSize };
    const page = await this.load(query).catch((error) => warn(errorSummary(error)));
    this.isLoadingMore = false;
    if (!page || job !== this.job) return;
    const known = job.list.length;
    job.list = [...new Map([...job.list, ...page.list].map((line) => [line.rowKey, line])).values()];
    // a service without paging sends the same lines again, so the list must have grown
    state.hasMore = page.list.length >= pageSize && job.list.length > known;
    this.update();
  }
}
