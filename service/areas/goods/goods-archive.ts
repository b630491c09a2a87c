/*
 * Helps to fill in a goods record and shows how a goods stands in the chain's clinics. Names and
 * insurance codes come from fixed lists that are filtered for each request, custom types from the
 * catalogue. The distribution joins the catalogue's prices with the stock of each clinic.
 */
import { CreateGoodsClientType } from "../../../src/inventory/inventory-goods/archive/data/inventory-goods-bean";
import { area, found, ok, page, ServiceError } from "../../http";
import { matches, withPinyin } from "../../pinyin";
import { Catalogue, nameOf } from "../../world/goods/goods";
import { goodsLibrary, insuranceCodes } from "../../world/goods/goods-library";
import { People } from "../../world/people/people";
import { Stock } from "../../world/stock/stock";
import type { World } from "../../world/world";
import { chainGoods } from "../clinic/chain-scope";
import { counts } from "./goods-records";

/** The member of a library entry to search, and its name in the reply. */
const libraryFields = new Map<string | undefined, ["medicineCadn" | "name" | "manufacturer", string]>([
  [CreateGoodsClientType.cadn, ["medicineCadn", "medicine_cadn"]],
  [CreateGoodsClientType.tradename, ["name", "medicine_trade_name"]],
  [CreateGoodsClientType.manufacturer, ["manufacturer", "medicine_manufacturer"]],
]);

/**
 * Limits the names from the library as well as the insurance codes. It is applied after filtering,
 * so a narrower keyword can bring up further hits.
 */
const mostHits = 30;

/** Suggestions for filling in the record of a new goods. */
export function goodsArchive(world: World) {
  const catalogue = world.store(Catalogue);
  const stock = world.store(Stock);
  const people = world.store(People);

  return area()
    .get("/suggest/goods-library", (c) => {
      const { client, key_word: keyword, cadn, tradeName } = c.req.query();
      // The client value decides which member is searched. Values outside the map, or none at all,
      // are refused.
      const searched = libraryFields.get(client);
      if (!searched) throw new ServiceError(400, "不支持的搜索类型");
      const [member, field] = searched;
      // Names already filled in narrow the library by exact match, and absent ones don't. For
      // manufacturers this holds only until a keyword is typed.
      const ofGoods = goodsLibrary.filter(
        (entry) => (!cadn || entry.medicineCadn === cadn) && (!tradeName || entry.name === tradeName),
      );
      // for a medicine that the library doesn't know, all manufacturers are offered
      const entries = member === "manufacturer" && (keyword || ofGoods.length === 0) ? goodsLibrary : ofGoods;
      // Several entries can share a name, so the set keeps each once, in the library's order.
      // Entries without the member add nothing.
      const names = [...new Set(entries.flatMap((entry) => entry[member] || []))];
      const hits = names.filter((name) => matches(keyword, withPinyin({ name }))).slice(0, mostHits);
      return ok(c, { hits: hits.map((name) => ({ fields: { [field]: [name] } })) });
    })

    .get("/goods/shebao-codes", (c) => {
      const { keyword, goodsType, goodsSubType } = c.req.query();
      // Types arrive as texts and are compared as numbers; an absent type doesn't filter. The
      // keyword may match the name, its pinyin or the code.
      const entries = insuranceCodes.filter(
        (entry) =>
          (!goodsType || entry.goodsType === Number(goodsType)) &&
          (!goodsSubType || entry.goodsSubType === Number(goodsSubType)) &&
          matches(keyword, withPinyin({ name: entry.medicineCadn }), entry.shebaoCode),
      );
      return ok(c, entries.slice(0, mostHits));
    })
    .get("/goods/shebao-codes/detail", (c) => {
      const entry = found(
        insuranceCodes.find(({ shebaoCode }) => shebaoCode === c.req.query("code")),
        "医保编码不存在",
      );
      const { shebaoCode, shebaoCodeId, medicalFeeGrade, priceLimit: shebaoCodeCurrentPriceLimited } = entry;
      // The client gets the entry's members twice: flat, and as a nested record in which the price
      // limit has another name.
      return ok(c, {
        ...entry,
        shebaoDictInfo: { shebaoCode, shebaoCodeId, medicalFeeGrade, shebaoCodeCurrentPriceLimited },
      });
    })

    .get("/goods/sys/types/:typeId/custom-types", (c) => {
      // A type id that isn't a number becomes NaN, which equals nothing, so the reply is an empty
      // list.
      const types = catalogue.customTypes.filter(({ typeId }) => typeId === Number(c.req.param("typeId")));
      return ok(c, types);
    })

    .get("/goods/:goodsId/distribution", (c) => {
      const goods = chainGoods(world, c, c.req.param("goodsId"));
      // Each clinic gets a row with its own prices and with the counts from its own batches, even
      // if it has none in stock.
      const clinics = people.chainClinics(goods.chainId).map(({ clinicId, name }) => ({
        clinicId,
        clinicName: name,
        ...catalogue.pricesIn(clinicId, goods),
        ...counts(goods, stock.levelOf(stock.batchesOf(goods.id, { clinicId }))),
      }));
      // Rows are worked out for all clinics before the page is cut.
      const { items: rows, total: count, ...range } = page(c, clinics);
      const { id, dismounting, packageUnit, pieceUnit, v2DisableStatus } = goods;
      const about = { id, goodsDispName: nameOf(goods), dismounting, packageUnit, pieceUnit, v2DisableStatus };
      // The status is reduced to a flag: 0 or a missing status gives 0, any other number gives 1.
      return ok(c, { ...about, disable: v2DisableStatus ? 1 : 0, ...range, count, rows });
    });
}
