/*
 * Describes a notice and fetches one by id, with the response mapped to CmsLogInfo so that its two
 * time fields are converted to Date.
 */
import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import { KIVApiNetwork } from "@/net/kiv-api-network";

/** A notice published by the makers of the system. */
export class CmsLogInfo {
  id?: string;
  type?: number;
  title?: string;
  subTitle?: string;
  source?: string;
  /** a fragment of HTML */
  content?: string;
  readNum?: number;
  isDraft?: number;
  isShowInList?: number;
  isShowSystemNotify?: number;
  link?: string;
  extendData?: unknown;
  createEmployeeName?: string;
  /** the target group */
  prodType?: number;
  prodVersion?: string;
  clinicRole?: number;
  customerType?: number;
  medicalType?: number;
  contentType?: number;
  contentLink?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  lastModified?: Date;
  @JsonProperty({ fromJson: fromJsonToDate })
  created?: Date;
}

export class CmsAgent {
  static getCmsLogInfo(infoId: string): Promise<CmsLogInfo | undefined> {
    // Encoding keeps the id within one path segment: "a/b" becomes "a%2Fb" instead of adding a
    // level to the path.
    return KIVApiNetwork.get(`cms/log/${encodeURIComponent(infoId)}`, { clazz: CmsLogInfo });
  }
}
