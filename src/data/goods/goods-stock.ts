import { NumberUtils } from "@/common-base-module/number-utils";
import type { GoodsBatchInfo } from "./goods-batch-info";
import type { GoodsInfo } from "./goods-info";
import type { DispensingFormItemBatch } from "./goods-records";
import { GoodsType, PharmacyType } from "./goods-types";
import { add, multiply, type PackagesAndPieces, splitPieces, subtract, toPieces } from "./quantities";

/** Whether the stock is enough for a line; if not, with a text that tells why. */
export class StockInfo {
  constructor(
    readonly stockEnough: boolean,
    readonly tips?: string,
  ) {}
}

const servicesOnCall = new Set<GoodsType | undefined>([
  GoodsType.treatment,
  GoodsType.examination,
  GoodsType.otherGoods49,
  GoodsType.surgery,
  GoodsType.package,
]);

const fees = new Set<GoodsType | undefined>([
  GoodsType.registration,
  GoodsType.deliveryFee,
  GoodsType.decoctionFee,
  GoodsType.ingredient,
  GoodsType.familyDoctorFee,
]);

/** Whether the goods can be sold without stock, as services and fees can. */
export function needsNoStock({ type }: GoodsInfo): boolean {
  return servicesOnCall.has(type) || type === GoodsType.nurseProduct || fees.has(type);
}

export function isInStock(goods: GoodsInfo): boolean {
  if (!goods.id) return false;
  return !goods.noStocks || servicesOnCall.has(goods.type) || goods.type === GoodsType.nurseProduct;
}

/**
 * Whether `unit` is the piece unit. Herbal medicine has only that one. If package and piece have the same unit, it
 * means the package, as for prices.
 */
export function isPieceUnit(goods: GoodsInfo, unit: string | undefined): boolean {
  return goods.isChineseMedicine || (!!unit && unit === goods.pieceUnit && unit !== goods.packageUnit);
}

/** Herbal medicine is always sold by the piece, whatever `dismounting` says. */
const isSoldByPiece = (goods: GoodsInfo): boolean => goods.isChineseMedicine || goods.canDismounting;

/** Whether selling in `unit` means opening packages. */
export function countsPieces(goods: GoodsInfo, unit: string | undefined): boolean {
  return isSoldByPiece(goods) && isPieceUnit(goods, unit);
}

/** The stock that isn't reserved, in pieces. */
function freePieces(goods: GoodsInfo): number {
  const { packageCount, pieceCount, lockingPackageCount, lockingPieceCount, pieceNum } = goods;
  return subtract(
    toPieces(packageCount, pieceCount, pieceNum),
    toPieces(lockingPackageCount, lockingPieceCount, pieceNum),
  );
}

/**
 * The packages that can be taken out. Uses the service's count if it isn't 0, since 0 can also mean "not computed". If
 * more is reserved than there is, packages are rounded down.
 */
export function outPackageCount(goods: GoodsInfo, fromService: number | undefined): number {
  if (fromService) return fromService;
  if (goods.isChineseMedicine) return 0;
  const { packageCount, pieceCount } = splitPieces(freePieces(goods), goods.pieceNum);
  return pieceCount < 0 ? packageCount - 1 : packageCount;
}

export function outPieceCount(goods: GoodsInfo, fromService: number | undefined): number {
  if (fromService) return fromService;
  const pieces = freePieces(goods);
  return goods.isChineseMedicine ? pieces : splitPieces(pieces, goods.pieceNum).pieceCount;
}

/** The stock that can be sold, or the total stock if the service doesn't send it separately. */
export function sellableStock(stock: GoodsInfo | GoodsBatchInfo): Partial<PackagesAndPieces> {
  const { stockPackageCount, stockPieceCount } = stock;
  const isKnown = stockPackageCount != null || stockPieceCount != null;
  return isKnown ? { packageCount: stockPackageCount, pieceCount: stockPieceCount } : stock;
}

/** Counts in pieces, or in whole packages, which loose pieces don't add to. */
function countOf(goods: GoodsInfo, inPieces: boolean, stock: Partial<PackagesAndPieces>): number {
  return inPieces ? toPieces(stock.packageCount, stock.pieceCount, goods.pieceNum) : (stock.packageCount ?? 0);
}

/** The stock in pieces if the goods is sold by the piece, else in packages. */
export function countInSmallestUnit(goods: GoodsInfo): number {
  return countOf(goods, isSoldByPiece(goods), sellableStock(goods));
}

export function stockCountWithUnit(goods: GoodsInfo, unit: string | undefined): number {
  const isUnlimited =
    servicesOnCall.has(goods.type) || goods.type === GoodsType.deliveryFee || goods.type === GoodsType.decoctionFee;
  return isUnlimited ? Number.POSITIVE_INFINITY : countOf(goods, countsPieces(goods, unit), sellableStock(goods));
}

/** Such as "2盒5片", or "0盒" if there is nothing. */
export function stockText(goods: GoodsInfo, { packageCount, pieceCount }: Partial<PackagesAndPieces>): string {
  const packages = packageCount ? NumberUtils.formatMaxFixed(packageCount) + (goods.packageUnit ?? "") : "";
  const pieces = pieceCount ? NumberUtils.formatMaxFixed(Math.abs(pieceCount)) + (goods.pieceUnit ?? "") : "";
  return packages + pieces || `0${goods.unitPreferPackage}`;
}

export interface StockDemand {
  unit?: string;
  unitCount?: number;
  /** absent or 0 for lines that aren't counted in doses */
  doseCount?: number;
  available?: Partial<PackagesAndPieces>;
  tipsPrefix?: string;
  pharmacyType?: PharmacyType;
  batches?: DispensingFormItemBatch[];
}

export function checkStock(goods: GoodsInfo, demand: StockDemand): StockInfo {
  const { unit, unitCount, doseCount, tipsPrefix = "库存不足，", pharmacyType, batches } = demand;
  const isElsewhere = pharmacyType === PharmacyType.air || pharmacyType === PharmacyType.virtual;
  if (isElsewhere || needsNoStock(goods)) return new StockInfo(true);

  const wanted = multiply(unitCount, doseCount || 1);
  if (batches?.length) {
    // stock reserved for this line isn't counted as available, but can be used for it
    const reserved = add(...batches.map((batch) => multiply(batch.unitCount, batch.doseCount || 1)));
    if (wanted <= reserved) return new StockInfo(true);
    return new StockInfo(false, `${tipsPrefix}剩余${NumberUtils.formatMaxFixed(reserved)}${unit ?? ""}`);
  }
  const stock = demand.available ?? sellableStock(goods);
  // older lines may count in pieces although the goods is now sold only in packages
  if (wanted <= countOf(goods, isPieceUnit(goods, unit), stock)) return new StockInfo(true);
  return new StockInfo(false, `${tipsPrefix}剩余${stockText(goods, stock)}`);
}
