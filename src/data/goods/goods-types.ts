// Codes that client and service share. The service imports this file too, so it must not import anything.

/** `type` of a goods record. */
export enum GoodsType {
  medicine = 1,
  material = 2,
  /** laboratory tests (检验) and examinations (检查) */
  examination = 3,
  treatment = 4,
  /** the registration fee on a charge sheet */
  registration = 5,
  /** articles for sale that are neither medicines nor materials */
  goods = 7,
  /** a package deal made of other goods, its `children` */
  package = 11,
  deliveryFee = 12,
  decoctionFee = 13,
  ingredient = 14,
  familyDoctorFee = 15,
  surgery = 16,
  nurseProduct = 17,
  /** other fees, which nurses carry out like treatments */
  otherGoods49 = 19,
  /** ophthalmology clinics only */
  glasses = 24,
}

/** The types that are kept in stock. */
export const stockedTypes = [GoodsType.medicine, GoodsType.material, GoodsType.goods, GoodsType.glasses];

/**
 * `subType` of a goods record. Each code belongs to a single type. Never use 2 for another one: price settings take it
 * for Chinese herbal medicine without looking at the type.
 */
export enum GoodsSubType {
  medicineWestern = 1,
  /** herbal pieces and granules; `cMSpec` tells them apart */
  medicineChinese = 2,
  medicineChinesePatent = 3,
  /** herbal pieces that are sold in packages and not by prescription */
  medicineChineseNonFormula = 4,

  treatment = 11,
  treatmentPhysiotherapy = 12,
  treatmentOther = 13,

  examination = 21,
  examinationTest = 22,

  materialMedical = 31,
  materialLogistics = 32,
  materialFixedAssets = 33,
  materialDisinfectant = 34,

  goodsHomemade = 41,
  goodsHealthMedicine = 42,
  goodsHealthFood = 43,
  goodsOther = 44,
}

/**
 * `typeId` of a goods record: one id for each combination of type, sub-type and form that the clinic's settings
 * distinguish.
 */
export enum GoodsTypeId {
  /** all materials, for settings that don't distinguish them */
  material = 2,
  /** all articles for sale, for settings that don't distinguish them */
  goods = 7,
  medicineWest = 12,
  medicineChineseNonFormula = 13,
  medicineChinesePiece = 14,
  medicineChineseGranule = 15,
  medicineChinesePatent = 16,
  materialMedical = 17,
  materialLogistics = 18,
  materialFixedAssets = 19,
  materialDisinfectant = 20,
  examination = 21,
  examinationTest = 22,
  glasses = 24,
  goodsHomemade = 25,
  goodsHealthMedicine = 26,
  goodsHealthFood = 27,
  goodsOther = 28,
  treatment = 31,
  treatmentPhysiotherapy = 32,
  treatmentOther = 33,
  package = 34,
  nurseProduct = 35,
  surgery = 36,
  otherGoods49 = 37,
}

export interface GoodsTypeEntry {
  id: GoodsTypeId;
  type: GoodsType;
  /** 0 for types without sub-types, and in entries for a whole type */
  subType: GoodsSubType | 0;
  cMSpec: string;
  label: string;
}

const entry = (
  id: GoodsTypeId,
  type: GoodsType,
  subType: GoodsSubType | 0,
  label: string,
  cMSpec = "",
): GoodsTypeEntry => ({ id, type, subType, cMSpec, label });

export const goodsTypeIds: readonly GoodsTypeEntry[] = [
  entry(GoodsTypeId.medicineWest, GoodsType.medicine, GoodsSubType.medicineWestern, "西药"),
  entry(GoodsTypeId.medicineChinesePatent, GoodsType.medicine, GoodsSubType.medicineChinesePatent, "中成药"),
  entry(GoodsTypeId.medicineChinesePiece, GoodsType.medicine, GoodsSubType.medicineChinese, "中药饮片", "中药饮片"),
  entry(GoodsTypeId.medicineChineseGranule, GoodsType.medicine, GoodsSubType.medicineChinese, "中药颗粒", "中药颗粒"),
  entry(
    GoodsTypeId.medicineChineseNonFormula,
    GoodsType.medicine,
    GoodsSubType.medicineChineseNonFormula,
    "非配方饮片",
  ),
  entry(GoodsTypeId.material, GoodsType.material, 0, "物资"),
  entry(GoodsTypeId.materialMedical, GoodsType.material, GoodsSubType.materialMedical, "医疗器械"),
  entry(GoodsTypeId.materialLogistics, GoodsType.material, GoodsSubType.materialLogistics, "后勤材料"),
  entry(GoodsTypeId.materialFixedAssets, GoodsType.material, GoodsSubType.materialFixedAssets, "固定资产"),
  entry(GoodsTypeId.materialDisinfectant, GoodsType.material, GoodsSubType.materialDisinfectant, "消毒用品"),
  entry(GoodsTypeId.goods, GoodsType.goods, 0, "商品"),
  entry(GoodsTypeId.goodsHomemade, GoodsType.goods, GoodsSubType.goodsHomemade, "自制成品"),
  entry(GoodsTypeId.goodsHealthMedicine, GoodsType.goods, GoodsSubType.goodsHealthMedicine, "保健药品"),
  entry(GoodsTypeId.goodsHealthFood, GoodsType.goods, GoodsSubType.goodsHealthFood, "保健食品"),
  entry(GoodsTypeId.goodsOther, GoodsType.goods, GoodsSubType.goodsOther, "其他商品"),
  entry(GoodsTypeId.glasses, GoodsType.glasses, 0, "眼镜"),
  entry(GoodsTypeId.treatment, GoodsType.treatment, GoodsSubType.treatment, "治疗"),
  entry(GoodsTypeId.treatmentPhysiotherapy, GoodsType.treatment, GoodsSubType.treatmentPhysiotherapy, "理疗"),
  entry(GoodsTypeId.treatmentOther, GoodsType.treatment, GoodsSubType.treatmentOther, "治疗理疗其他"),
  entry(GoodsTypeId.examination, GoodsType.examination, GoodsSubType.examination, "检验"),
  entry(GoodsTypeId.examinationTest, GoodsType.examination, GoodsSubType.examinationTest, "检查"),
  entry(GoodsTypeId.package, GoodsType.package, 0, "套餐"),
  entry(GoodsTypeId.nurseProduct, GoodsType.nurseProduct, 0, "护理"),
  entry(GoodsTypeId.surgery, GoodsType.surgery, 0, "手术"),
  entry(GoodsTypeId.otherGoods49, GoodsType.otherGoods49, 0, "其他费用"),
];

/** The codes by which a type id is found; a goods record can be passed too. Codes may be texts. */
export interface GoodsTypeParams {
  type?: number | string;
  subType?: number | string;
  cMSpec?: string;
}

export namespace GoodsType {
  /** The type id for a type, sub-type and form; undefined if there is none. */
  export function GoodsTypeAndSubType2TypeId(params: GoodsTypeParams): GoodsTypeId | undefined {
    const { type, subType, cMSpec = "" } = params;
    return goodsTypeIds.find(
      (known) => known.type === Number(type) && known.subType === Number(subType ?? 0) && known.cMSpec === cMSpec,
    )?.id;
  }

  export function typeIds2GoodsTypeAndSubType(typeIds: readonly GoodsTypeId[]): GoodsTypeEntry[] {
    return goodsTypeIds.filter(({ id }) => typeIds.includes(id));
  }
}

/** The type ids of the two kinds of herbal medicine in requests to outside pharmacies. */
export const ChineseGoodType = {
  chinesePiece: GoodsTypeId.medicineChinesePiece,
  chineseGranule: GoodsTypeId.medicineChineseGranule,
} as const;
export type ChineseGoodType = (typeof ChineseGoodType)[keyof typeof ChineseGoodType];

/** The two kinds of herbal medicine, as indexes into the lists of their names. */
export enum ChineseMedicineSpecType {
  chinesePiece = 0,
  chineseGranule = 1,
}

export namespace ChineseMedicineSpecType {
  export function displayNames(): string[] {
    return ["饮片", "颗粒"];
  }

  /** The values of `cMSpec`. */
  export function fullNames(): string[] {
    return ["中药饮片", "中药颗粒"];
  }

  /** Accepts both forms of the names; an unknown name counts as pieces. */
  export function typeFromName(name = ""): ChineseMedicineSpecType {
    const isGranule = [displayNames(), fullNames()].some(
      (names) => names[ChineseMedicineSpecType.chineseGranule] === name,
    );
    return isGranule ? ChineseMedicineSpecType.chineseGranule : ChineseMedicineSpecType.chinesePiece;
  }
}

/** `v2DisableStatus` of a goods record. With any value but `normal`, its prices can't be changed. */
export enum GoodsInfoV2DisableStatus {
  normal = 0,
  /** will be disabled by the service when the stock is sold */
  afterSale = 10,
  immediately = 20,
}

/** The kind of pharmacy that dispenses a prescription. */
export enum PharmacyType {
  /** a store room of the clinic */
  normal = 0,
  /** an outside vendor that dispenses, processes and delivers */
  air = 1,
  /** has no stock, and processes and dispenses medicines for the clinic */
  virtual = 2,
  /** a partner drugstore */
  coClinic = 10,
  coItemPharmacy = 20,
}
