/*
 * Types for looking up codes of the medical insurance: what a search or a detail request gives
 * back, and how a code is asked for. The results of both extend one entry type, so code that
 * handles an entry needn't know which of them it came from. Every field is optional, so a reader
 * must cope with each one being absent. The only code that runs turns a numeric fee grade into its
 * label.
 */
import type { GoodsSubType, GoodsType } from "@/data/goods/goods-types";
import type { SheBaoCodeTypeEnum } from "./inventory-goods-bean";

// The dictionary of the medical insurance. All plain JSON.

/** An entry in the dictionary's own wording. */
export interface SheBaoCodeDetailOriginalDictContent {
  id?: string;
  region?: string;
  shebaoCode?: string;
  cadn?: string;
  registeredName?: string;
  adminStandardCode?: string;
  dosageFormName?: string;
  specName?: string;
  registeredDosageForm?: string;
  registeredSpecName?: string;
  packMaterialCode?: string;
  smallestPackNum?: number;
  smallestPackUnit?: string;
  smallestDosageFormUnit?: string;
  manufactureName?: string;
  approvedCode?: string;
  nationalDictPriceInfo?: unknown;
}

/**
 * Not exported: other modules reach these fields through the two interfaces that extend it.
 */
interface SheBaoCodeEntry {
  shebaoCode?: string;
  shebaoCodeId?: string;
  /** 准字 */
  approvalCode?: string;
  /** 本位码 */
  standardCode?: string;
  goodsType?: GoodsType;
  goodsSubType?: GoodsSubType;
  medicineCadn?: string;
  manufacturer?: string;
  spec?: string;
  medicalFeeGrade?: number;
  originalDictContent?: SheBaoCodeDetailOriginalDictContent;
  /**
   * Can be a number or a boolean, so test whether it is truthy instead of comparing it with 1 or
   * true.
   */
  covidDictFlag?: number | boolean;
  priceLimit?: number;
  /** for whom or what the insurance pays it */
  restriction?: string;
}

export interface SheBaoCodeSearchGoodsListItem extends SheBaoCodeEntry {
  pieceNum?: number;
  pieceUnit?: string;
  packageUnit?: string;
}

/** How the code stands in this clinic. */
export interface SheBaoCodeDetailSheBaoDictInfo {
  shebaoCode?: string;
  shebaoCodeId?: string;
  shebaoCodeMatchedStatus?: number;
  shebaoCodeCurrentEndDate?: string;
  shebaoCodeCurrentPriceLimited?: number;
  shebaoCodeFutureStartDate?: string;
  shebaoCodeFuturePriceLimited?: number;
  medicalFeeGrade?: number;
  selfPayProp?: number;
}

export interface GetSheBaoCodeDetailRsp extends SheBaoCodeEntry {
  dosageForm?: string;
  shebaoDictInfo?: SheBaoCodeDetailSheBaoDictInfo;
}

/** Which part of the dictionary is meant. */
export interface SheBaoCodeScope {
  goodsType?: GoodsType;
  goodsSubType?: GoodsSubType;
  shebaoCodeType?: SheBaoCodeTypeEnum;
}

export interface GetSheBaoCodeDetailParams extends SheBaoCodeScope {
  code?: string;
  codeId?: string;
}

/**
 * With undefined in the value type, the compiler demands a fallback for numbers that have no
 * label.
 */
const feeGrades: Record<number, string | undefined> = { 1: "甲", 2: "乙", 3: "丙", 4: "医保" };

/**
 * An absent grade becomes 0, which has no label, so it gives an empty text, as does an unknown
 * number: 2 gives 乙, 7 gives nothing.
 */
export const feeGradeText = (medicalFeeGrade = 0): string => feeGrades[medicalFeeGrade] ?? "";
