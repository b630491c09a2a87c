import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import { AttachmentItem } from "@/data/attachment-item";
import type { ExecuteEffectGroupAddType, ExecuteRecordItemStatus, NeedHomeCareStatus } from "./nurse-codes";

/** A group of phrases that are offered together. */
export interface EffectLabelGroup {
  list?: string[];
}

/** The phrases that the chain offers for describing an effect. */
export class ExecuteEffectTemplateDetail {
  chainId?: string;
  createdBy?: string;
  createdByName?: string;
  treatmentMethod?: EffectLabelGroup[];
  etiologyPathogenesis?: EffectLabelGroup[];
  treatmentResponse?: EffectLabelGroup[];
  treatmentResult?: EffectLabelGroup[];
  treatmentSite?: EffectLabelGroup[];
}

/** A tab to choose places on the body. The tab "身体部位" has parts of the body, the others have acupoints. */
export interface TreatmentSiteGroup {
  name?: string;
  list?: string[];
}

export class ExecuteAttachmentItem extends AttachmentItem {}

/** The effect of a treatment. */
export class ExecuteEffectGroup {
  id?: string;
  @JsonProperty({ type: ExecuteEffectTemplateDetail })
  templateDetail?: ExecuteEffectTemplateDetail;
  treatmentMethod?: string;
  treatmentSite?: string;
  treatmentResponse?: string;
  etiologyPathogenesis?: string;
  treatmentResult?: string;
  @JsonProperty({ type: Array, clazz: ExecuteAttachmentItem })
  attachments?: ExecuteAttachmentItem[];
  /** only used on this device */
  __type?: ExecuteEffectGroupAddType;
}

export class ExecuteProductInfo {
  id?: string;
  chargeFormItemId?: string;
  executeRecordId?: string;
  executeItemId?: string;
  executeItemName?: string;
  /** quantities: executed in this record, executed so far, and to be executed in all */
  count?: number;
  executeItemExecutedCount?: number;
  executeItemTotalUnitCount?: number;
  unit?: string;
  productType?: number;
  productSubType?: number;
}

/** Lines of a prescription that are executed together, such as those of an infusion. */
export class ChargeFormGroups extends ExecuteProductInfo {
  chargeFormId?: string;
  groupId?: number;
  usage?: string;
  groupItems?: { id?: string; name?: string; dosage?: string; dosageUnit?: string }[];
}

export class PrescriptionChargeExecuteForms {
  chargeFormId?: string;
  @JsonProperty({ type: Array, clazz: ChargeFormGroups })
  chargeFormGroups?: ChargeFormGroups[];
  /** the form's number among the sheet's forms of the same type */
  sourceFormTypeChargeFormDisplayNo?: number;
  sourceFormTypeName?: string;
}

/** A record of items of a sheet that were executed together. */
export class ExecuteRecordItem {
  id?: string;
  count?: number;
  chainId?: string;
  /** the clinic of the sheet */
  clinicId?: string;
  clinicName?: string;
  /** the clinic where it was executed */
  executeClinicId?: string;
  executeClinicName?: string;
  chargeSheetId?: string;
  executeItemId?: string;
  executorName?: string;
  executors?: { id?: string; name?: string }[];
  /** the employee who recorded it */
  createdByName?: string;
  @JsonProperty({ fromJson: (text) => (typeof text === "string" ? text.replaceAll("<br/>", "\n") : text) })
  executeEffect?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  executeDate?: Date;
  /** for a record that was undone: when that was */
  @JsonProperty({ fromJson: fromJsonToDate })
  lastModifiedDate?: Date;
  lastModifiedByName?: string;
  canceledEmployeeName?: string;
  @JsonProperty({ type: Array, clazz: PrescriptionChargeExecuteForms })
  prescriptionChargeExecuteForms?: PrescriptionChargeExecuteForms[];
  /** all items except those of prescriptions */
  @JsonProperty({ type: Array, clazz: ExecuteProductInfo })
  items?: ExecuteProductInfo[];
  status?: ExecuteRecordItemStatus;
  canModify?: boolean;
  @JsonProperty({ type: Array, clazz: ExecuteEffectGroup })
  effects?: ExecuteEffectGroup[];
  effectVisibleForPatient?: boolean;
  needExecuteEffect?: boolean;
  needHomeCare?: NeedHomeCareStatus;
  homeCareAddress?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  homeCareStartTime?: Date;
  @JsonProperty({ fromJson: fromJsonToDate })
  homeCareEndTime?: Date;
}

/** The executions of a sheet, latest first. */
export class GetExecuteRecordRsp {
  chargeSheetCreateClinicId?: string;
  chargeSheetCreateClinicName?: string;
  chargeSheetCreatedBy?: string;
  chargeSheetCreatedByName?: string;
  chargeSheetOwnerId?: string;
  chargeSheetOwnerName?: string;
  chargeSheetOwnerDepartmentId?: string;
  chargeSheetOwnerDepartmentName?: string;
  @JsonProperty({ type: Array, clazz: ExecuteRecordItem })
  executeRecords?: ExecuteRecordItem[];
  @JsonProperty({ fromJson: fromJsonToDate })
  chargeSheetCreated?: Date;
  /** whether some were executed in another clinic */
  existCrossExecuteClinic?: boolean;

  get defaultOwnerAndDepartmentName(): string {
    const { chargeSheetOwnerName: owner = "", chargeSheetOwnerDepartmentName: department } = this;
    return owner && department ? `${owner} - ${department}` : owner;
  }
}

/** An item after it was executed or that was undone, with its progress. */
export class ChargeExecuteResult {
  id?: string;
  chargeFormItemId?: string;
  productId?: string;
  productType?: number;
  productSubType?: number;
  name?: string;
  unitCount?: number;
  executedCount?: number;
  unit?: string;
  executeStatus?: number;
  executeStatusName?: string;
}

/** The medicine for which a skin test result was recorded. */
export class AstExecuteRsp {
  id?: string;
  name?: string;
  /** 1: a skin test is needed */
  ast?: number;
  astResult?: { result?: string; description?: string };
  chargeStatus?: number;
}
