// What a goods can be sorted into and marked with. This file imports nothing, so that the service can read it too.

/** Each kind of medicine has a tree of categories of its own. */
export enum PharmacologicSourceTypeEnum {
  medicineWestern = 1,
  medicineChinesePatent = 2,
  medicineChinese = 3,
}

/** A goods' `pharmacologicId` is the id of one on the second level. */
export interface MedicineCategoryItem {
  id?: string;
  /** its name */
  category?: string;
  isLeaf?: boolean;
  sort?: number;
  children?: MedicineCategoryItem[];
}

/** A tag. */
export interface GoodsTagTypesItemListItemChildrenItem {
  id?: string;
  parentId?: string;
  name?: string;
  sort?: number;
  /** made by the chain's head office */
  isChainAdminClinicTag?: boolean;
}

/** A group of tags. */
export interface GoodsTagTypesItemListItem {
  id?: string;
  name?: string;
  sort?: number;
  children?: GoodsTagTypesItemListItemChildrenItem[];
}
