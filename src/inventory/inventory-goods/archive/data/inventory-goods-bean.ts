// Codes that client and service share. This file imports nothing, so that the service can read it too.

/** The kind of archive that is being made; the codes are those of the goods types. */
export enum CreateDirectoryTypeEnum {
  CreateMedicine = 1,
  CreateSupplies = 2,
  CreateGoods = 7,
}

/** Whose dictionary an insurance code stands in. */
export enum SheBaoCodeTypeEnum {
  cityCode = 1,
  provinceCode = 2,
  nationalCode = 3,
}

/** Which names of the goods library are searched. */
export enum CreateGoodsClientType {
  cadn = "cadn",
  tradename = "tradename",
  manufacturer = "manufacturer",
}

/** One entry of the goods library, the service's catalogue of what is on the market. */
export interface GoodsSearchDomainMedicineCreateListItem {
  id?: string;
  typeId?: number;
  type?: number;
  subType?: number;
  barCode?: string;
  medicineNmpn?: string;
  /** the trade name */
  name?: string;
  manufacturer?: string;
  medicineCadn?: string;
  dispSpec?: string;
  packageUnit?: string;
  pieceNum?: number;
  pieceUnit?: string;
  otcType?: number;
  otcTypeName?: string;
  dangerIngredient?: number;
  maintainType?: number;
  storageType?: number;
  dddOfAntibiotics?: number;
  antibiotics?: number;
  unitOfAntibiotics?: string;
  shebaoNationalCode?: string;
  pharmacologicId?: string;
  pharmacologicFullName?: string;
  mha?: string;
  manufacturerFull?: string;
  shelfLife?: number;
  baseMedicineType?: number;
  dosageFormType?: number;
  businessScopes?: { id?: string; name?: string }[];
  materialSpec?: string;
  traceableCodeNoInfo?: { drugIdentificationCode?: string };
}
