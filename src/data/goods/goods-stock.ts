import { NumberUtils } from "@/common-base-module/number-utils";
import type { GoodsInfo } from "./goods-info";
import type { DispensingFormItemBatch } from "./goods-records";
import { GoodsType, PharmacyType } from "./goods-types";
import { add, multiply, type PackagesAndPieces, splitPieces, subtract, toPieces } from "./quantities";

/** Whether the stock covers a line, and the text that says why not. */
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

/** What the clinic does rather than hands out can't run short. */
export function needsNoStock({ type }: GoodsInfo): boolean {
  return servicesOnCall.has(type) || type === GoodsType.nurseProduct || fees.has(type);
}

export function isInStock(goods: GoodsInfo): boolean {
  if (!goods.id) return false;
  return !goods.noStocks || servicesOnCall.has(goods.type) || goods.type === GoodsType.nurseProduct;
}

/**
 * Whether `unit` is that of a piece. Herbal medicine has no other; where package and piece share a name, it stands for
 * the package, as its price does.
 */
export function isPieceUnit(goods: GoodsInfo, unit: string | undefined): boolean {
  return goods.isChineseMedicine || (!!unit && unit === goods.pieceUnit && unit !== goods.packageUnit);
}

/** Herbal medicine is sold by the piece whatever `dismounting` says. */
const isSoldByPiece = (goods: GoodsInfo): boolean => goods.isChineseMedicine || goods.canDismounting;

/** Whether selling in `unit` opens packages. */
export function countsPieces(goods: GoodsInfo, unit: string | undefined): boolean {
  return isSoldByPiece(goods) && isPieceUnit(goods, unit);
}

/** Total less locked stock, in pieces. */
function freePieces(goods: GoodsInfo): number {
  const { packageCount, pieceCount, lockingPackageCount, lockingPieceCount, pieceNum } = goods;
  return subtract(
    toPieces(packageCount, pieceCount, pieceNum),
    toPieces(lockingPackageCount, lockingPieceCount, pieceNum),
  );
}

/**
 * Stock that can go out. A count that the service made wins, unless it is 0: that also stands for "not computed". When
 * more is locked than there is, the packages are rounded down.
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

/** The stock that can be sold. A service that doesn't tell it apart sends the total alone. */
export function sellableStock(goods: GoodsInfo): Partial<PackagesAndPieces> {
  const { stockPackageCount, stockPieceCount } = goods;
  const isKnown = stockPackageCount != null || stockPieceCount != null;
  return isKnown ? { packageCount: stockPackageCount, pieceCount: stockPieceCount } : goods;
}

/** Loose pieces don't make a package. */
function countOf(goods: GoodsInfo, inPieces: boolean, stock: Partial<PackagesAndPieces>): number {
  return inPieces ? toPieces(stock.packageCount, stock.pieceCount, goods.pieceNum) : (stock.packageCount ?? 0);
}

/** In pieces where the goods is sold by the piece, else in packages. */
export function countInSmallestUnit(goods: GoodsInfo): number {
  return countOf(goods, isSoldByPiece(goods), sellableStock(goods));
}

export function stockCountWithUnit(goods: GoodsInfo, unit: string | undefined): number {
  const isUnlimited =
    servicesOnCall.has(goods.type) || goods.type === GoodsType.deliveryFee || goods.type === GoodsType.decoctionFee;
  return isUnlimited ? Number.POSITIVE_INFINITY : countOf(goods, countsPieces(goods, unit), sellableStock(goods));
}

/** 2盒5片; 0盒 when there is nothing. */
export function stockText(goods: GoodsInfo, { packageCount, pieceCount }: Partial<PackagesAndPieces>): string {
  const packages = packageCount ? NumberUtils.formatMaxFixed(packageCount) + (goods.packageUnit ?? "") : "";
  const pieces = pieceCount ? NumberUtils.formatMaxFixed(Math.abs(pieceCount)) + (goods.pieceUnit ?? "") : "";
  return packages + pieces || `0${goods.unitPreferPackage}`;
}

export interface StockDemand {
  unit?: string;
  unitCount?: number;
  /** Lines that are not counted in doses have none, or 0. */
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
    // what is locked for this very line no longer counts as available, yet is there for it
    const reserved = add(...batches.map((batch) => multiply(batch.unitCount, batch.doseCount || 1)));
    if (wanted <= reserved) return new StockInfo(true);
    return new StockInfo(false, `${tipsPrefix}剩余${NumberUtils.formatMaxFixed(reserved)}${unit ?? ""}`);
  }
  const stock = demand.available ?? sellableStock(goods);
  // older lines may hold pieces of goods that are sold in packages only by now
  if (wanted <= countOf(goods, isPieceUnit(goods, unit), stock)) return new StockInfo(true);
  return new StockInfo(false, `${tipsPrefix}剩余${stockText(goods, stock)}`);
}
