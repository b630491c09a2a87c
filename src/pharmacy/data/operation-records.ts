import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import { multiply } from "@/data/goods/quantities";
import type { operationTypeEnum } from "./pharmacy-codes";

export class OperationFormItem {
  id?: string;
  name?: string;
  unit?: string;
  unitCount?: number;
  doseCount?: number;

  /** 阿莫西林胶囊2盒 */
  get defaultUnitCount(): string {
    return `${this.name ?? ""}${multiply(this.unitCount ?? 1, this.doseCount ?? 1)}${this.unit ?? ""}`;
  }
}

export class DrugOperationRecordDetailForm {
  id?: string;
  /** in words */
  sourceFormTypeName?: string;
  @JsonProperty({ type: Array, clazz: OperationFormItem })
  operationFormItems?: OperationFormItem[];

  get defaultSourceForm(): string {
    const name = this.sourceFormTypeName ? `${this.sourceFormTypeName}：` : "";
    return `${name}${this.operationFormItems?.map((item) => item.defaultUnitCount).join("、") ?? ""}<br />`;
  }
}

export class DrugOperationRecordDetail {
  @JsonProperty({ type: Array, clazz: DrugOperationRecordDetailForm })
  forms?: DrugOperationRecordDetailForm[];
}

/** Something that was done to a dispensing sheet. */
export class DrugOperationRecord {
  id?: string;
  dispensingSheetId?: string;
  operationType?: operationTypeEnum;
  /** in a few words */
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
