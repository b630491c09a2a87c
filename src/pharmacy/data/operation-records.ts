/*
 * Holds the history of a dispensing sheet as read from the service, and puts the medicines of a
 * step into text. The classes nest from the reply down to single lines, and the decorators name
 * the class of each nested level, since the getters exist only on instances. A form's text is
 * joined from those of its lines.
 */
import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import { multiply } from "@/data/goods/quantities";
import type { operationTypeEnum } from "./pharmacy-codes";

export class OperationFormItem {
  id?: string;
  name?: string;
  unit?: string;
  unitCount?: number;
  doseCount?: number;

  /** Such as "阿莫西林胶囊2盒". */
  get defaultUnitCount(): string {
    // A missing quantity or dose counts as 1, but a 0 stays 0. For example, 0.1 g in 3 doses gives
    // "0.3g".
    return `${this.name ?? ""}${multiply(this.unitCount ?? 1, this.doseCount ?? 1)}${this.unit ?? ""}`;
  }
}

export class DrugOperationRecordDetailForm {
  id?: string;
  /** the name of the form's type */
  sourceFormTypeName?: string;
  @JsonProperty({ type: Array, clazz: OperationFormItem })
  operationFormItems?: OperationFormItem[];

  get defaultSourceForm(): string {
    const name = this.sourceFormTypeName ? `${this.sourceFormTypeName}：` : "";
    // The result is HTML and ends with a line break, even for a form without lines.
    return `${name}${this.operationFormItems?.map((item) => item.defaultUnitCount).join("、") ?? ""}<br />`;
  }
}

export class DrugOperationRecordDetail {
  @JsonProperty({ type: Array, clazz: DrugOperationRecordDetailForm })
  forms?: DrugOperationRecordDetailForm[];
}

/** A step in the history of a dispensing sheet. */
export class DrugOperationRecord {
  id?: string;
  dispensingSheetId?: string;
  operationType?: operationTypeEnum;
  /** a short description */
  content?: string;
  detailContent?: string;
  @JsonProperty({ type: DrugOperationRecordDetail })
  detail?: DrugOperationRecordDetail;
  @JsonProperty({ fromJson: fromJsonToDate })
  created?: Date;
  operatorId?: string;
  operatorName?: string;
}

export class GetDrugOperationRecordsRsp {
  @JsonProperty({ type: Array, clazz: DrugOperationRecord })
  records?: DrugOperationRecord[];
}
