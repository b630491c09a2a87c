import { JsonProperty } from "@/common-base-module/json-mapper";
import { DispensingForm } from "./dispensing-form";

/** How the returned medicines of a sheet would be dispensed again. */
export class DispensingSheetCalculateResult {
  id?: string;
  @JsonProperty({ type: Array, clazz: DispensingForm })
  dispensingForms?: DispensingForm[];
  canReDispense?: boolean;
  /** each line is taken from its original batches */
  reDispenseByOriginBatch?: boolean;
}

export class ReDispenseCheckDetail {
  /** the sheet's id */
  id?: string;
  @JsonProperty({ type: DispensingSheetCalculateResult })
  dispensingSheetCalculateResult?: DispensingSheetCalculateResult;
}
