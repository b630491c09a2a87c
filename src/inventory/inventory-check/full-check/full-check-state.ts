import { BaseLoadingState } from "@/bloc/base-loading-state";
import type { GoodsTypesItem } from "@/data/goods/goods-agent";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import { CheckTaskDetails } from "@/data/goods/stock-check-task";
import { userCenter } from "@/user-center/user-center";
import { isTaskDone } from "../utils/check-status";

export class FullCheckState extends BaseLoadingState {
  detail = new CheckTaskDetails();
  goodsTypes: GoodsTypesItem[] = [];
  /** the store rooms that a new check may count */
  pharmacyList: PharmacyListItem[] = [];
  /** the part to scroll to */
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

  /** The results can only be combined when all parts are finished. */
  get disabledCollect(): boolean {
    return !this.detail.subTaskInfoItems.every(isTaskDone);
  }

  /** The type of goods to be counted; undefined means all goods. */
  get goodsType(): GoodsTypesItem | undefined {
    const { typeIds = [], stockCheckScope: scope } = this.detail.taskInfo;
    const isScope = ({ goodsType, goodsSubType, goodsCMSpec }: GoodsTypesItem) =>
      !!scope?.type &&
      scope.type === goodsType &&
      (scope.subType ?? 0) === (goodsSubType ?? 0) &&
      (scope.cMSpec || undefined) === (goodsCMSpec || undefined);
    return this.goodsTypes.find((type) =>
      typeIds.length > 0 ? typeIds.some((id) => String(id) === String(type.id)) : isScope(type),
    );
  }

  /** The reason why the new check can't be created yet. */
  get problem(): { text: string; focusKey?: string | undefined } | undefined {
    const { taskInfo, subTaskInfoItems } = this.detail;
    if (!taskInfo.taskName) return { text: "请输入盘点名称" };
    const part = subTaskInfoItems.find(({ taskName, ownerId }) => !taskName || !ownerId);
    if (!part) return undefined;
    const text = `子任务${subTaskInfoItems.indexOf(part) + 1}：${part.taskName ? "请选择负责人" : "请输入任务名"}`;
    return { text, focusKey: part.__taskId };
  }
}
