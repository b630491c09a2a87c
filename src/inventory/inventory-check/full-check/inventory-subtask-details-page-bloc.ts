import { errorSummary } from "@/base-business/error-text";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { TimeUtils } from "@/common-base-module/time-utils";
import type { GoodsCheckOrdersItem } from "@/inventory/data/check-orders";
import { InventoryAgent } from "@/inventory/data/inventory-agent";
import { InventoryApiErrorCode } from "@/inventory/data/inventory-codes";
import { refusalCode } from "@/inventory/orders/data/order-calls";
import { clockError } from "@/inventory/orders/data/sent-order";
import { userAgrees } from "@/inventory/orders/sheet/order-requests";
import { onlineCheckDraftRows } from "../data/check-drafts";
import type { CheckTaskGoodItem } from "../data/check-task-good-item";
import { CoCheckTaskData } from "../data/co-check-task-data";
import { checkChanged, InventoryCheckAgent } from "../data/inventory-check-agent";
import { stockBeside } from "../utils/books";
import { agreesToLackReserved, goodsNames } from "../utils/count-steps";
import {
  InventorySubTaskNotCheckDialog,
  InventorySubTaskNotCheckDialogAction,
  settled,
} from "../views/inventory-sub-task-not-check-dialog";
import { CountingBloc } from "./counting-bloc";

class _EventSummary extends BlocEvent {}

/** Shows all lines of a full check and finishes it. The page then closes with true. */
export class InventorySubtaskDetailsPageBloc extends CountingBloc {
  /** after the check is finished: the lines to be counted again, which have to be saved in a draft */
  private toCountAgain: CheckTaskGoodItem[] | undefined;
  /** the same lines while it isn't known whether the request to finish has arrived */
  private unanswered: CheckTaskGoodItem[] | undefined;
  private readonly openedAt = Date.now();

  requestSummary(): Promise<void> {
    return this.dispatch(new _EventSummary());
  }

  protected override close(): Promise<void> {
    return super.close(!!this.toCountAgain);
  }

  @actionEvent(_EventSummary)
  protected async _mapEventSummary(): Promise<void> {
    if (this.isClosed) return;
    try {
      this.toCountAgain ??= await this.finishCheck();
    } catch (error) {
      const code = refusalCode(error);
      if (code === InventoryApiErrorCode.submitted && this.unanswered) {
        this.toCountAgain = this.unanswered;
        InventoryAgent.taskStatusPublisher.next();
      } else await this.tell(error);
      if (code === InventoryApiErrorCode.alreadyUpdate) await this.requestReload();
    }
    if (this.toCountAgain) await this.handleNotCheckGoods(this.toCountAgain);
  }

  /** All counted lines, and the goods in stock that nobody has counted. */
  private async loadAllGoodsInfo(): Promise<CheckTaskGoodItem[]> {
    const { list } = await InventoryAgent.getStockCheckTaskJob(this.ids);
    // some services only send the counted lines, so the others are loaded from the stock
    if (!list.every(({ isCounted }) => isCounted)) return list;
    return [...list, ...(await stockBeside(list, this.scope, this.task.pharmacy?.no))];
  }

  /** Finishes the check. Returns the lines to be counted again, or undefined if the check isn't finished. */
  private async finishCheck(): Promise<CheckTaskGoodItem[] | undefined> {
    const all = await this.request.load("正在核对", () => this.loadAllGoodsInfo());
    if (!all || !(await agreesToSums(all))) return undefined;
    const goodsInfoList = all.filter(({ isCounted }) => !isCounted);
    if (goodsInfoList.length === 0 && !(await userAgrees("确认完成盘点并提交盘点单吗？"))) return undefined;
    const choice = await InventorySubTaskNotCheckDialog.show({ goodsInfoList, canGenerateDraft: true });
    if (!choice || !(await this.agreesToLose(choice.action, all))) return undefined;
    // with the version on the screen, so that nobody finishes a check with changes he hasn't seen
    const body = CoCheckTaskData.CheckTaskGoodList2StockCheckTaskReq({
      sig: this.job.sig,
      list: settled(choice.action, goodsInfoList),
    });
    const submit = () =>
      InventoryAgent.postStockCheckTaskJobSubmit({ ...body, parentTaskId: this.checkTask.taskId, submitFlag: 1 });
    this.unanswered = choice.action === InventorySubTaskNotCheckDialogAction.generatingDraft ? goodsInfoList : [];
    return (await this.request.complete("正在提交", () => checkChanged(submit()))) ? this.unanswered : undefined;
  }

  /** Asks about goods that are taken for lost although a part of them is reserved. */
  private async agreesToLose(action: InventorySubTaskNotCheckDialogAction, all: CheckTaskGoodItem[]): Promise<boolean> {
    if (action !== InventorySubTaskNotCheckDialogAction.changZero) return true;
    const counted = all.filter(({ isCounted }) => isCounted);
    // the lines of a full check don't tell what is reserved
    const load = () => stockBeside(counted, this.scope, this.task.pharmacy?.no);
    const uncounted = await this.request.load("正在核对", load);
    return !!uncounted && agreesToLackReserved(settled(action, uncounted));
  }

  private async handleNotCheckGoods(notCheckList: CheckTaskGoodItem[]): Promise<void> {
    const now = new Date();
    const comment = `${TimeUtils.formatDate(now)} 全量盘点中未盘点的商品`;
    const req = {
      list: notCheckList.map((line) => line.toRequest()),
      comment,
      pharmacyNo: this.task.pharmacy?.no,
      lastModifiedDate: now,
    };
    const save = () => InventoryCheckAgent.createCheckOrderDraft(req).then(() => true);
    const isOurs = (draft: GoodsCheckOrdersItem) =>
      draft.comment === comment && (draft.lastModifiedDate?.getTime() ?? 0) >= this.openedAt - clockError;
    const lookUp = async () => (await onlineCheckDraftRows.list()).some(isOurs) || undefined;
    try {
      if (notCheckList.length > 0 && !(await this.request.once("正在保存", save, lookUp))) return;
      await this.close();
      void Toast.show("提交成功", { success: true });
    } catch (error) {
      await showConfirmDialog("保存失败", errorSummary(error));
    }
  }
}

/** Asks the user to confirm added-up counts, because two employees may have counted the same shelf. */
async function agreesToSums(lines: readonly CheckTaskGoodItem[]): Promise<boolean> {
  const counted = lines.filter(({ isCounted }) => isCounted);
  const isShared = (line: CheckTaskGoodItem) =>
    counted.some((other) => other.taskId !== line.taskId && other.overlaps(line));
  const shared = counted.filter(isShared);
  return shared.length === 0 || userAgrees(`${goodsNames(shared)}在多个子任务中盘点，数量将相加，是否继续？`);
}
