import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import { GoodsTypeId } from "@/data/goods/goods-types";
import { type PackagesAndPieces, splitPieces, subtract, toPieces } from "@/data/goods/quantities";

/** Which part of a batch's stock a text tells: what can be sold, what can leave the store, or all of it. */
export type BatchStockKind = "canSell" | "canOut" | "total";

/** The stock of one batch of one goods. */
export class GoodsBatchInfo {
  goodsId?: string;
  clinicId?: string;
  batchId?: string;
  /** of the batch's entry in the stock */
  stockId?: string;
  /** as printed on the goods */
  batchNo?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  expiryDate?: Date;
  @JsonProperty({ fromJson: fromJsonToDate })
  productionDate?: Date;
  /** when it came into the stock */
  @JsonProperty({ fromJson: fromJsonToDate })
  inDate?: Date;
  pharmacyNo?: number;
  pharmacyName?: string;
  supplier?: string;
  packageCostPrice?: number;
  pieceNum?: number;
  packageUnit?: string;
  pieceUnit?: string;
  packageCount?: number;
  pieceCount?: number;
  /** held back by unfinished documents */
  lockingPackageCount?: number;
  lockingPieceCount?: number;
  /** can be sold */
  stockPackageCount?: number;
  stockPieceCount?: number;
  /** the locked stock as the service words it */
  dispLockingGoodsCount?: string;
  /** what the service sends as `outPackageCount` and `outPieceCount` */
  __apiOutPackageCount?: number;
  __apiOutPieceCount?: number;

  get unitPreferPackage(): string {
    return this.packageUnit || this.pieceUnit || "";
  }

  /** Stock that can leave the store. A count that the service made wins, unless it is 0: "not computed". */
  get outPackageCount(): number {
    return this.__apiOutPackageCount || this.freeStock.packageCount;
  }
  /** Takes the service's own count; what is read stays computed. */
  set outPackageCount(count: number) {
    this.__apiOutPackageCount = count;
  }
  get outPieceCount(): number {
    return this.__apiOutPieceCount || this.freeStock.pieceCount;
  }
  set outPieceCount(count: number) {
    this.__apiOutPieceCount = count;
  }

  /** The same for goods of a type: of herbs only the service knows what can leave. */
  comprehensiveOutPackageCount(typeId: GoodsTypeId | undefined): number {
    return isHerbal(typeId) ? (this.__apiOutPackageCount ?? 0) : this.outPackageCount;
  }
  comprehensiveOutPieceCount(typeId: GoodsTypeId | undefined): number {
    return isHerbal(typeId) ? (this.__apiOutPieceCount ?? 0) : this.outPieceCount;
  }

  get displayLockTotalStock(): string {
    if (this.dispLockingGoodsCount) return this.dispLockingGoodsCount;
    const { lockingPackageCount, lockingPieceCount, pieceNum, packageUnit, pieceUnit } = this;
    if (!packageUnit) return `${toPieces(lockingPackageCount, lockingPieceCount, pieceNum)}${pieceUnit ?? ""}`;
    if (!lockingPackageCount && !lockingPieceCount) return `0${packageUnit}`;
    return withUnit(lockingPackageCount, packageUnit) + (pieceUnit ? withUnit(lockingPieceCount, pieceUnit) : "");
  }

  displayStockInfo(kind: BatchStockKind = "canSell"): string {
    const { packageCount, pieceCount } = this.stockOf(kind);
    const text = withUnit(packageCount, this.packageUnit) + withUnit(pieceCount, this.pieceUnit);
    return text || `0${this.unitPreferPackage}`;
  }

  private stockOf(kind: BatchStockKind): Partial<PackagesAndPieces> {
    if (kind === "canSell") return { packageCount: this.stockPackageCount, pieceCount: this.stockPieceCount };
    return kind === "canOut" ? { packageCount: this.outPackageCount, pieceCount: this.outPieceCount } : this;
  }

  /** Total less locked stock; nothing when more is locked than there is. */
  private get freeStock(): PackagesAndPieces {
    const { packageCount, pieceCount, lockingPackageCount, lockingPieceCount, pieceNum } = this;
    const locked = toPieces(lockingPackageCount, lockingPieceCount, pieceNum);
    return splitPieces(Math.max(0, subtract(toPieces(packageCount, pieceCount, pieceNum), locked)), pieceNum);
  }
}

const isHerbal = (typeId: GoodsTypeId | undefined) =>
  typeId === GoodsTypeId.medicineChinesePiece || typeId === GoodsTypeId.medicineChineseGranule;

const withUnit = (count: number | undefined, unit = "") => (count ? `${count}${unit}` : "");

/** One page of batches. */
export class GetGoodsInventoryBatchInfoRsp {
  @JsonProperty({ type: Array, clazz: GoodsBatchInfo })
  rows?: GoodsBatchInfo[];
  total?: number;
  offset?: number;
  limit?: number;
}
