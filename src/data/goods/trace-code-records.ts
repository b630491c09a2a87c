import { JsonProperty } from "@/common-base-module/json-mapper";
import type { GoodsType } from "@/data/goods/goods-types";

// The trace codes collected for the medicines of a visit. Names with `his` are in the clinic's units, those with
// `shebao` in the insurance's.

/** A code collected for a line. */
export class TraceNoListItem {
  no?: string;
  traceCodeLockId?: string;
  hisPackageCount?: number;
  hisPieceCount?: number;
  trdnFlag?: number;
}

export class TraceCodeListItem {
  /** Identifies the line; the answer has the same key. */
  keyId?: string;
  patientOrderId?: string;
  goodsId?: string;
  goodsType?: GoodsType;
  goodsSubType?: number;
  medicineCadn?: string;
  /** the approval number */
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
  /** the unit to which the price limit applies */
  limitUnitType?: number;
  @JsonProperty({ type: Array, clazz: TraceNoListItem })
  noList?: TraceNoListItem[];
}

/** The request for how many codes must be collected. */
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
  /** replaces `no` */
  newTraceCodeNo?: string;
  hisPackageCount?: number;
  hisLeftTotalPieceCount?: number;
}

/** The answer for one line. */
export class TraceCodeCollectRsp {
  keyId?: string;
  goodsId?: string;
  /** how many codes are needed */
  traceableCodeNum?: number;
  collectCountTransFactor?: number;
  /** whether the clinic's units can be converted to the insurance's */
  isTransformable?: number;
  /** misspelled by the service */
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
