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
  stockCheckScope?: { type?: number; subType?: number; cMSpec?: string };
  /** changes with the task; the service refuses what was made from an older one */
  sig?: string;
  @JsonProperty({ type: PharmacyListItem })
  pharmacy?: PharmacyListItem;
}
