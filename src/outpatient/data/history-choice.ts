import { JsonProperty } from "@/common-base-module/json-mapper";
import { OutpatientInvoiceDetail } from "./consultation-sheet";

export enum OutpatientHistoryDialogAction {
  copyPrescription = 0,
  /** copy the medical record */
  copyHistory = 1,
}

/** What a doctor wants to copy from an earlier visit. */
export class OutpatientHistoryDialogResult {
  action?: OutpatientHistoryDialogAction;
  /** the earlier visit */
  @JsonProperty({ type: OutpatientInvoiceDetail })
  outpatientData?: OutpatientInvoiceDetail;
}
