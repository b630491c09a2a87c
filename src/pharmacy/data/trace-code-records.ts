import { JsonProperty } from "@/common-base-module/json-mapper";
import type { GoodsType } from "@/data/goods/goods-types";

// The trace codes that are collected for a visit's medicines. Names with `his` count in the clinic's units, those with
// `shebao` in the insurance's.

/** A code that was collected for a line. */
export class TraceNoListItem {
  no?: string;
  traceCodeLockId?: string;
  hisPackageCount?: number;
  hisPieceCount?: number;
  trdnFlag?: number;
}

export class TraceCodeListItem {
  /** The reply's line bears the same. */
  keyId?: string;
  patientOrderId?: string;
  goodsId?: string;
  goodsType?: GoodsType;
  goodsSubType?: number;
  medicineCadn?: string;
  /** number of the approval */
  medicineNmpn?: string;
  packageCount?: number;
  pieceCount?: number;
  packageUnit?: string;
  pieceUnit?: string;
  pieceNum?: number;
  shebaoMedicineName?: string;
  shebaoMedicineNmpn?: string;
  shebaoPackageUnit?: string;
  shebaoPieceUnit?: string;
  shebaoPieceNum?: number;
  shebaoPriceLimit?: number;
  /** the unit that the price limit is for */
  limitUnitType?: number;
  @JsonProperty({ type: Array, clazz: TraceNoListItem })
  noList?: TraceNoListItem[];
}

/** Asks how many codes are to be collected. */
export class TraceCodeReq {
  @JsonProperty({ type: Array, clazz: TraceCodeListItem })
  list?: TraceCodeListItem[];
  patientOrderId?: string;
  scene?: number;
  shebaoHisType?: number;
  shebaoRegion?: string;
}

export class TraceCodeCollectItem {
  no?: string;
  /** takes the place of `no` */
  newTraceCodeNo?: string;
  hisPackageCount?: number;
  hisLeftTotalPieceCount?: number;
}

/** The answer for one line. */
export class TraceCodeCollectRsp {
  keyId?: string;
  goodsId?: string;
  /** so many codes are needed */
  traceableCodeNum?: number;
  collectCountTransFactor?: number;
  /** whether the clinic's units can be converted into the insurance's */
  isTransformable?: number;
  /** the service writes it so */
  pacakgeCount?: number;
  pieceNum?: number;
  shebaoPackageUnit?: string;
  shebaoPieceUnit?: string;
  shebaoPieceNum?: number;
  transPackageCount?: number;
  transPieceCount?: number;
  transPackageMatchCondition?: number;
  transPieceMatchCondition?: number;
  transformWarn?: string;
  useLimitPriceTargetUnit?: number;
  policy?: number;
  @JsonProperty({ type: Array, clazz: TraceCodeCollectItem })
  list?: TraceCodeCollectItem[];
}
