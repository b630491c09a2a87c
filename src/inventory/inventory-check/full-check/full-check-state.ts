import { BaseLoadingState } from "@/bloc/base-loading-state";
import type { GoodsTypesItem } from "@/data/goods/goods-agent";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import { CheckTaskDetails } from "@/inventory/data/stock-check-task";
import { userCenter } from "@/user-center/user-center";
import { isTaskDone } from "../utils/check-status";

export class FullCheckState extends BaseLoadingState {
  detail = new CheckTaskDetails();
  goodsTypes: GoodsTypesItem[] = [];
  /** the store rooms that a new check may count */
  pharmacyList: PharmacyListItem[] = [];
  /** of the part that comes into view */
  focusKey: string | undefined;

  constructor(readonly isCreate: boolean) {
    super();
  }

  clone(): FullCheckState {
    return Object.assign(new FullCheckState(this.isCreate), this);
  }

  get isMissionCreator(): boolean {
    const { ownerId } = this.detail.taskInfo;
    return !!ownerId && ownerId === userCenter.employee?.id;
  }

  /** The summary waits for all parts. */
  get disabledCollect(): boolean {
    return !this.detail.subTaskInfoItems.every(isTaskDone);
  }

  /** The one goods type that is counted; nothing for all goods. */
  get goodsType(): GoodsTypesItem | undefined {
    return this.goodsTypes.find(({ id }) => this.detail.taskInfo.typeIds?.includes(id));
  }

  /** What keeps a new check from being made. */
  get problem(): { text: string; focusKey?: string | undefined } | undefined {
    const { taskInfo, subTaskInfoItems } = this.detail;
    if (!taskInfo.taskName) return { text: "请输入盘点名称" };
    const part = subTaskInfoItems.find(({ taskName, ownerId }) => !taskName || !ownerId);
    if (!part) return undefined;
    const text = `子任务${subTaskInfoItems.indexOf(part) + 1}：${part.taskName ? "请选择负责人" : "请输入任务名"}`;
    return { text, focusKey: part.__taskId };
  }
}
