import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";

/** A batch from which a returned line is dispensed again. */
export class DispenseBatchItem {
  batchId?: string;
  batchNo?: string;
  /** the largest quantity that the batch can supply */
  maxUnitCount?: number;
  unit?: string;
  unitCount?: number;
  unitCostPrice?: number;
}

/** A batch that can be chosen for dispensing a line again. */
export class DispenseAlertBatchItem {
  batchId?: string;
  batchNo?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  expireDate?: Date;
  stockUnitCount?: number;
  unit?: string;
  unitCostPrice?: number;
}
