/*
 * Turns the user's counting steps into changes of one shared job. The request methods dispatch
 * events, and their handlers read and change this.job and innerState. Adding and changing a line
 * both pass through count(), and these two and deletion end in keep(), which redraws and writes
 * the draft. open() joins that draft with the service's version, and handedOver() removes it once
 * a submit or a save on leaving has succeeded.
 */
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { InventoryAgent } from "@/inventory/data/inventory-agent";
import { InventoryApiErrorCode } from "@/inventory/data/inventory-codes";
import { refusalCode } from "@/inventory/orders/data/order-calls";
import { userAgrees } from "@/inventory/orders/sheet/order-requests";
import { delivered } from "@/net/refusal";
import { userCenter } from "@/user-center/user-center";
import { checkTaskDraftManager } from "../data/check-drafts";
import {
  type BookStock,
  type CheckTaskGoodItem,
  withBooks,
  withLines,
  withoutLine,
} from "../data/check-task-good-item";
import { CoCheckTaskData } from "../data/co-check-task-data";
import { checkChanged } from "../data/inventory-check-agent";
import { linesToCount, nextLine } from "../utils/batch-lines";
import { batchesOf, currentBooks } from "../utils/books";
import { isMineToCount, isTaskDone } from "../utils/check-status";
import { agreesToDelete, agreesToMovedBooks, pickGoods, tellNeverStocked, warn } from "../utils/count-steps";
import { InventorySubTaskNotCheckDialog, settled } from "../views/inventory-sub-task-not-check-dialog";
import { InventoryTaskPopupDialog } from "./inventory-task-popup-dialog";
import { InventorySubTaskDetailsPageType, isGone, JobBloc } from "./job-bloc";

class _EventAddGood extends BlocEvent {
  constructor(readonly qrScan: boolean) {
    super();
  }
}
class _EventChangeMedicineTask extends BlocEvent {
  constructor(readonly goodItem: CheckTaskGoodItem) {
    super();
  }
}
class _EventDeleteGoods extends _EventChangeMedicineTask {}
class _EventSubmit extends BlocEvent {}
class _EventBackPage extends BlocEvent {}

/**
 * Combines the device's lines with the service's newer version: the device's lines are kept, and those counted on other
 * devices are added.
 */
function merged(mine: CoCheckTaskData, theirs: CoCheckTaskData): CoCheckTaskData {
  // An equal sig means that the service's list is the one the device started from, so a line
  // deleted here doesn't come back. Otherwise only lines that overlap none of the device's are
  // added: mine [A, B] and theirs [B, C] give [A, B, C], with B as counted here.
  const added =
    theirs.sig === mine.sig ? [] : theirs.list.filter((line) => !mine.list.some((own) => own.overlaps(line)));
  // The service's object is changed and returned, so the newer sig and taskInfo go with the
  // combined list. A submit sends that sig.
  return Object.assign(theirs, { list: [...mine.list, ...added] });
}

/** Lets an employee count his part of a full check. Each change is stored on the device until the service has it. */
export abstract class CountingBloc extends JobBloc {
  requestAddGoods(qrScan: boolean): Promise<void> {
    return this.dispatch(new _EventAddGood(qrScan));
  }
  requestModifyCount(line: CheckTaskGoodItem): Promise<void> {
    return this.dispatch(new _EventChangeMedicineTask(line));
  }
  requestDeleteLine(line: CheckTaskGoodItem): Promise<void> {
    return this.dispatch(new _EventDeleteGoods(line));
  }
  requestSubmit(): Promise<void> {
    return this.dispatch(new _EventSubmit());
  }
  requestBackPage(): Promise<void> {
    return this.dispatch(new _EventBackPage());
  }

  private get pharmacyNo(): number | undefined {
    return this.task.pharmacy?.no;
  }

  protected override async open(): Promise<CoCheckTaskData> {
    // Drafts belong to counting only; the other page types open as JobBloc does it.
    if (this.type !== InventorySubTaskDetailsPageType.counting) return super.open();
    const state = this.innerState;
    const draft = await checkTaskDraftManager.load(this.checkTask.taskId!).catchIgnore();
    // A failed load falls back to the draft, unless the error says that the task is gone. Without
    // a draft the error goes on to the caller.
    const stored = await this.load().catch((error) => {
      // store rooms often have no network, so the draft on the device is used
      if (draft && !isGone(error)) return draft;
      throw error;
    });
    // Whether the user may count is decided by stored.taskInfo, which comes from the draft itself
    // when the service can't be reached.
    state.canEdit = isMineToCount(stored.taskInfo);
    // A draft counts as an unsent change, so leaving the page sends it even if nothing is edited
    // this time.
    state.hasChange = state.canEdit && !!draft;
    // If the task is no longer the user's to count, the service's version is shown and the draft
    // is not mixed in.
    if (!state.canEdit) return stored;
    const job = draft ? merged(draft, stored) : stored;
    // without the service, each goods would only be waited for
    if (stored !== draft) await this.refreshBooks(job);
    if (draft) await checkTaskDraftManager.saveDraft(job).catchIgnore();
    return job;
  }

  @actionEvent(_EventAddGood)
  protected async _mapEventAddGoods({ qrScan }: _EventAddGood): Promise<void> {
    const goods = await pickGoods(qrScan, this.scope, this.pharmacyNo);
    const batches = goods && (await this.loadBatches(goods, this.pharmacyNo));
    // An empty batches array passes this test, because loadBatches returns [] when loading fails
    // and counting goes on without batches. Only a missing value ends the step.
    if (goods && batches)
      await this.count(nextLine(goods, batches, this.job.list, !!userCenter.clinic?.isDrumelo), batches);
  }

  @actionEvent(_EventChangeMedicineTask)
  protected async _mapEventChangeMedicineTask({ goodItem }: _EventChangeMedicineTask): Promise<void> {
    // The line's own pharmacyNo wins; that of the task is used only when the line has none.
    const { goods, pharmacyNo = this.pharmacyNo } = goodItem;
    const batches = await this.loadBatches(goods, pharmacyNo);
    if (!goods || !batches) return;
    // With no batches loaded there is nothing to compare with, so withBooks gets an empty list.
    const books = batches.length > 0 ? linesToCount(goods, batches, [goodItem]) : [];
    await this.count(withBooks([goodItem], books)[0]!, batches);
  }

  @actionEvent(_EventDeleteGoods)
  protected async _mapEventDeleteGoods({ goodItem }: _EventDeleteGoods): Promise<void> {
    if (await agreesToDelete(goodItem)) await this.keep(withoutLine(this.job.list, goodItem));
  }

  @actionEvent(_EventSubmit)
  protected async _mapEventSubmit(): Promise<void> {
    const { job } = this;
    // Nothing is sent for a task that the user may only view, or after the page has closed.
    if (!this.innerState.canEdit || this.isClosed) return;
    if (job.list.length === 0) return warn("未选择任何药品");
    try {
      // counts can be submitted even if the stock on record can't be loaded
      if (!(await this.request.complete("正在核对", () => this.refreshBooks(job))) || !this.request.isAwaited) return;
      // Draws the refreshed stock on record before the user is asked whether he accepts that it
      // has moved.
      this.update();
      if (!(await agreesToMovedBooks(job.list))) return;
      // The lines without a count. If there are none, the user is asked for a plain confirmation
      // instead.
      const goodsInfoList = job.list.filter(({ isCounted }) => !isCounted);
      if (goodsInfoList.length === 0 && !(await userAgrees("确认完成盘点并提交吗？"))) return;
      const choice = await InventorySubTaskNotCheckDialog.show({ goodsInfoList });
      if (!choice) return;
      // The choice made for the uncounted lines goes into the request only. job.list isn't
      // reassigned, so after a failed submit they are still uncounted.
      const list = withLines(job.list, settled(choice.action, goodsInfoList));
      const body = CoCheckTaskData.CheckTaskGoodList2StockCheckTaskReq({ sig: job.sig, list });
      // Mapped to true because the result is tested for truth below, whatever the service answers.
      const submit = () => InventoryAgent.postStockCheckTask({ ...this.ids, ...body }).then(() => true);
      // One line is enough here, as only taskInfo is read. A task that isn't done gives undefined,
      // not false.
      const isDone = async () => isTaskDone((await this.load({ limit: 1 })).taskInfo ?? {}) || undefined;
      if (!(await this.request.complete("正在提交", () => checkChanged(delivered(submit, isDone))))) return;
      await this.handedOver();
      void Toast.show("提交成功", { success: true });
    } catch (error) {
      await this.tell(error);
      // Someone else has changed the task meanwhile. The reload runs open() again, which merges
      // the draft into the newer version and takes over its sig.
      if (refusalCode(error) === InventoryApiErrorCode.alreadyUpdate) await this.requestReload();
    }
  }

  /** Sends the counts to the service when the user leaves, so that colleagues see the progress. */
  @actionEvent(_EventBackPage)
  protected async _mapEventBackPage(): Promise<void> {
    if (this.request.isRunning || this.isClosed) return;
    // Without changes there is nothing to send, so the page just closes.
    if (!this.innerState.hasChange) return this.close();
    const params = { ...this.ids, ...CoCheckTaskData.CheckTaskGoodList2StockCheckTaskReq(this.job) };
    try {
      await this.request.run("正在保存", () => checkChanged(InventoryAgent.postStockCheckTaskJobSubmit(params)));
      await this.handedOver();
    } catch (error) {
      // When the task is gone, the user is told and the page stays. After other errors the page
      // closes, and the draft stays on the device because handedOver() wasn't reached.
      if (isGone(error)) return this.tell(error);
      await this.close();
      warn("未能同步，盘点数量已保存在本机");
    }
  }

  private async count(taskGoodItem: CheckTaskGoodItem, batchListInfo: readonly BookStock[]): Promise<void> {
    // The list without the line being counted, which the dialog gets for comparison.
    const otherLines = withoutLine(this.job.list, taskGoodItem);
    const line = await InventoryTaskPopupDialog.show({ taskGoodItem, batchListInfo, otherLines });
    if (!line) return;
    this.innerState.focusKey = line.compareKey();
    // If the user switched to another batch, the old line must go: changing batch 5 to batch 7
    // starts from the list without 5 and adds 7. With the same batch, the full list is used.
    await this.keep(withLines(line.batchId === taskGoodItem.batchId ? this.job.list : otherLines, [line]));
  }

  private async keep(list: CheckTaskGoodItem[]): Promise<void> {
    Object.assign(this.job, { list, __draftId: this.checkTask.taskId });
    this.innerState.hasChange = true;
    // Redraws before the draft is written, so the screen doesn't wait for storage. If writing
    // fails, the change still stands in memory and the user is warned.
    this.update();
    await checkTaskDraftManager.saveDraft(this.job).catch(() => warn("无法保存到本机，请尽快提交"));
  }

  /**
   * Called only after the service has accepted the counts. A draft that can't be removed doesn't
   * keep the page open.
   */
  private async handedOver(): Promise<void> {
    await Promise.all([checkTaskDraftManager.removeDraft(this.checkTask.taskId!).catchIgnore(), this.close()]);
  }

  /** The batches of a goods, which must have some. If they can't be loaded, it can still be counted without them. */
  private loadBatches(goods: GoodsInfo | undefined, pharmacyNo: number | undefined) {
    return this.request.run("正在加载", () =>
      batchesOf(goods, pharmacyNo).then(
        (batches) => (batches.length > 0 ? batches : tellNeverStocked(this.task.pharmacy)),
        () => [],
      ),
    );
  }

  /**
   * Takes the store room from the job passed in, not from this.task, because open() calls this
   * before it has returned the job.
   */
  private async refreshBooks(job: CoCheckTaskData): Promise<void> {
    const books = await currentBooks(job.list, job.taskInfo?.pharmacy?.no);
    job.list = withBooks(job.list, books);
  }
}
