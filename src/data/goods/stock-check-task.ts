import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import { PharmacyListItem } from "@/data/goods/pharmacy";

/** A stock check shared by several employees, or the part that one of them counts. */
export class StockCheckTaskInfo {
  taskId?: string;
  taskName?: string;
  /** the complete stock check to which a part belongs */
  parentTaskId?: string;
  parentTaskName?: string;
  chainId?: string;
  clinicId?: string;
  /** who counts the part; for a complete check, who created it */
  ownerId?: string;
  ownerName?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  create?: Date;
  status?: number;
  statusName?: string;
  type?: number;
  kindCount?: number;
  taskCount?: number;
  finishCount?: number;
  typeIds?: number[];
  /** without `type`, all goods are counted */
  stockCheckScope?: { type?: number | undefined; subType?: number | undefined; cMSpec?: string | undefined };
  /** identifies tasks that were created on this device */
  __taskId?: string;
  /** changes with each change of the task; the service refuses updates with an old value */
  sig?: string;
  @JsonProperty({ type: PharmacyListItem })
  pharmacy?: PharmacyListItem;
}

/** A complete stock check with its parts. */
export class CheckTaskDetails {
  @JsonProperty({ type: StockCheckTaskInfo })
  taskInfo = new StockCheckTaskInfo();
  @JsonProperty({ type: Array, clazz: StockCheckTaskInfo })
  subTaskInfoItems: StockCheckTaskInfo[] = [];
}
