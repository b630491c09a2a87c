import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";

/** A batch from which a line goes out again. */
export class DispenseBatchItem {
  batchId?: string;
  batchNo?: string;
  /** the most that it can give */
  maxUnitCount?: number;
  unit?: string;
  unitCount?: number;
  unitCostPrice?: number;
}

/** A batch that can be chosen for it. */
export class DispenseAlertBatchItem {
  batchId?: string;
  batchNo?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  expireDate?: Date;
  stockUnitCount?: number;
  unit?: string;
  unitCostPrice?: number;
}
