// Codes that client and service share. The service imports this file too, so it must not import anything.

/** The names of a code's values, in the order in which pickers show them. */
type Names = Readonly<Record<number, string | undefined>>;

/** `otcType`: prescription or over the counter. */
export enum OtcTypeEnum {
  prescription = 1,
  CLASS_A_OTC = 2,
  CLASS_B_OTC = 4,
}
export const otcTypeNames: Names = {
  [OtcTypeEnum.prescription]: "处方药",
  [OtcTypeEnum.CLASS_A_OTC]: "甲类非处方",
  [OtcTypeEnum.CLASS_B_OTC]: "乙类非处方",
};

/** `maintainType`: how closely the goods in storage must be checked. */
export enum MaintainTypeEnum {
  NO = 1,
  NORMAL = 2,
  VIP = 4,
}
export const maintainTypeNames: Names = {
  [MaintainTypeEnum.NO]: "无需养护",
  [MaintainTypeEnum.NORMAL]: "普通养护",
  [MaintainTypeEnum.VIP]: "重点养护",
};

/** `storageType`. Sealed storage has no name to show. */
export enum StorageTypeEnum {
  NORMAL = 1,
  COOL = 2,
  COLD = 4,
  FROZEN = 8,
  DARK = 16,
  SEAL = 32,
}
export const storageTypeNames: Names = {
  [StorageTypeEnum.NORMAL]: "常温",
  [StorageTypeEnum.COOL]: "阴凉",
  [StorageTypeEnum.COLD]: "冷藏",
  [StorageTypeEnum.FROZEN]: "冷冻",
  [StorageTypeEnum.DARK]: "避光",
};

/** `deviceType` of medical materials. */
export enum MedicalMaterialDeviceType {
  LEVEL_A = 1,
  LEVEL_B = 2,
  LEVEL_C = 3,
}
export const deviceTypeNames: Names = {
  [MedicalMaterialDeviceType.LEVEL_A]: "一类医疗器械",
  [MedicalMaterialDeviceType.LEVEL_B]: "二类医疗器械",
  [MedicalMaterialDeviceType.LEVEL_C]: "三类医疗器械",
};

/** `baseMedicineType`: the list of essential medicines that contains it. */
export enum BaseMedicineTypeEnum {
  non = 0,
  national = 1,
  landmarkBased = 2,
}
export const baseMedicineTypeNames: Names = {
  [BaseMedicineTypeEnum.non]: "非基药",
  [BaseMedicineTypeEnum.national]: "国家基药",
  [BaseMedicineTypeEnum.landmarkBased]: "地标基药",
};

/** `antibiotic`: the level of an antibiotic, which decides who may prescribe it. */
export enum AntibioticEnum {
  no = 0,
  yes = 1,
  special = 2,
}
export const antibioticNames: Names = {
  [AntibioticEnum.no]: "非限制使用级",
  [AntibioticEnum.yes]: "限制使用级",
  [AntibioticEnum.special]: "特殊使用级",
};

/** `profitCategoryType`: the range of the gross profit, worked out by the service. */
export enum ProfitCategoryTypeEnum {
  /** above 120 %, probably a mistake */
  high = 1,
  /** 90 % to 120 % */
  leve_A = 2,
  /** 60 % to 90 % */
  leve_B = 4,
  /** 30 % to 60 % */
  leve_C = 8,
  /** 0 to 30 % */
  leve_D = 16,
  /** a loss */
  leve_E = 32,
}
export const profitCategoryTypeNames: Names = {
  [ProfitCategoryTypeEnum.high]: "异常高毛利",
  [ProfitCategoryTypeEnum.leve_A]: "A类",
  [ProfitCategoryTypeEnum.leve_B]: "B类",
  [ProfitCategoryTypeEnum.leve_C]: "C类",
  [ProfitCategoryTypeEnum.leve_D]: "D类",
  [ProfitCategoryTypeEnum.leve_E]: "E类",
};

/** The bits of `dangerIngredient`, which mark controlled ingredients. */
export enum IngredientEnum {
  JING_1 = 1,
  JING_2 = 2,
  MA = 4,
  DU = 8,
  FANG = 16,
  MA_HUANG_JIAN = 32,
}
export const ingredientNames: Names = {
  [IngredientEnum.JING_1]: "精I",
  [IngredientEnum.JING_2]: "精II",
  [IngredientEnum.MA]: "麻",
  [IngredientEnum.DU]: "毒",
  [IngredientEnum.FANG]: "放",
  [IngredientEnum.MA_HUANG_JIAN]: "麻黄碱",
};

/** `shebaoPayMode`: how the social medical insurance pays for the goods. */
export enum SheBaoPayModeEnum {
  /** from the pooled fund first */
  OVERALL = 0,
  /** from the patient's own account first */
  SELF = 1,
  NO_USE = 2,
}
export const sheBaoPayModeNames: Names = {
  [SheBaoPayModeEnum.OVERALL]: "优先统筹支付",
  [SheBaoPayModeEnum.SELF]: "优先个账支付",
  [SheBaoPayModeEnum.NO_USE]: "不使用医保支付",
};

/** How the selling price is set: `priceType` of a goods, `priceMode` in a chain's settings. */
export enum SubClinicPricePriceMode {
  sellingPrice = 1,
  purchaseMarkup = 3,
}
export const priceTypeNames: Names = {
  [SubClinicPricePriceMode.sellingPrice]: "固定售价",
  [SubClinicPricePriceMode.purchaseMarkup]: "进价加成",
};

/** How the price for members of a level is set for one goods. */
export enum MemberPriceDiscountType {
  /** a discount of its own */
  Discount = 0,
  SpecialPrice = 1,
  /** no rule of its own: the level's discount on the goods' type applies */
  NoDiscount = 10,
}

/** The price lists that a goods can be in. */
export enum GoodsMultiPriceType {
  Normal = 0,
  /** the partner pharmacy for physical examinations */
  PhysicalExamPharmacy = 1,
  Discount = 10,
}
