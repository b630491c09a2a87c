/*
 * Creates a full check or, when options.id is given, follows a running one until it is finished or
 * stopped. Handlers change innerState.detail and call update(). The entries of a new check stay in
 * memory until it is submitted, while parts of a running check are added and deleted on the
 * service through send(), which can look up whether a step arrived. The steps share one request,
 * and news from outside is ignored while it runs. close() ends the page and blocks later sends.
 */
import { filter } from "rxjs";
import { errorSummary } from "@/base-business/error-text";
import { DialogIndex, showConfirmDialog, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import { SureRequest } from "@/base-ui/toast/sure-request";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { newsOf } from "@/bloc/page-news";
import { WorkingStateBloc } from "@/bloc/working-state-bloc";
import { TimeUtils } from "@/common-base-module/time-utils";
import { GoodsAgent } from "@/data/goods/goods-agent";
import type { CheckTaskDetails, StockCheckTaskInfo } from "@/data/goods/stock-check-task";
import type { GoodsCheckOrdersItemCoworkTasks } from "@/inventory/data/check-orders";
import { InventoryAgent } from "@/inventory/data/inventory-agent";
import { InventoryApiErrorCode } from "@/inventory/data/inventory-codes";
import { StoreRooms } from "@/inventory/data/store-rooms";
import { refusalCode } from "@/inventory/orders/data/order-calls";
import { clockError } from "@/inventory/orders/data/sent-order";
import { userAgrees } from "@/inventory/orders/sheet/order-requests";
import { userCenter } from "@/user-center/user-center";
import { checkChanged, InventoryCheckAgent } from "../data/inventory-check-agent";
import { choosePharmacy } from "../utils/choose-pharmacy";
import { warn } from "../utils/count-steps";
import { AddSubTaskDialog, chooseOwner, newTask } from "./add-sub-task-dialog";
import { FullCheckState } from "./full-check-state";
import { InventorySubtaskDetailsPage } from "./inventory-subtask-details-page";
import { InventorySubTaskDetailsPageType, isGone } from "./job-bloc";

export interface FullCheckOptions {
  /** undefined for a new check */
  id?: string | undefined;
  /**
   * Passed along with id when the details are loaded; a new check doesn't use it.
   */
  type?: number | undefined;
}

/**
 * Base of the events about a single part. The subclasses add only a class of their own, by which
 * actionEvent tells the handlers apart.
 */
class TaskEvent extends BlocEvent {
  constructor(readonly task: StockCheckTaskInfo) {
    super();
  }
}
class _EventChangeTaskName extends BlocEvent {
  constructor(
    readonly task: StockCheckTaskInfo,
    readonly name: string,
  ) {
    super();
  }
}
class _EventChangeSubTaskOwner extends TaskEvent {}
class _EventDeleteSubTask extends TaskEvent {}
class _EventCheckSubTask extends TaskEvent {}
class _EventInit extends BlocEvent {}
class _EventAddSubTask extends BlocEvent {}
class _EventChangeTaskCheckScope extends BlocEvent {}
class _EventSelectMultiplePharmacy extends BlocEvent {}
class _EventSubmitCreateTask extends BlocEvent {}
class _EventFinishCheck extends BlocEvent {}
class _EventStopCheckTask extends BlocEvent {}
class _EventBackPage extends BlocEvent {}

/** A full check: its parts, who counts them and how far they are. */
export class InventoryFullCheckTaskInvoicePageBloc extends WorkingStateBloc<FullCheckState> {
  protected readonly innerState: FullCheckState;
  private readonly request = new SureRequest(this);
  /**
   * The earliest moment, apart from clockError, at which a check made on this page can have been
   * created; isCreated() compares with it.
   */
  private readonly openedAt = Date.now();
  /** a new check before anything was filled in */
  private begun: string | undefined;
  /** the ids of the checks that ran before this one; they may have the same name */
  private others = new Set<string | undefined>();
  /**
   * Set by close(). From then on send() refuses, news no longer causes a refresh, and the page
   * isn't closed a second time.
   */
  private isClosed = false;

  constructor(private readonly options: FullCheckOptions) {
    super();
    this.innerState = new FullCheckState(!options.id);
    // Set before the first load is dispatched, so the state is already loading when the page first
    // draws.
    this.innerState.startLoading();
    // colleagues count meanwhile
    newsOf()
      .pipe(filter(() => !!options.id && !this.request.isRunning && !this.isClosed))
      .subscribe(() => void this.refresh())
      .addToDisposableBag(this);
    void this.requestReload();
  }

  /**
   * The request methods are arrow functions in fields, so the page can hand them over as onClick
   * without losing `this`.
   */
  requestReload = () => this.dispatch(new _EventInit());
  /** `task` is the check or one of its parts */
  requestChangeTaskName = (task: StockCheckTaskInfo, name: string) =>
    this.dispatch(new _EventChangeTaskName(task, name));
  requestChangeSubTaskOwner = (task: StockCheckTaskInfo) => this.dispatch(new _EventChangeSubTaskOwner(task));
  requestDeleteSubTask = (task: StockCheckTaskInfo) => this.dispatch(new _EventDeleteSubTask(task));
  requestCheckSubTask = (task: StockCheckTaskInfo) => this.dispatch(new _EventCheckSubTask(task));
  requestAddSubTask = () => this.dispatch(new _EventAddSubTask());
  requestChangeScope = () => this.dispatch(new _EventChangeTaskCheckScope());
  requestSelectPharmacy = () => this.dispatch(new _EventSelectMultiplePharmacy());
  requestSubmitCreateTask = () => this.dispatch(new _EventSubmitCreateTask());
  requestFinishCheck = () => this.dispatch(new _EventFinishCheck());
  requestStopCheckTask = () => this.dispatch(new _EventStopCheckTask());
  requestBackPage = () => this.dispatch(new _EventBackPage());

  /** Whether something of a new check was filled in. */
  override get hasUnsavedWork(): boolean {
    // Compares the whole detail as text, so a name that is changed and then changed back counts as
    // no work. For a running check begun stays undefined and the answer is false.
    return this.begun !== undefined && !this.isClosed && JSON.stringify(this.innerState.detail) !== this.begun;
  }

  @actionEvent(_EventInit)
  protected async _mapEventInit(): Promise<void> {
    const state = this.innerState;
    const { id } = this.options;
    try {
      // Not awaited and allowed to fail: the page opens without the types, and choosing a scope
      // loads them again if they are missing.
      void this.loadGoodsTypes().catchIgnore();
      // For a new check, a reload runs begin() again, which replaces whatever was filled in with
      // fresh defaults.
      if (id) state.detail = await this.load(id);
      else await this.begin();
      state.stopLoading();
    } catch (error) {
      state.setLoadingError(error);
    }
    this.update();
  }

  @actionEvent(_EventChangeTaskName)
  protected async _mapEventChangeTaskName({ task, name }: _EventChangeTaskName): Promise<void> {
    // Changes the object inside detail directly, which is how hasUnsavedWork and the later submit
    // see the new name.
    task.taskName = name;
    this.update();
  }

  @actionEvent(_EventChangeSubTaskOwner)
  protected async _mapEventChangeSubTaskOwner({ task }: TaskEvent): Promise<void> {
    await chooseOwner(task);
    this.update();
  }

  @actionEvent(_EventChangeTaskCheckScope)
  protected async _mapEventChangeTaskCheckScope(): Promise<void> {
    // The loading at the start may have failed or still be running, so it is repeated here with a
    // visible progress.
    if (this.innerState.goodsTypes.length === 0) {
      await this.request.run("正在加载", () => this.loadGoodsTypes()).catch((error) => warn(errorSummary(error)));
      if (!this.request.isAwaited) return;
    }
    const { goodsTypes, goodsType, detail } = this.innerState;
    // The undefined at the front stands for all goods and keeps choices and options in step: with
    // types [A, B], index 0 is all goods and index 2 is B. It also makes indexOf give 0 when no
    // type is set.
    const choices = [undefined, ...goodsTypes];
    const options = choices.map((type) => type?.name ?? "全部类型");
    const [index] =
      (await showOptionsBottomSheet({
        title: "盘点范围",
        options,
        initialSelectIndexes: [choices.indexOf(goodsType)],
      })) ?? [];
    // Compared with undefined because 0 is a valid choice, namely all goods.
    if (index === undefined) return;
    const type = choices[index];
    // Both forms are set together. The state's goodsType looks at typeIds first and at the scope
    // only when typeIds is empty; for all goods, typeIds is empty and the scope has no type, so it
    // finds nothing.
    detail.taskInfo.typeIds = type ? [type.id] : [];
    detail.taskInfo.stockCheckScope = { type: type?.goodsType, subType: type?.goodsSubType, cMSpec: type?.goodsCMSpec };
    this.update();
  }

  @actionEvent(_EventSelectMultiplePharmacy)
  protected async _mapEventSelectMultiplePharmacy(): Promise<void> {
    const { pharmacyList, detail } = this.innerState;
    const pharmacy = await choosePharmacy(pharmacyList, detail.taskInfo.pharmacy);
    // Closing the choice without a store room keeps the present one.
    if (pharmacy) detail.taskInfo.pharmacy = pharmacy;
    this.update();
  }

  @actionEvent(_EventAddSubTask)
  protected async _mapEventAddSubTask(): Promise<void> {
    const state = this.innerState;
    const { id } = this.options;
    // A new check gets a blank part to fill in on the page. For a running check name and owner are
    // asked for first, because the part is sent at once.
    const task = id ? await AddSubTaskDialog.show() : newTask();
    if (!task) return;
    if (!id) state.detail.subTaskInfoItems.push(task);
    else {
      // The ids from before the step. If parts 1 and 2 are known, a part 3 with the same name and
      // owner proves that the step arrived, while an older part 2 with that name and owner
      // doesn't.
      const known = new Set(state.detail.subTaskInfoItems.map(({ taskId }) => taskId));
      const isTask = ({ taskId, taskName, ownerId }: StockCheckTaskInfo) =>
        !known.has(taskId) && taskName === task.taskName && ownerId === task.ownerId;
      const isAdded = async () => (await this.load(id)).subTaskInfoItems.some(isTask);
      if (!(await this.send(() => InventoryCheckAgent.addCheckSubTask(id, task), isAdded))) return;
      // Loads the check again, because the local task has no id from the service.
      await this.refresh();
    }
    // The new part is taken to be the last one. The order taskId, then __taskId must match keyOf
    // in the page, or the page won't find the row to scroll to.
    const last = state.detail.subTaskInfoItems.at(-1);
    state.focusKey = last?.taskId ?? last?.__taskId;
    this.update();
  }

  @actionEvent(_EventDeleteSubTask)
  protected async _mapEventDeleteSubTask({ task }: TaskEvent): Promise<void> {
    const { detail } = this.innerState;
    const { taskId, taskName } = task;
    // A check keeps at least one part, whether it is new or running.
    if (detail.subTaskInfoItems.length === 1) return warn("至少保留一个子任务");
    // Only parts known to the service have a taskId. Others are dropped without a question, as
    // nothing has been counted in them.
    if (taskId) {
      const answer = await showQueryDialog(`删除“${taskName}”？`, "该子任务的盘点数据将被清空", "删除");
      const isDeleted = async () =>
        (await this.load(this.options.id!)).subTaskInfoItems.every((part) => part.taskId !== taskId);
      if (
        answer !== DialogIndex.positive ||
        !(await this.send(() => InventoryCheckAgent.deleteCheckSubTask(taskId), isDeleted))
      )
        return;
    }
    // Compared as objects, because the parts of a new check have no taskId to compare.
    detail.subTaskInfoItems = detail.subTaskInfoItems.filter((other) => other !== task);
    this.update();
  }

  @actionEvent(_EventSubmitCreateTask)
  protected async _mapEventSubmitCreateTask(): Promise<void> {
    const state = this.innerState;
    const { problem } = state;
    // Only the first problem is shown. If the second part has a name but no owner, the text is
    // 子任务2：请选择负责人 and focusKey makes the page scroll to that part; a missing check name has no
    // focusKey.
    if (problem) {
      state.focusKey = problem.focusKey;
      this.update();
      return warn(problem.text);
    }
    if (
      !(await this.send(
        () => InventoryCheckAgent.createCheckTask(state.detail),
        () => this.isCreated(),
      ))
    )
      return;
    // the list behind this page may show another store room, in which the new check doesn't appear
    const { pharmacy } = state.detail.taskInfo;
    const { here } = new StoreRooms(userCenter.inventoryClinicConfig);
    // Only true if both store rooms are known and differ; otherwise the plain message is shown.
    const isElsewhere = pharmacy && here && pharmacy.no !== here.no;
    this.close(isElsewhere ? `创建成功，请切换到${pharmacy.name}查看` : "创建成功");
  }

  @actionEvent(_EventCheckSubTask)
  protected async _mapEventCheckSubTask({ task }: TaskEvent): Promise<void> {
    await InventorySubtaskDetailsPage.show(task);
  }

  @actionEvent(_EventFinishCheck)
  protected async _mapEventFinishCheck(): Promise<void> {
    const { summary } = InventorySubTaskDetailsPageType;
    // The whole check is opened as a summary. A truthy result closes this page too; otherwise it
    // stays as it was.
    if (await InventorySubtaskDetailsPage.show(this.innerState.detail.taskInfo, summary)) this.close();
  }

  @actionEvent(_EventStopCheckTask)
  protected async _mapEventStopCheckTask(): Promise<void> {
    if ((await showQueryDialog("终止盘点将清空本次盘点数据")) !== DialogIndex.positive) return;
    // The whole check is deleted with the same call as a part, only with the id of the check.
    const stop = () => InventoryCheckAgent.deleteCheckSubTask(this.options.id!);
    const isStopped = await this.request.complete("正在终止", stop).catch(
      // an earlier request has deleted it, but its answer was lost
      (error) => refusalCode(error) === InventoryApiErrorCode.deleted || warn("删除多人盘点任务出错"),
    );
    if (isStopped) this.close("终止成功");
  }

  @actionEvent(_EventBackPage)
  protected async _mapEventBackPage(): Promise<void> {
    // Leaving waits until a running request has ended, so its result still finds the page.
    if (this.request.isRunning) return;
    if (!this.hasUnsavedWork || (await userAgrees("盘点任务尚未创建，是否放弃？"))) this.close();
  }

  /** Loads the types of goods. They are only needed to show a name, so nothing waits for them. */
  private async loadGoodsTypes(): Promise<void> {
    this.innerState.goodsTypes = await GoodsAgent.getGoodsClassification();
    this.update();
  }

  private async begin(): Promise<void> {
    const state = this.innerState;
    // The configuration is required, and its failure becomes the loading error. The running checks
    // only help to recognise the new one later, so without them the set is empty.
    const [config, running = []] = await Promise.all([
      userCenter.getInventoryChainConfig(),
      this.loadRunning().catchIgnore(),
    ]);
    this.others = new Set(running.map(({ parentTaskId }) => parentTaskId));
    const rooms = new StoreRooms(config);
    state.pharmacyList = rooms.choicesFor("enableCheckInOnlyView");
    // Two checks begun on the same day can get the same name from this, so isCreated() can't go by
    // the name alone.
    state.detail.taskInfo = Object.assign(newTask(), {
      taskName: `${TimeUtils.formatDate(new Date())}全量盘点`,
      stockCheckScope: {},
      pharmacy: rooms.roomFor("enableCheckInOnlyView"),
    });
    state.detail.subTaskInfoItems = [newTask(), newTask()];
    // Must come after the defaults are set, or they would count as something the user filled in.
    this.begun = JSON.stringify(state.detail);
  }

  private async refresh(): Promise<void> {
    try {
      this.innerState.detail = await this.load(this.options.id!);
    } catch (error) {
      // After other errors the last known details stay on screen; only a check that is gone
      // replaces them with the error.
      if (isGone(error)) this.innerState.setLoadingError(error);
    }
    this.update();
  }

  private async load(id: string): Promise<CheckTaskDetails> {
    const details = await InventoryAgent.getCheckTaskDetails(id, this.options.type);
    // The parts are handed to the details page as they are, so each one must know its check. A
    // parentTaskId that is already there is kept.
    for (const part of details.subTaskInfoItems) part.parentTaskId ??= id;
    return details;
  }

  /** The running full checks. The list of stock checks contains all of them. */
  private async loadRunning(): Promise<GoodsCheckOrdersItemCoworkTasks[]> {
    // One order is enough, since only coworkTasks is read from the answer.
    return (await InventoryAgent.getGoodsStocksCheckOrders({ offset: 0, limit: 1 })).coworkTasks ?? [];
  }

  /** Whether the new check exists on the service. */
  private async isCreated(): Promise<boolean> {
    // Three things must agree: the name, a creation time not before the page was opened, less
    // clockError for clocks that differ, and an id that wasn't running before. A check without a
    // creation time counts as time 0 and doesn't match.
    const { taskName } = this.innerState.detail.taskInfo;
    const since = this.openedAt - clockError;
    return (await this.loadRunning()).some(
      ({ name, createdDate, parentTaskId }) =>
        name === taskName && (createdDate?.getTime() ?? 0) >= since && !this.others.has(parentTaskId),
    );
  }

  /** Sends a step and returns whether it was done. If the answer is lost, `hasArrived` finds out. */
  private async send(step: () => Promise<unknown>, hasArrived: () => Promise<boolean>): Promise<boolean> {
    if (this.isClosed) return false;
    // Gives undefined, not false, if the step isn't found. A step that is found goes through
    // checkChanged with a promise that is already resolved.
    const lookUp = async () => ((await hasArrived()) ? checkChanged(Promise.resolve(true)) : undefined);
    try {
      return !!(await this.request.once("正在提交", () => step().then(() => true), lookUp));
    } catch (error) {
      // The error ends here: the user reads it, and the callers only see false and stop.
      await showConfirmDialog("提示", errorSummary(error));
      return false;
    }
  }

  private close(message?: string): void {
    // Closes the page on the first call only, but a message is shown on later calls too.
    if (!this.isClosed) closePageOf(this);
    this.isClosed = true;
    if (message) void Toast.show(message, { success: true });
  }
}
