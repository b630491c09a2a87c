import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import { GoodsTypeId } from "@/data/goods/goods-types";
import { type PackagesAndPieces, splitPieces, subtract, toPieces } from "@/data/goods/quantities";

/** Which part of a batch's stock a text shows: what can be sold, what can be taken out, or everything. */
export type BatchStockKind = "canSell" | "canOut" | "total";

/** The stock of a batch. */
export class GoodsBatchInfo {
  goodsId?: string;
  clinicId?: string;
  batchId?: string;
  /** id of the batch's stock record */
  stockId?: string;
  /** the batch number printed on the goods */
  batchNo?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  expiryDate?: Date;
  @JsonProperty({ fromJson: fromJsonToDate })
  productionDate?: Date;
  /** when it was received */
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
  /** reserved by unfinished documents */
  lockingPackageCount?: number;
  lockingPieceCount?: number;
  /** the stock that can be sold */
  stockPackageCount?: number;
  stockPieceCount?: number;
  /** the service's text for the reserved stock */
  dispLockingGoodsCount?: string;
  /** the values of `outPackageCount` and `outPieceCount` that the service has sent */
  __apiOutPackageCount?: number;
  __apiOutPieceCount?: number;

  get unitPreferPackage(): string {
    return this.packageUnit || this.pieceUnit || "";
  }

  /** The packages that can be taken out. Uses the service's count unless it is 0, which means "not computed". */
  get outPackageCount(): number {
    return this.__apiOutPackageCount || this.freeStock.packageCount;
  }
  /** Stores the service's count, which the getter takes into account. */
  set outPackageCount(count: number) {
    this.__apiOutPackageCount = count;
  }
  get outPieceCount(): number {
    return this.__apiOutPieceCount || this.freeStock.pieceCount;
  }
  set outPieceCount(count: number) {
    this.__apiOutPieceCount = count;
  }

  /** Like `outPackageCount`, but for herbs only the service's count is used. */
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

  /** The stock that isn't reserved; zero if more is reserved than there is. */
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
