/*
 * Lists the goods of a chain with their stock, warnings and values, and the batches of a single
 * product. For the list, the catalogue's search results are turned into lines that hold both the
 * record for the client and the plain values needed for filtering, sorting and summing. The order
 * of the steps matters: lines are filtered, then sorted, then cut into a page, and the totals are
 * taken from the filtered lines rather than from the page. The requested store rooms are worked
 * out once per request and limit the batches, levels and purchase figures alike.
 */
import { OrderByType, WarnType } from "@/data/goods/stock-codes";
import { multiply } from "../../../src/data/goods/quantities";
import { area, type Json, ok, page, type ServiceContext } from "../../http";
import { total } from "../../money";
import { Catalogue, type Goods, isHerb, isStocked } from "../../world/goods/goods";
import { purchaseInfo } from "../../world/goods/purchase-info";
import { Stock, type StoreRoom } from "../../world/stock/stock";
import type { World } from "../../world/world";
import { chainClinicId, chainGoods } from "../clinic/chain-scope";
import { allPharmacies, counts, GoodsRecords, latest } from "../goods/goods-records";

/** The stock of the store rooms, as stock keepers see it. */
export function stockList(world: World) {
  const catalogue = world.store(Catalogue);
  const stock = world.store(Stock);
  const records = world.store(GoodsRecords);

  /** The store rooms that a request names. A head office that names no clinic means all its clinics. */
  const roomOf = (c: ServiceContext): Partial<StoreRoom> => {
    const { clinic } = c.var.session;
    const { clinicId, pharmacyNo } = c.req.query();
    const isWholeChain = !clinicId && clinic.clinicId === clinic.chainId;
    // A member that is left out means no restriction. The room number is tested as a string, so
    // "0" counts as given and selects room 0.
    return {
      ...(!isWholeChain && { clinicId: chainClinicId(world, c, clinicId) }),
      ...(pharmacyNo && Number(pharmacyNo) !== allPharmacies && { pharmacyNo: Number(pharmacyNo) }),
    };
  };

  const lineOf = (c: ServiceContext, goods: Goods, room: Partial<StoreRoom>) => {
    const batches = stock.batchesOf(goods.id, room);
    const level = stock.levelOf(batches);
    const info = purchaseInfo(world, goods, room);
    // A record needs one clinic and one room number. If the request covers the whole chain, the
    // session's clinic stands in, and without a room the value for all pharmacies does.
    const record = records.goods(
      room.clinicId ?? c.var.session.clinic.clinicId,
      goods,
      room.pharmacyNo ?? allPharmacies,
    );
    const last = latest(batches);
    // Finds the latest batch apart from the last one, to compare their costs. If the last cost is
    // 12 and the earlier one 10, the line gets the price warning; with a single batch there is no
    // earlier one and so no warning.
    const earlier = latest(batches.filter((batch) => batch !== last));
    // Only the record is sent to the client. The other members serve the filters, the sort keys
    // and the sums. In the record, the counts of the requested rooms are spread after the general
    // record and so take precedence, and noStocks looks at the sellable pieces: goods whose stock
    // can't be sold count as out of stock.
    return {
      goods,
      pieces: level.total,
      sellable: level.sellable,
      lastPackageCostPrice: last?.packageCostPrice,
      avgSell: info.recentAvgSell,
      isShort: info.shortageWarnFlag,
      cost: info.totalCost,
      isWarnedOf: {
        [WarnType.stock]: info.shortageWarnFlag,
        [WarnType.expired]: info.expiredWarnFlag,
        [WarnType.profitRat]: info.negativeProfitWarnFlag,
        [WarnType.unmarketableGoods]: level.total > 0 && info.recentAvgSell === 0,
        [WarnType.purchasePriceChange]: !!earlier && earlier.packageCostPrice !== last?.packageCostPrice,
      } as Record<number, boolean>,
      record: {
        ...record,
        ...counts(goods, level),
        noStocks: level.sellable <= 0,
        minExpiryDate: batches[0]?.expiryDate,
        profitRat: info.profRat,
        turnoverDays: info.turnoverDays,
        turnoverDaysWarnFlag: Number(info.turnoverDaysWarnFlag),
      } as Json,
    };
  };
  type Line = ReturnType<typeof lineOf>;

  // The saleCount is the number of goods with something to sell, not a number of pieces.
  const sums = (lines: Line[]) => ({
    saleCount: lines.filter(({ sellable }) => sellable > 0).length,
    totalCostPrice: total(lines.map(({ cost }) => cost)),
    totalPrice: total(lines.map(saleValue)),
  });

  return area()
    .get("/goods", (c) => {
      const query = c.req.query();
      const room = roomOf(c);
      // A type of 0, or one that isn't a number, is falsy and switches the filter for warnings off
      // below.
      const warningType = Number(query.warningType ?? WarnType.notType);
      const lines = catalogue
        .search(c.var.session.clinic.chainId, {
          keyword: query.keyword,
          typeIds: valuesOf(c, "typeId").map(Number),
          customTypeIds: valuesOf(c, "customTypeId"),
        })
        .filter((goods) => isStocked(goods) && (!query.disable || (query.disable === "1") === !!goods.v2DisableStatus))
        .map((goods) => lineOf(c, goods, room))
        .filter(
          (line) => (query.onlyStock !== "1" || line.pieces > 0) && (!warningType || line.isWarnedOf[warningType]),
        );
      // Sorting works on the whole list, since a page that was cut first would be sorted only
      // within itself.
      const { items, ...position } = page(c, sorted(lines, query.orderBy, query.orderType === "desc"));
      const rows = items.map(({ record }) => record);
      return ok(c, { rows, ...position, ...(query.noNeedCalSummeryInfo !== "1" && sums(lines)) });
    })
    .get("/goods/:goodsId/stocks/batches", (c) => {
      const goods = chainGoods(world, c, c.req.param("goodsId"));
      const room = roomOf(c);
      // With all=1 the batches come from everyBatchOf instead of the narrower list that the stock
      // levels are based on.
      const batches = c.req.query("all") === "1" ? stock.everyBatchOf(goods.id, room) : stock.batchesOf(goods.id, room);
      return ok(c, { rows: stock.atHand(batches, room).map((batch) => records.batch(goods, batch)) });
    });
}

/**
 * A parameter can be repeated to give several values. Empty ones are dropped, because Number would
 * turn an empty typeId into type 0.
 */
const valuesOf = (c: ServiceContext, name: string) => (c.req.queries(name) ?? []).filter(Boolean);

/**
 * Herbs are priced by the piece, other goods by the package. For 50 pieces, 20 in a box, at 30 a
 * box, that is 50 * 30 / 20 = 75.
 */
function saleValue({ goods, pieces, record }: { goods: Goods; pieces: number; record: Json }): number {
  if (isHerb(goods)) return multiply(pieces, record.piecePrice);
  return multiply(pieces, record.packagePrice) / goods.pieceNum;
}

/**
 * The part of a line that the sort keys read. It lets the sort function accept any line with these
 * members and return the same type.
 */
interface SortedLine {
  record: Json;
  goods: Goods;
  pieces: number;
  sellable: number;
  lastPackageCostPrice: number | undefined;
  avgSell: number | undefined;
  isShort: unknown;
}

/** The values by which the list can be sorted. Lines without a value come last in both directions. */
const sortKeys: Record<string, (line: SortedLine) => unknown> = {
  [OrderByType.name]: ({ goods }) => goods.medicineCadn || goods.name,
  [OrderByType.stock]: ({ pieces, goods }) => pieces / goods.pieceNum,
  [OrderByType.availableStock]: ({ sellable, goods }) => sellable / goods.pieceNum,
  // The flag is negated, so goods that run short get -1 and come before the others, with 0, in
  // ascending order.
  [OrderByType.shortageWarnFirst]: ({ isShort }) => -Number(isShort),
  [OrderByType.purchasePriceChange]: ({ lastPackageCostPrice }) => lastPackageCostPrice,
  [OrderByType.unmarketableGoods]: ({ avgSell }) => avgSell,
  [OrderByType.turnoverDaysWarnFirst]: ({ record }) => -record.turnoverDaysWarnFlag,
};

function sorted<T extends SortedLine>(lines: T[], orderBy = "", isDescending = false): T[] {
  if (!orderBy) return lines;
  // A name without a special key is read directly from the record, so the client can sort by any
  // member that the record holds.
  const keyOf = sortKeys[orderBy] ?? (({ record }) => record[orderBy]);
  const direction = isDescending ? -1 : 1;
  return [...lines].sort((a, b) => {
    const [x, y] = [keyOf(a), keyOf(b)];
    // Handled before the direction is applied, which is why missing values stay last when
    // descending too. If just x is missing the result is 1 - 0 = 1, which puts it behind; if both
    // are, 0 keeps their order.
    if (x === undefined || y === undefined) return Number(x === undefined) - Number(y === undefined);
    return direction * (typeof x === "string" ? x.localeCompare(String(y), "zh") : Number(x) - Number(y));
  });
}
