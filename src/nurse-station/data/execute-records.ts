import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import { AttachmentItem } from "@/data/attachment-item";
import type { ExecuteEffectGroupAddType, ExecuteRecordItemStatus, NeedHomeCareStatus } from "./nurse-codes";

/** Texts that belong together and are offered together. */
export interface EffectLabelGroup {
  list?: string[];
}

/** What the chain offers for the texts of an effect. */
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

/** A tab of places on the body; the one named 身体部位 has parts of the body, all others have acupoints. */
export interface TreatmentSiteGroup {
  name?: string;
  list?: string[];
}

export class ExecuteAttachmentItem extends AttachmentItem {}

/** What a treatment has brought about. */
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
  /** set on this device */
  __type?: ExecuteEffectGroupAddType;
}

export class ExecuteProductInfo {
  id?: string;
  chargeFormItemId?: string;
  executeRecordId?: string;
  executeItemId?: string;
  executeItemName?: string;
  /** units executed in this record, so far, and to be executed in all */
  count?: number;
  executeItemExecutedCount?: number;
  executeItemTotalUnitCount?: number;
  unit?: string;
  productType?: number;
  productSubType?: number;
}

/** Lines of a prescription that are executed together, such as those of one infusion. */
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
  /** among the sheet's forms of this kind */
  sourceFormTypeChargeFormDisplayNo?: number;
  sourceFormTypeName?: string;
}

/** One execution of a sheet's items. */
export class ExecuteRecordItem {
  id?: string;
  count?: number;
  chainId?: string;
  /** of the sheet */
  clinicId?: string;
  clinicName?: string;
  /** where it was executed */
  executeClinicId?: string;
  executeClinicName?: string;
  chargeSheetId?: string;
  executeItemId?: string;
  executorName?: string;
  executors?: { id?: string; name?: string }[];
  /** who has written it down */
  createdByName?: string;
  @JsonProperty({ fromJson: (text) => (typeof text === "string" ? text.replaceAll("<br/>", "\n") : text) })
  executeEffect?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  executeDate?: Date;
  /** of a record that was undone: when */
  @JsonProperty({ fromJson: fromJsonToDate })
  lastModifiedDate?: Date;
  lastModifiedByName?: string;
  canceledEmployeeName?: string;
  @JsonProperty({ type: Array, clazz: PrescriptionChargeExecuteForms })
  prescriptionChargeExecuteForms?: PrescriptionChargeExecuteForms[];
  /** all but those of prescriptions */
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

/** What was executed of a sheet, the latest first. */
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
  /** something was executed in another clinic */
  existCrossExecuteClinic?: boolean;

  get defaultOwnerAndDepartmentName(): string {
    const { chargeSheetOwnerName: owner = "", chargeSheetOwnerDepartmentName: department } = this;
    return owner && department ? `${owner} - ${department}` : owner;
  }
}

/** An item after something was done to it, and how far it is executed. */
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

/** The medicine whose skin test was read. */
export class AstExecuteRsp {
  id?: string;
  name?: string;
  /** whether a test is needed */
  ast?: number;
  astResult?: { result?: string; description?: string };
  chargeStatus?: number;
}
