// The options for categorising and tagging goods. The service imports this file too, so it must not import anything.

/** The category trees; each type of medicine has its own. */
export enum PharmacologicSourceTypeEnum {
  medicineWestern = 1,
  medicineChinesePatent = 2,
  medicineChinese = 3,
}

/** A category. A goods' `pharmacologicId` is the id of a category on the second level. */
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
  /** created by the chain's head office */
  isChainAdminClinicTag?: boolean;
}

/** A group of tags. */
export interface GoodsTagTypesItemListItem {
  id?: string;
  name?: string;
  sort?: number;
  children?: GoodsTagTypesItemListItemChildrenItem[];
}
