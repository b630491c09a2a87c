import { JsonProperty } from "@/common-base-module/json-mapper";
import { GoodsInfo } from "./goods-info";

/** A trace code of a medicine, as the trace platform describes it. */
export class TraceableCodeNoInfo {
  drugIdentificationCode?: string;
  traceableCodeType?: number;
  no?: string;
  serialNumber?: string;
  /** 10: the goods has no code */
  type?: number;
  aliPackageUnit?: string;
  aliPieceNum?: number;
  aliPieceUnit?: string;
  aliStatus?: number;
  batchNo?: string;
  expiryDate?: string;
  productionDate?: string;
  maxHisPackageCount?: number;
}

/** The largest quantity that one code can cover. */
export class TraceableCodeRule {
  hisMaxPackageCount?: number;
  /** how many of the clinic's packages are one package for the insurance */
  packageCountTransFactor?: number;
  hisMaxPieceCount?: number;
}

/** A trace code that was scanned for a line. */
export class TraceableCodeList {
  id?: string;
  no?: string;
  traceCode?: string;
  @JsonProperty({ type: TraceableCodeNoInfo })
  traceableCodeNoInfo?: TraceableCodeNoInfo;
  @JsonProperty({ type: TraceableCodeRule })
  traceableCodeRule?: TraceableCodeRule;
  @JsonProperty({ type: GoodsInfo })
  goodsInfo?: GoodsInfo;
  batchId?: string;
  batchNo?: string;
  drugIdentificationCode?: string;
  serialNumber?: string;
  traceableCodeType?: number;
  type?: number;
  used?: boolean;
  flag?: number;
  count?: number;
  pieceCount?: number;
  hisPackageCount?: number;
  hisPieceCount?: number;
  hisLeftTotalPackageCount?: number;
  hisLeftTotalPieceCount?: number;
  shebaoDismountingFlag?: number;
}
