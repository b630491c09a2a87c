import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";

/** How the herbs of one form are processed. */
export class ProcessInfo {
  id?: string;
  keyId?: string;
  /** the herbal form */
  chargeFormId?: string;
  checked?: boolean;
  type?: number;
  subType?: number;
  name?: string;
  /** for one dose */
  processBagUnitCount?: number;
  /** bags in all */
  totalProcessCount?: number;
  contactMobile?: string;
  ruleInfo?: unknown;
  isMarkRule?: number;
  processFee?: number;
  processUsageInfo?: unknown;
  processRemark?: string;
  /** when the patient fetches it */
  @JsonProperty({ fromJson: fromJsonToDate })
  takeMedicationTime?: Date;
  /** the patient has to say when */
  isNeedAssignmentTime?: boolean;
}
