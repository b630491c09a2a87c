import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import type { MemberPriceDiscountType, SubClinicPricePriceMode } from "./goods-codes";
import type { GoodsType } from "./goods-types";

/** How a goods is matched to the medical insurance's catalogue. */
export class GoodsInfoShebao {
  goodsId?: string;
  goodsType?: GoodsType;
  medicineNum?: string;
  name?: string;
  shebaoCode?: string;
  standardCode?: string;
  materialUniversalCode?: string;
  priceLimit?: number;
  /** 1 甲, 2 乙, 3 丙, 4 医保 */
  medicalFeeGrade?: number;
  ownExpenseRatio?: number;
  nationalStandardCode?: string;
  /** 1: stands for a match that is still to be made */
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

/** The price of a goods in another price system, above all for the members of one level. */
export class GoodsMultiPriceView {
  clinicId?: string;
  discountType?: MemberPriceDiscountType;
  /** 0.9 is 90 % of the price; for a special price the price itself */
  discountValue?: number;
  id?: string;
  individualPricingType?: number;
  memberCardName?: string;
  memberTypeId?: string;
  /** when sent back: 0 add, 1 update, 2 delete */
  opType?: number;
  /** 0 the clinic's, 1 its chain's */
  ownType?: number;
  packageCostPrice?: number;
  packagePrice?: number;
  piecePrice?: number;
  priceMakeupPercent?: number;
  priceType?: SubClinicPricePriceMode;
  subPriceFlag?: number;
  targetType?: number;
}

/** Asks for the prices of a goods type. */
export class GoodsMultiPriceViewReq {
  CMSpec?: string;
  goodsId?: string;
  goodsType?: GoodsType;
  goodsSubType?: number;
  customTypeId?: string;

  constructor(query: Partial<GoodsMultiPriceViewReq> = {}) {
    Object.assign(this, query);
    // the service wants a text here, also for goods without a spec
    this.CMSpec ??= "";
  }
}

/** A goods' stock as the inventory lists show it. */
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

/** The result of an examination or a laboratory test that belongs to a line. */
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

/** What a charge line takes from one batch. */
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

/** What a dispensing line takes from one batch. */
export class DispensingFormItemBatch {
  id?: string;
  batchId?: string;
  batchNo?: string;
  totalPrice?: number;
  sourceTotalPrice?: number;
  unitPrice?: number;
  unitCount?: number;
  doseCount?: number;
  /** the batch's stock, as the service sends it */
  batchInfo?: { [member: string]: unknown };
  /** chosen on this device */
  __checked?: boolean;
  /** entered on this device */
  __unitCount?: number;
}

/** What a document holds back of one batch. */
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
