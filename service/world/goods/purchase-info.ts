/*
 * Computes the figures and warning flags for a goods from its batches, its daily use and the
 * shared stock rules. Stock is counted in pieces while prices and the reserve refer to packages,
 * so pieceNum converts between them. The totals per clinic run the same calculation for every
 * stocked goods and count the flags, so both views agree.
 */
import { addMonths } from "date-fns";
import { multiply } from "../../../src/data/goods/quantities";
import { total } from "../../money";
import type { Clinic } from "../people/people";
import { Stock, type StoreRoom, stockRules } from "../stock/stock";
import type { World } from "../world";
import { Catalogue, countsOf, type Goods, isHerb, isStocked } from "./goods";

/** Stock, consumption and profit of a goods, with the warnings that apply by the clinic's rules. */
export function purchaseInfo(world: World, goods: Goods, room: Partial<StoreRoom>) {
  const stock = world.store(Stock);
  const batches = stock.batchesOf(goods.id, room);
  const { total: pieces, sellable } = stock.levelOf(batches);
  const dailyUse = stock.dailyUse(goods.id, room);
  // Without any use there is no turnover, and the warning below stays off. With 90 sellable pieces
  // and 4 used a day, the result is 22 days.
  const turnoverDays = dailyUse > 0 ? Math.floor(sellable / dailyUse) : undefined;
  // The reserve is in whole packages, rounded up: 50 pieces needed in packages of 24 make 3.
  // Without use it is 0, so an empty stock gives no shortage warning.
  const reserve = Math.ceil((dailyUse * stockRules.goodsPurchaseCycleDays) / goods.pieceNum);

  const { packagePrice, piecePrice } = world.store(Catalogue).pricesIn(room.clinicId ?? "", goods);
  const price = (isHerb(goods) ? piecePrice : packagePrice) ?? 0;
  // The dearest batch counts, so the margin is the lowest of all batches. The 0 keeps the result
  // finite when there are no batches.
  const cost = Math.max(0, ...batches.map(({ packageCostPrice }) => packageCostPrice));
  const warnsBefore = addMonths(world.now(), stockRules.stockWarnGoodsWillExpiredMonth);

  // A price of 20 and a cost of 15 give a profRat of 25. It stays undefined without a price or
  // batches, which also avoids a division by zero.
  return {
    ...countsOf(goods, pieces),
    packageUnit: goods.packageUnit,
    pieceUnit: goods.pieceUnit,
    totalCost: total(batches.map((batch) => multiply(batch.pieces, batch.packageCostPrice) / goods.pieceNum)),
    recentAvgSell: Number((dailyUse / goods.pieceNum).toFixed(2)),
    turnoverDays,
    warnConfigTurnOverDays: stockRules.stockWarnGoodsTurnoverDays,
    warnConfigPackageCount: reserve,
    profRat: price > 0 && batches.length > 0 ? Number((((price - cost) / price) * 100).toFixed(2)) : undefined,
    expiredWarnFlag: batches.some(({ expiryDate }) => !!expiryDate && expiryDate < warnsBefore),
    shortageWarnFlag: sellable < reserve * goods.pieceNum,
    negativeProfitWarnFlag: goods.isSell !== 0 && cost > price,
    turnoverDaysWarnFlag: turnoverDays !== undefined && turnoverDays < stockRules.stockWarnGoodsTurnoverDays,
  };
}

/** The number of goods with each warning. For a head office it covers the whole chain. */
export function stockWarnings(world: World, { clinicId, chainId }: Clinic) {
  const stocked = world.store(Catalogue).search(chainId, {}).filter(isStocked);
  const infos = stocked.map((goods) => purchaseInfo(world, goods, clinicId === chainId ? {} : { clinicId }));
  return {
    stockWarn: infos.filter(({ shortageWarnFlag }) => shortageWarnFlag).length,
    expiredWarn: infos.filter(({ expiredWarnFlag }) => expiredWarnFlag).length,
    profitRatWarn: infos.filter(({ negativeProfitWarnFlag }) => negativeProfitWarnFlag).length,
  };
}
