import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import type { TableHeaderConfig } from "./report-table";

/** One result of a report. */
export class InspectionItem {
  id?: string;
  goodsId?: string;
  itemCode?: string;
  name?: string;
  enName?: string;
  /** 1 a number, 2 a text, 3 positive or negative */
  type?: number;
  value?: string;
  unit?: string;
  /** the normal range: JSON text of `{ min, max }`, or plain text */
  ref?: string;
  /** decimals */
  resultDisplayScale?: number;
}

export class ExaminationAttachments {
  url?: string;
  fileName?: string;
  fileSize?: number;
  hash?: string;
  sort?: number;
  // while it is being uploaded
  imgLoading?: boolean;
  percentage?: number;
}

/** The report of an examination. */
export class ExaminationInfo {
  id?: string;
  name?: string;
  /** absent until there is a result */
  @JsonProperty({ fromJson: fromJsonToDate })
  reportTime?: Date;
  /** who signed the report */
  checkerName?: string;
  /** of an examination (检查): what was seen, and what follows */
  findings?: string;
  conclusion?: string;
  /** what the device has recorded */
  @JsonProperty({ type: Array, clazz: ExaminationAttachments })
  imageFiles?: ExaminationAttachments[];
  /** its measurements, in the newer form of reports */
  tables?: TableHeaderConfig[];
  @JsonProperty({ type: Array, clazz: InspectionItem })
  items?: InspectionItem[];
  @JsonProperty({ type: Array, clazz: ExaminationAttachments })
  attachments?: ExaminationAttachments[];
}
