import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import type { SentOrder } from "./sent-order";

/** `status` of a draft that the service keeps, whatever the kind of order. */
export const onlineDraft = -30;

/** What orders of all kinds have, and their drafts. */
export class SheetOrder {
  /** Absent while the order is being written. In a list, a draft of the service has its own here. */
  id?: string;
  status?: number;
  @JsonProperty({ fromJson: fromJsonToDate })
  lastModifiedDate?: Date;
  /** names the draft on this device */
  __draftId?: string;
  /** the service's draft that the order is made from, and when that was last changed */
  __onlineDraft?: { id: string; lastModifiedDate: string | undefined };

  /** It was submitted before, and nobody knows whether that arrived. */
  __sent?: SentOrder | undefined;

  /** marks a list's row */
  get isOnlineDraft(): boolean {
    return this.status === onlineDraft;
  }
  set isOnlineDraft(isDraft: boolean | undefined) {
    if (isDraft) this.status = onlineDraft;
  }

  /** The order is changed now. */
  touch(): void {
    this.lastModifiedDate = new Date();
  }

  /** Brings the sums up to date with the lines. */
  countSummary(): void {}
}
