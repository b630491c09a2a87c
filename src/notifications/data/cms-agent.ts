import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import { KIVApiNetwork } from "@/net/kiv-api-network";

/** A notice that the makers of the system publish. */
export class CmsLogInfo {
  id?: string;
  title?: string;
  source?: string;
  /** a fragment of HTML */
  content?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  created?: Date;
}

export class CmsAgent {
  static getCmsLogInfo(infoId: string): Promise<CmsLogInfo | undefined> {
    return KIVApiNetwork.get(`cms/log/${encodeURIComponent(infoId)}`, { clazz: CmsLogInfo });
  }
}
