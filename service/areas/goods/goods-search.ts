/*
 * Answers searches for goods and questions about their batches. A request first has its clinic
 * resolved within the caller's chain, then the catalogue finds the goods by criteria, and
 * `GoodsRecords` turns them into records for that clinic and pharmacy. Query strings and JSON
 * bodies give the same option as text, number or list, which the small helpers at the end even
 * out. The batch routes work on `Stock` instead, either listing what a pharmacy has or planning
 * which batches would cover a demand.
 */
import { GoodsInfoV2DisableStatus, GoodsType, GoodsTypeId } from "../../../src/data/goods/goods-types";
import { area, body, type Json, ok, page, type ServiceContext, ServiceError } from "../../http";
import { priceIn } from "../../world/charge/outside-pharmacies";
import { Catalogue, countsOf, type Goods, type GoodsCriteria, piecesIn } from "../../world/goods/goods";
import { type Demand, Stock } from "../../world/stock/stock";
import type { World } from "../../world/world";
import { chainClinicId, chainGoods } from "../clinic/chain-scope";
import { GoodsRecords } from "./goods-records";

const western = [GoodsTypeId.medicineWest, GoodsTypeId.medicineChinesePatent];
const herbal = [GoodsTypeId.medicineChinesePiece, GoodsTypeId.medicineChineseGranule];

/** The search for goods and their batches. */
export function goodsSearch(world: World) {
  const catalogue = world.store(Catalogue);
  const stock = world.store(Stock);
  const records = world.store(GoodsRecords);
  const clinicOf = (c: ServiceContext, clinicId: unknown) => chainClinicId(world, c, clinicId);
  const chainOf = (c: ServiceContext) => c.var.session.clinic.chainId;
  const goodsOf = (c: ServiceContext, id: string) => chainGoods(world, c, id);

  /** Answers the goods that can be put on a prescription or a bill. */
  const sellable = (c: ServiceContext, criteria: GoodsCriteria, pharmacyNo?: number) => {
    const clinicId = clinicOf(c, c.req.query("clinicId"));
    // Goods taken off sale are dropped here, unlike in `search` below, which still finds them.
    const goods = catalogue.search(chainOf(c), criteria).filter(isSold);
    return ok(c, { list: goods.map((item) => records.goods(clinicId, item, pharmacyNo)) });
  };

  // Serves both the GET and the POST form of the search, so an option may arrive as "1", 1 or a
  // list, and has to go through the helpers before it is compared.
  const search = (c: ServiceContext, options: Json) => {
    const clinicId = clinicOf(c, options.clinicId);
    const pharmacyNo = numberOf(options.pharmacyNo);
    // With 1 only disabled goods are found, with another number such as 0 only those that aren't
    // disabled, and without a number both.
    const isDisabled = numberOf(options.disable);
    // `onlyStock` can be applied only after the records are built, because the counts depend on
    // the clinic and the pharmacy. Records without any counts drop out with it as well.
    const list = catalogue
      .search(chainOf(c), {
        keyword: options.key,
        types: numbersOf(options.type),
        subTypes: numbersOf(options.subType),
        typeIds: numbersOf(options.typeId),
        customTypeIds: listOf(options.customTypeId).map(String),
        cMSpec: options.cMSpec,
      })
      .filter((goods) => isDisabled === undefined || (isDisabled === 1) === !!goods.v2DisableStatus)
      .map((goods) => records.goods(clinicId, goods, pharmacyNo))
      .filter((record) => String(options.onlyStock ?? "") !== "1" || record.packageCount || record.pieceCount);
    return ok(c, { list });
  };

  return (
    area()
      .get("/goods/search/all", (c) =>
        sellable(c, {
          keyword: c.req.query("key"),
          types: numbersOf(c.req.queries("type")),
          subTypes: numbersOf(c.req.queries("subType")),
        }),
      )
      .get("/goods/search/stock-goods", (c) => {
        // Without `jsonType` goods of every kind are answered, whereas an empty list of kinds
        // matches nothing. A goods that fits two kinds is listed once, at the place of the first.
        const kinds = typeFilters(c.req.query("jsonType"));
        const clinicId = clinicOf(c, c.req.query("clinicId"));
        const all = catalogue
          .search(chainOf(c), { keyword: c.req.query("keyword"), cMSpec: c.req.query("spec") })
          .filter(isSold);
        // in the order in which the kinds were asked for
        const goods = kinds ? [...new Set(kinds.flatMap((kind) => all.filter((item) => isOfKind(item, kind))))] : all;
        const pharmacyNo = numberOf(c.req.query("pharmacyNo"));
        return ok(c, { list: goods.map((item) => records.goods(clinicId, item, pharmacyNo)) });
      })
      .get("/goods/search/medicines/western", (c) => sellable(c, { keyword: c.req.query("key"), typeIds: western }))
      .get("/goods/search/medicines/chinese", (c) =>
        sellable(
          c,
          { keyword: c.req.query("key"), typeIds: herbal, cMSpec: c.req.query("spec") },
          numberOf(c.req.query("pharmacyNo")),
        ),
      )
      .get("/goods/search", (c) => {
        // Gives the query the shape of a JSON body: `type=1` stays a single value, while
        // `type=1&type=2` becomes a list.
        const options = Object.fromEntries(
          Object.entries(c.req.queries()).map(([name, values]) => [name, values.length > 1 ? values : values[0]]),
        );
        return search(c, options);
      })
      .post("/goods/search", async (c) => search(c, await body(c)))
      // the prescriptions of a sheet may be dispensed by different pharmacies
      .post("/goods/search/bygoodsIds", async (c) => {
        const request = await body(c);
        const clinicId = clinicOf(c, request.clinicId);
        // The request itself is the first group, with ids and a pharmacy of its own, and those in
        // `queryGoodsList` follow. A goods in two groups is answered twice, since its stock may
        // differ between their pharmacies. Ids that are unknown or belong to another chain are
        // left out without an error.
        const groups: Json[] = [request, ...(request.queryGoodsList ?? [])];
        const list = groups.flatMap(({ goodsIds = [], pharmacyNo }) =>
          goodsIds
            .map((id: string) => catalogue.find(id))
            .filter((goods: Goods | undefined) => goods?.chainId === chainOf(c))
            .map((goods: Goods) => records.goods(clinicId, goods, numberOf(pharmacyNo))),
        );
        return ok(c, { list });
      })
      .get("/goods/query/composite", (c) =>
        sellable(c, { keyword: c.req.query("keyword"), types: [GoodsType.package] }),
      )
      // outside pharmacies supply herbs even if the clinic has none in stock
      .get("/goods/search/medicine/bis", (c) => {
        // A missing type or 0 stands for both kinds of herbs.
        const typeId = numberOf(c.req.query("typeId"));
        const goods = catalogue.search(chainOf(c), {
          keyword: c.req.query("keyword"),
          typeIds: typeId ? [typeId] : herbal,
        });
        const { clinicId } = c.var.session.clinic;
        const rows = goods.map((item) => {
          // The price is asked for a single piece and then used as package price and piece price
          // alike.
          const price = priceIn(catalogue, clinicId, c.req.query(), item, { unit: item.pieceUnit, unitCount: 1 });
          // Spread last, so that these values replace the clinic's own stock and prices in the
          // record.
          const supplied = { noStocks: false, pharmacyGoodsStockList: [], packagePrice: price, piecePrice: price };
          return { ...records.goods(clinicId, item), ...supplied };
        });
        return ok(c, { rows });
      })

      .get("/goods/stocks/batches", (c) => {
        const { goodsId = "", clinicId, pharmacyNo } = c.req.query();
        const goods = goodsOf(c, goodsId);
        // an empty id means the whole chain
        const room = {
          clinicId: clinicId === "" ? undefined : clinicOf(c, clinicId),
          pharmacyNo: numberOf(pharmacyNo),
        };
        // The used-up batches are joined on before the list is cut into pages. They come after the
        // others, and the totals of the page include them.
        const usedUp =
          c.req.query("all") === "1" ? stock.everyBatchOf(goods.id, room).filter(({ pieces }) => !pieces) : [];
        const { items, ...position } = page(c, [...stock.batchesOf(goods.id, room), ...usedUp], 10);
        return ok(c, { rows: items.map((batch) => records.batch(goods, batch)), ...position });
      })
      .post("/goods/stocks/batches", async (c) => {
        const { goodsIds = [], clinicId, pharmacyNo } = await body(c);
        const room = { clinicId: clinicOf(c, clinicId), pharmacyNo };
        // Gives one item for each batch, with the goods' members repeated. A goods that has only
        // expired batches, or none, gives no item.
        const items = goodsIds.flatMap((id: string) => {
          const goods = goodsOf(c, id);
          // The goods' total counts are taken out, because beside a single batch they could be
          // mistaken for that batch's own, which are inside `batch`.
          const { packageCount, pieceCount, ...record } = records.goods(room.clinicId, goods, pharmacyNo);
          const batches = stock.batchesOf(goods.id, room).filter((batch) => !stock.isExpired(batch));
          return batches.map((batch) => ({ ...record, batch: records.batch(goods, batch) }));
        });
        return ok(c, { items });
      })
      .post("/goods/stocks/batches/pretend-cut", async (c) => {
        const { goodsList = [], clinicId, pharmacyNo } = await body(c);
        // Without a clinic the plan isn't limited to one. The goods records below still need a
        // clinic and then take the caller's.
        const room = { clinicId: clinicId && clinicOf(c, clinicId), pharmacyNo };
        // Amounts are planned in pieces and without their sign, so -2 packages ask for as much as
        // 2. `held` tells the plan how many pieces the line already has from which batch.
        const demands: Demand[] = goodsList.map((item: Json) => {
          const goods = goodsOf(c, item.goodsId);
          const held = (item.batchList ?? []).map((batch: Json) => [batch.batchId, piecesIn(goods, batch)]);
          return { goods, pieces: Math.abs(piecesIn(goods, item)), held: new Map(held) };
        });
        // All lines are planned in one call, and the answer must keep their order, because the
        // index leads back to the demand and to the line asked for. What couldn't be covered is
        // turned back into packages and pieces.
        const rows = stock.plan(room, demands).map(({ cuts, missing }, index) => {
          const { goods } = demands[index]!;
          const { packageCount, pieceCount } = goodsList[index];
          const shortage = countsOf(goods, missing);
          return {
            goods: records.goods(room.clinicId || c.var.session.clinic.clinicId, goods, pharmacyNo),
            packageCount,
            pieceCount,
            shortagePackageCount: shortage.packageCount,
            shortagePieceCount: shortage.pieceCount,
            batchList: cuts.map(({ batch }) => records.batch(goods, batch)),
          };
        });
        return ok(c, { rows });
      })
  );
}

/**
 * Goods are sold unless a flag says otherwise, so missing flags count as sold. Of the disable
 * statuses only `immediately` stops the sale.
 */
const isSold = (goods: Goods) =>
  goods.isSell !== 0 && goods.disableSell !== 1 && goods.v2DisableStatus !== GoodsInfoV2DisableStatus.immediately;

/**
 * Makes a list of whatever was given: "3" becomes ["3"], and undefined or "" becomes an empty
 * list, so an empty field in a form sets no filter. A 0 is kept.
 */
const listOf = (value: unknown): unknown[] => [value].flat().filter((item) => item !== undefined && item !== "");
const numbersOf = (value: unknown): number[] => listOf(value).map(Number);
/**
 * Takes the first value if there are several. Undefined means that none was given, which callers
 * tell apart from 0.
 */
const numberOf = (value: unknown): number | undefined => numbersOf(value)[0];

/**
 * Accepts a single kind or a list of them as JSON. Text that can't be parsed is the client's
 * mistake and gets a 400 instead of failing as an error of the service.
 */
function typeFilters(text: string | undefined): Json[] | undefined {
  if (!text) return undefined;
  try {
    return [JSON.parse(text)].flat();
  } catch {
    throw new ServiceError(400, "商品类型不正确");
  }
}

/**
 * A kind without a subtype or specification takes in all of them. The subtype may be one value or
 * a list. Types are compared strictly, so the JSON has to hold numbers, not text.
 */
const isOfKind = (goods: Goods, { type, subType, cMSpec }: Json) =>
  goods.type === type && (!subType || listOf(subType).includes(goods.subType)) && (!cMSpec || goods.cMSpec === cMSpec);
