import { JsonProperty } from "@/common-base-module/json-mapper";
import { DispensingForm } from "./dispensing-form";

/** How a sheet whose medicines came back would go out again. */
export class DispensingSheetCalculateResult {
  id?: string;
  @JsonProperty({ type: Array, clazz: DispensingForm })
  dispensingForms?: DispensingForm[];
  canReDispense?: boolean;
  /** each line comes from the batches it came from the first time */
  reDispenseByOriginBatch?: boolean;
}

export class ReDispenseCheckDetail {
  /** of the sheet */
  id?: string;
  @JsonProperty({ type: DispensingSheetCalculateResult })
  dispensingSheetCalculateResult?: DispensingSheetCalculateResult;
}
