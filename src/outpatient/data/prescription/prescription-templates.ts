import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import type {
  OutpatientTemplateType,
  PrescriptionTemplateCategory,
  PrescriptionTemplateType,
} from "../reference/template-codes";
import {
  PrescriptionChineseForm,
  PrescriptionExternalForm,
  PrescriptionProductForm,
  PrescriptionWesternForm,
} from "./prescription-forms";

export {
  OutpatientTemplateType,
  PrescriptionTemplateCategory,
  PrescriptionTemplateSubType,
  PrescriptionTemplateType,
} from "../reference/template-codes";

/** What a template puts on a consultation sheet. */
export class PrescriptionTemplateInfo {
  @JsonProperty({ type: Array, clazz: PrescriptionWesternForm })
  prescriptionWesternForms?: PrescriptionWesternForm[];
  @JsonProperty({ type: Array, clazz: PrescriptionWesternForm })
  prescriptionInfusionForms?: PrescriptionWesternForm[];
  @JsonProperty({ type: Array, clazz: PrescriptionChineseForm })
  prescriptionChineseForms?: PrescriptionChineseForm[];
  @JsonProperty({ type: Array, clazz: PrescriptionExternalForm })
  prescriptionExternalForms?: PrescriptionExternalForm[];
  @JsonProperty({ type: Array, clazz: PrescriptionProductForm })
  productForms?: PrescriptionProductForm[];
}

export class PrescriptionTemplate {
  id?: string;
  name?: string;
  /** the book that a classical formula comes from */
  source?: string;
  /** 功用 */
  effect?: string;
  /** 主治 */
  majorDisease?: string;
  /** 加减: how it is changed for some patients */
  revision?: string;
  @JsonProperty({ type: PrescriptionTemplateInfo })
  detail?: PrescriptionTemplateInfo;

  /** The same under another name. */
  @JsonProperty({ type: PrescriptionTemplateInfo })
  get prInfo(): PrescriptionTemplateInfo | undefined {
    return this.detail;
  }
  set prInfo(info: PrescriptionTemplateInfo | undefined) {
    this.detail = info;
  }
}

/** A folder of the catalogue, or a template in it. */
export class PrescriptionTemplatesFolderTreeItem {
  id?: string;
  name?: string;
  namePy?: string;
  namePyFirst?: string;
  parentId?: string;
  ownerId?: string;
  ownerType?: PrescriptionTemplateType;
  /** 1: a folder */
  isFolder?: number;
  childrenCount?: number;
  @JsonProperty({ type: Array, clazz: () => PrescriptionTemplatesFolderTreeItem })
  children?: PrescriptionTemplatesFolderTreeItem[];

  /** What the path of opened folders shows of it. */
  get folderIdWithNameList(): { id: string | undefined; name: string | undefined } {
    return { id: this.id, name: this.name };
  }
}

/** One page of a search. */
export class SearchTemplateResult {
  total = 0;
  offset?: number;
  limit?: number;
  /** what the search of prescriptions finds */
  @JsonProperty({ type: Array, clazz: PrescriptionTemplatesFolderTreeItem })
  list?: PrescriptionTemplatesFolderTreeItem[];
  /** what the search of a catalogue finds */
  @JsonProperty({ type: Array, clazz: PrescriptionTemplatesFolderTreeItem })
  rows?: PrescriptionTemplatesFolderTreeItem[];
}

/** A folder or template of one level of the catalogue. */
export class CataloguesItem {
  id?: string;
  name?: string;
  parentId?: string;
  category?: PrescriptionTemplateCategory;
  ownerType?: PrescriptionTemplateType;
  isFolder?: number;
  childrenCount?: number;
  sort?: number;

  get folder(): boolean {
    return this.isFolder === 1;
  }
}

/** A catalogue: one level of it in `catalogues`, or all its folders in `children`. */
export class PrescriptionTemplatesFolderTrees {
  parentId?: string;
  category?: PrescriptionTemplateCategory;
  @JsonProperty({ type: Array, clazz: CataloguesItem })
  catalogues?: CataloguesItem[];
  @JsonProperty({ type: Array, clazz: PrescriptionTemplatesFolderTreeItem })
  children?: PrescriptionTemplatesFolderTreeItem[];
}

/** A folder or template of a hospital's catalogue. */
export class HospitalPrescriptionTemplate {
  id?: string;
  name?: string;
  namePy?: string;
  namePyFirst?: string;
  parentId?: string;
  /** 1: a folder */
  isFolder?: number;
  sort?: number;
  type?: OutpatientTemplateType;
  category?: PrescriptionTemplateCategory;
  /** 0: at the top */
  level?: number;
  ownerId?: string;
  ownerType?: PrescriptionTemplateType;
  childrenCount?: number;
  createdBy?: string;
  createdByName?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  created?: Date;
  /** only a template that is asked for alone has it */
  @JsonProperty({ type: PrescriptionTemplate })
  file?: PrescriptionTemplate;
  sourceId?: string;
  @JsonProperty({ type: Array, clazz: () => HospitalPrescriptionTemplate })
  children?: HospitalPrescriptionTemplate[];
}

/** The whole catalogue of a category, templates included. */
export class HospitalPrescriptionTemplatesFolderTrees extends HospitalPrescriptionTemplate {}

/** One level of it. */
export class HospitalPrescriptionTemplatesList extends HospitalPrescriptionTemplate {}

/** A template or a folder that is to be kept in a hospital's catalogue. */
export class HospitalSavePrescriptionTemplate {
  name?: string;
  /** the folder; absent: at the top */
  parentId?: string;
  type?: OutpatientTemplateType;
  category?: PrescriptionTemplateCategory;
  isFolder?: number;
  file?: PrescriptionTemplate;
  ownerId?: string;
  ownerType?: PrescriptionTemplateType;
}
