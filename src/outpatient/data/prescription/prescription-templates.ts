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

/** The content that a template adds to a consultation sheet. */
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
  /** the book from which a classical formula comes */
  source?: string;
  /** effect (功用) */
  effect?: string;
  /** what it is used for (主治) */
  majorDisease?: string;
  /** how it is adapted for some patients (加减) */
  revision?: string;
  @JsonProperty({ type: PrescriptionTemplateInfo })
  detail?: PrescriptionTemplateInfo;

  /** Another name of `detail`. */
  @JsonProperty({ type: PrescriptionTemplateInfo })
  get prInfo(): PrescriptionTemplateInfo | undefined {
    return this.detail;
  }
  set prInfo(info: PrescriptionTemplateInfo | undefined) {
    this.detail = info;
  }
}

/** A folder or template in the catalogue. */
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

  /** The data for the path of opened folders. */
  get folderIdWithNameList(): { id: string | undefined; name: string | undefined } {
    return { id: this.id, name: this.name };
  }
}

/** One page of search results. */
export class SearchTemplateResult {
  total = 0;
  offset?: number;
  limit?: number;
  /** results of a search for prescriptions */
  @JsonProperty({ type: Array, clazz: PrescriptionTemplatesFolderTreeItem })
  list?: PrescriptionTemplatesFolderTreeItem[];
  /** results of a search in a catalogue */
  @JsonProperty({ type: Array, clazz: PrescriptionTemplatesFolderTreeItem })
  rows?: PrescriptionTemplatesFolderTreeItem[];
}

/** A folder or template in one level of the catalogue. */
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

/** A catalogue: `catalogues` has the entries of one level, `children` all folders. */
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
  /** 0: the top level */
  level?: number;
  ownerId?: string;
  ownerType?: PrescriptionTemplateType;
  childrenCount?: number;
  createdBy?: string;
  createdByName?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  created?: Date;
  /** only set if the template was loaded separately */
  @JsonProperty({ type: PrescriptionTemplate })
  file?: PrescriptionTemplate;
  sourceId?: string;
  @JsonProperty({ type: Array, clazz: () => HospitalPrescriptionTemplate })
  children?: HospitalPrescriptionTemplate[];
}

/** The complete catalogue of a category, including templates. */
export class HospitalPrescriptionTemplatesFolderTrees extends HospitalPrescriptionTemplate {}

/** One level of the catalogue. */
export class HospitalPrescriptionTemplatesList extends HospitalPrescriptionTemplate {}

/** A template or folder to save in a hospital's catalogue. */
export class HospitalSavePrescriptionTemplate {
  name?: string;
  /** id of the folder; absent for the top level */
  parentId?: string;
  type?: OutpatientTemplateType;
  category?: PrescriptionTemplateCategory;
  isFolder?: number;
  file?: PrescriptionTemplate;
  ownerId?: string;
  ownerType?: PrescriptionTemplateType;
}
