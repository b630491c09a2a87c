import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";

/** What orders of all kinds have, and their drafts. */
export class SheetOrder {
  /** Absent while the order is being written. In a list, a draft of the service has its own here. */
  id?: string;
  status?: number;
  @JsonProperty({ fromJson: fromJsonToDate })
  lastModifiedDate?: Date;
  /** marks a list's row */
  isOnlineDraft?: boolean;
  /** names the draft on this device */
  __draftId?: string;
  /** the service's draft that the order is made from, and when that was last changed */
  __onlineDraft?: { id: string; lastModifiedDate: string | undefined };
}
