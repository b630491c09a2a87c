import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import type { TableHeaderConfig } from "./report-table";

/** A single result in a report. */
export class InspectionItem {
  id?: string;
  goodsId?: string;
  itemCode?: string;
  name?: string;
  enName?: string;
  /** 1: a number, 2: a text, 3: positive or negative */
  type?: number;
  value?: string;
  unit?: string;
  /** the normal range: plain text, or JSON of `{ min, max }` */
  ref?: string;
  /** number of decimals */
  resultDisplayScale?: number;
}

export class ExaminationAttachments {
  url?: string;
  fileName?: string;
  fileSize?: number;
  hash?: string;
  sort?: number;
  // only set while it is being uploaded
  imgLoading?: boolean;
  percentage?: number;
}

/** The report of an examination. */
export class ExaminationInfo {
  id?: string;
  name?: string;
  /** absent while there is no result */
  @JsonProperty({ fromJson: fromJsonToDate })
  reportTime?: Date;
  /** the person who signed the report */
  checkerName?: string;
  /** for examinations (检查) */
  findings?: string;
  conclusion?: string;
  /** pictures taken by the device */
  @JsonProperty({ type: Array, clazz: ExaminationAttachments })
  imageFiles?: ExaminationAttachments[];
  /** measurements, in newer reports */
  tables?: TableHeaderConfig[];
  @JsonProperty({ type: Array, clazz: InspectionItem })
  items?: InspectionItem[];
  @JsonProperty({ type: Array, clazz: ExaminationAttachments })
  attachments?: ExaminationAttachments[];
}
