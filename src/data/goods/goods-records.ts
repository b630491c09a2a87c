import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import type { MemberPriceDiscountType, SubClinicPricePriceMode } from "./goods-codes";
import type { GoodsType } from "./goods-types";

/** The entry in the medical insurance's catalogue that belongs to a goods. */
export class GoodsInfoShebao {
  goodsId?: string;
  goodsType?: GoodsType;
  medicineNum?: string;
  name?: string;
  shebaoCode?: string;
  standardCode?: string;
  materialUniversalCode?: string;
  priceLimit?: number;
  /** the insurance class: 1 甲, 2 乙, 3 丙, 4 医保 */
  medicalFeeGrade?: number;
  ownExpenseRatio?: number;
  nationalStandardCode?: string;
  /** 1: a placeholder, as no entry has been assigned yet */
  isDummy?: number;
  nationalCode?: string;
  nationalCodeId?: string;
  shebaoPieceNum?: number;
  shebaoPieceUnit?: string;
  shebaoPackageUnit?: string;
  shebaoMedicineNmpn?: string;
  limitUnitType?: number;
  specialPriceLimit?: number;
  socialName?: string;
}

/** A goods' stock in one pharmacy. */
export class PharmacyGoodsStockInfo {
  pharmacyNo?: number;
  pharmacyName?: string;
  stockPackageCount?: number;
  stockPieceCount?: number;
  lastPackageCostPrice?: number;
}

export class GoodsTag {
  tagId?: string;
  name?: string;
}

/** A special price of a goods, mostly for the members of one level. */
export class GoodsMultiPriceView {
  clinicId?: string;
  discountType?: MemberPriceDiscountType;
  /** for a discount the factor (0.9 is 90 % of the price), for a special price the price itself */
  discountValue?: number;
  id?: string;
  individualPricingType?: number;
  memberCardName?: string;
  memberTypeId?: string;
  /** what to do with the entry when saving: 0 add, 1 update, 2 delete */
  opType?: number;
  /** 0: set by the clinic, 1: by its chain */
  ownType?: number;
  packageCostPrice?: number;
  packagePrice?: number;
  piecePrice?: number;
  priceMakeupPercent?: number;
  priceType?: SubClinicPricePriceMode;
  subPriceFlag?: number;
  targetType?: number;
}

/** The request for the prices of a goods type. */
export class GoodsMultiPriceViewReq {
  CMSpec?: string;
  goodsId?: string;
  goodsType?: GoodsType;
  goodsSubType?: number;
  customTypeId?: string;

  constructor(query: Partial<GoodsMultiPriceViewReq> = {}) {
    Object.assign(this, query);
    // the service requires a text here, also for goods without a specification
    this.CMSpec ??= "";
  }
}

/** A goods' stock in the inventory lists. */
export class GoodsStockInfo {
  goodsId?: string;
  goodsDispName?: string;
  displaySpec?: string;
  packageUnit?: string;
  pieceUnit?: string;
  pieceNum?: number;
  packageCount?: number;
  pieceCount?: number;
  lockingPackageCount?: number;
  lockingPieceCount?: number;
  outPackageCount?: number;
  outPieceCount?: number;
  availablePackageCount?: number;
  availablePieceCount?: number;
  stockPackageCount?: number;
  stockPieceCount?: number;
  stockStatusName?: string;
  dispGoodsCount?: string;
  dispLockingGoodsCount?: string;
  dispOutGoodsCount?: string;
  dispProhibitGoodsCount?: string;
  dispStockGoodsCount?: string;
}

/** The result of an examination or laboratory test on a line. */
export class ExaminationResult {
  adviceExecuteItemId?: string;
  chargeFormItemId?: string;
  chargeSheetId?: string;
  outpatientFormItemId?: string;
  patientOrderId?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  created?: Date;
  examinationApplySheetId?: string;
  examinationSheetId?: string;
  mergeSheetId?: string;
  examinationName?: string;
  sampleStatus?: number;
  status?: number;
  type?: number;
}

/** The quantity that a charge line takes from one batch. */
export class FormItemBatchInfos {
  id?: string;
  batchId?: string;
  batchNo?: string;
  stockId?: string;
  expiryDate?: string;
  productId?: string;
  unitCount?: number;
  unitPrice?: number;
  unitCostPrice?: number;
  totalPrice?: number;
  sourceTotalPrice?: number;
  receivablePrice?: number;
  /** 1: the insurance's price limit was applied */
  isUseLimitPrice?: number;
  refundUnitCount?: number;
  refundTotalPrice?: number;
}

/** The quantity that a dispensing line takes from one batch. */
export class DispensingFormItemBatch {
  id?: string;
  batchId?: string;
  batchNo?: string;
  totalPrice?: number;
  sourceTotalPrice?: number;
  unitPrice?: number;
  unitCount?: number;
  doseCount?: number;
  /** the stock of the batch, as the service sends it */
  batchInfo?: { [member: string]: unknown };
  /** whether the user has chosen it; not sent */
  __checked?: boolean;
  /** the quantity that the user has entered; not sent */
  __unitCount?: number;
}

/** The quantity that a document reserves in one batch. */
export class GoodsLockBatchItemList {
  batchId?: string;
  batchNo?: string;
  expiryDate?: string;
  goodsId?: string;
  goodsName?: string;
  lockFormItemId?: string;
  lockingBatchPackageCount?: number;
  lockingBatchPieceCount?: number;
  refId?: string;
  unitCostPrice?: number;
}
