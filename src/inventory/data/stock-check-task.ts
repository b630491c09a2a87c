import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import { PharmacyListItem } from "@/data/goods/pharmacy";

/** A stock check that several employees share, or one employee's part of it. */
export class StockCheckTaskInfo {
  taskId?: string;
  taskName?: string;
  /** the whole check that a part belongs to */
  parentTaskId?: string;
  parentTaskName?: string;
  chainId?: string;
  clinicId?: string;
  /** who counts a part; of the whole check, who has made it */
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
  /** without a type: all goods */
  stockCheckScope?: { type?: number | undefined; subType?: number | undefined; cMSpec?: string | undefined };
  /** tells the tasks apart that are made on this device */
  __taskId?: string;
  /** changes with the task; the service refuses what was made from an older one */
  sig?: string;
  @JsonProperty({ type: PharmacyListItem })
  pharmacy?: PharmacyListItem;
}

/** A full check with its parts. */
export class CheckTaskDetails {
  @JsonProperty({ type: StockCheckTaskInfo })
  taskInfo = new StockCheckTaskInfo();
  @JsonProperty({ type: Array, clazz: StockCheckTaskInfo })
  subTaskInfoItems: StockCheckTaskInfo[] = [];
}
