/*
 * Serves the catalogue of goods with its types, units and pharmacies, works out prices for members
 * and costs, and saves goods. Reading routes look up goods within the caller's chain and let
 * `GoodsRecords` add the clinic's prices and stock. Both saving routes pass through `archive`,
 * which first cuts the request down to what the employee may change and then checks its content. A
 * change to an existing goods also touches the stock and the prices, so its steps have a fixed
 * order: check everything, repack the batches, save, then let prices follow the latest cost.
 */
import { GoodsType, GoodsTypeId, goodsTypeIds } from "../../../src/data/goods/goods-types";
import { InventoryApiErrorCode } from "../../../src/inventory/data/inventory-codes";
import { ModuleIdUtils } from "../../../src/user-center/clinic-codes";
import { area, body, found, type Json, ok, requiredText, type ServiceContext, ServiceError } from "../../http";
import { feeTypes } from "../../world/clinic/fee-types";
import { Catalogue, type Goods, isStocked, nameOf, piecesIn } from "../../world/goods/goods";
import { withPricesOf } from "../../world/goods/goods-archive";
import { goodsTagTypes, medicineCategories } from "../../world/goods/goods-options";
import { PriceAdjustments } from "../../world/goods/price-adjustments";
import { PriceChanges } from "../../world/goods/price-changes";
import { purchaseInfo } from "../../world/goods/purchase-info";
import { MemberTypes } from "../../world/patients/member-types";
import { holdsModule, People } from "../../world/people/people";
import { Pharmacies } from "../../world/stock/pharmacies";
import { Stock } from "../../world/stock/stock";
import { isDrugstore } from "../../world/stock/stock-checks";
import type { World } from "../../world/world";
import { chainClinicId, chainGoods } from "../clinic/chain-scope";
import { mayAdjustPrices, permissionsOf } from "../people/data-permissions";
import { GoodsRecords, latest } from "./goods-records";

const treatmentUnits = ["次", "部位", "穴位", "贴", "组", "小时"];
/**
 * Only these types get a number of traceable codes below; the others are answered with 0.
 */
const tracedTypes = [GoodsTypeId.medicineWest, GoodsTypeId.medicineChinesePatent];

/** Goods, their types and their prices. */
export function goods(world: World) {
  const catalogue = world.store(Catalogue);
  const stock = world.store(Stock);
  const records = world.store(GoodsRecords);
  const pharmacies = world.store(Pharmacies);
  const memberTypes = world.store(MemberTypes);
  const people = world.store(People);
  const priceChanges = world.store(PriceChanges);
  const adjustments = world.store(PriceAdjustments);

  const clinicOf = (c: ServiceContext, clinicId: unknown) => chainClinicId(world, c, clinicId);
  const goodsOf = (c: ServiceContext, id: string) => chainGoods(world, c, id);

  /**
   * What an employee may change of a goods. Only drugstores need a separate right to create one. Prices have a right of
   * their own.
   */
  const permitted = (c: ServiceContext, record: Json, known?: Goods): Json => {
    const { member, clinic } = c.var.session;
    // Any one of the inventory modules is enough to count as a stock keeper.
    const isStockKeeper = ModuleIdUtils.All_INVENTORY_MODULE_LIST.some((module) => holdsModule(member, module));
    // A new goods needs no further right in a clinic that isn't a drugstore. Changing a known one
    // needs the archive right everywhere.
    const mayEdit = (!known && !isDrugstore(clinic)) || permissionsOf(member).inventory.isCanOperateGoodsArchives;
    if (isStockKeeper && mayEdit) return record;
    // Someone with only the price right isn't refused. The result is the known goods with the
    // request's prices, so a new remark sent along is lost without an error. The reverse case,
    // archives without prices, passes above with the whole record and is judged by
    // `requireAllowed` when the goods is saved.
    if (isStockKeeper && known && mayAdjustPrices(member)) return withPricesOf(record, known);
    throw new ServiceError(403, "您没有修改商品档案的权限");
  };

  // Rights come before content, so an employee who may not save gets the 403 and not a hint about
  // a missing name. The record that comes back may hold less than the request, and callers have to
  // go on with it and not with the body.
  const archive = async (c: ServiceContext, known?: Goods): Promise<Json> => {
    const record = permitted(c, await body(c), known);
    requiredText(nameOf(record), "请填写商品名称");
    if (!record.typeId && !record.type) throw new ServiceError(400, "请选择商品类型");
    // Amounts may arrive as text and are stored as numbers. Those that are missing or null stay as
    // they are, for the price rules to judge.
    for (const name of ["packagePrice", "piecePrice", "pieceNum"]) {
      if (record[name] === undefined || record[name] === null) continue;
      record[name] = Number(record[name]);
      // Written as a negation to catch NaN too: "abc" becomes NaN, for which `< 0` would be false
      // and let it through. 0 is allowed.
      if (!(record[name] >= 0)) throw new ServiceError(400, "价格和数量不能小于0");
    }
    // The keyword search may find more than exact bar codes, hence the second comparison. The
    // goods being saved is left out, or it would clash with its own code. Only goods of the same
    // chain are compared, and an empty code isn't checked.
    const { barCode } = record;
    const { chainId } = c.var.session.clinic;
    const twin =
      barCode &&
      catalogue
        .search(chainId, { keyword: barCode })
        .find((goods) => goods.barCode === barCode && goods.id !== known?.id);
    if (twin) throw new ServiceError(400, `条形码已被“${nameOf(twin)}”使用`);
    return record;
  };

  /** The types of goods that are kept in stock, with the clinic's own subtypes. */
  const classification = (c: ServiceContext) =>
    goodsTypeIds
      .filter((entry) => entry.subType !== 0 && isStocked(entry))
      .map(({ id, label, type, subType, cMSpec }) => ({
        id,
        name: label,
        goodsType: type,
        goodsSubType: subType,
        goodsCMSpec: cMSpec,
        isLeaf: true,
        ...(c.req.query("needCustomType") === "1" && {
          customTypes: catalogue.customTypes.filter(({ typeId }) => typeId === id),
        }),
      }));

  // `/goods/:goodsId` would match paths such as `/goods/pharmacy` as well, so the routes with
  // fixed names stand before it.
  return area()
    .get("/goods/sys/types", (c) => ok(c, { list: classification(c) }))
    .get("/goods/sys/types/with-stock", (c) => {
      const { clinicId, chainId } = c.var.session.clinic;
      // Counts the goods of a type that have a batch in this clinic, not their packages. Types
      // that come to 0 are left out of the answer.
      const types = classification(c).map((type) => {
        const items = catalogue.search(chainId, { typeIds: [type.id] });
        return { ...type, count: items.filter(({ id }) => stock.batchesOf(id, { clinicId }).length > 0).length };
      });
      return ok(c, { list: types.filter(({ count }) => count > 0) });
    })
    .get("/goods/medicine-categories", (c) => ok(c, medicineCategories[Number(c.req.query("type") ?? 1)] ?? []))
    .get("/goods/tag-types", (c) => ok(c, goodsTagTypes))
    .get("/goods/custom-unit/3", (c) => ok(c, { rows: treatmentUnits.map((name) => ({ id: name, name })) }))
    .get("/goods/fee-types", (c) => {
      // Scopes are bits, so a fee type can belong to several: a `scopeId` of 6 is found with scope
      // 2 or 4 but not with 1. Scope 0 or none finds all.
      const scope = Number(c.req.query("scopeId") ?? 0);
      return ok(c, { rows: feeTypes.filter(({ scopeId }) => !scope || scopeId & scope) });
    })

    .get("/goods/pharmacy", (c) => ok(c, { rows: pharmacies.stockedBy(c.var.session.clinic.clinicId) }))
    .get("/goods/pharmacy/find-clinics-by-pharmacy-type", (c) => {
      const type = Number(c.req.query("pharmacyType") ?? 0);
      // Each clinic is given only its pharmacies of the wanted type, and clinics left without any
      // are dropped afterwards.
      const rows = people.chainClinics(c.var.session.clinic.chainId).map((clinic) => ({
        ...clinic,
        id: clinic.clinicId,
        pharmacyList: pharmacies.stockedBy(clinic.clinicId).filter((pharmacy) => pharmacy.type === type),
      }));
      return ok(c, { rows: rows.filter(({ pharmacyList }) => pharmacyList.length > 0) });
    })

    .get("/goods/query/exam-treat", (c) => {
      const clinicId = clinicOf(c, c.req.query("clinicId"));
      const items = catalogue.search(c.var.session.clinic.chainId, {
        types: [GoodsType.examination, GoodsType.treatment],
      });
      const rows = items.map((item) => records.goods(clinicId, item));
      // Everything is answered as a single page, so the limit is the number of rows.
      return ok(c, { rows, offset: 0, limit: rows.length, total: rows.length });
    })
    .post("/goods/find-medicines-by-name", async (c) => {
      const { list = [], typeId, pharmacyNo } = await body(c);
      const { clinicId, chainId } = c.var.session.clinic;
      const medicines = catalogue.search(chainId, { types: [GoodsType.medicine], typeIds: typeId ? [typeId] : [] });
      // Each line gets an answer, found or not, with its `keyId` to match it by. `resultType` is 0
      // and `goods` is undefined where nothing fits.
      const answers = list.map(({ keyId, goodsId, medicineCadn, cMSpec }: Json) => {
        // herbs exist as pieces and as granules: the request's type decides, otherwise the line's
        const ofSpec = medicines.filter((medicine) => typeId || !cMSpec || medicine.cMSpec === cMSpec);
        // The id wins over the name. If it is missing, unknown or of another specification, a
        // goods with exactly the same name is taken.
        const item =
          ofSpec.find(({ id }) => id === goodsId) ?? ofSpec.find((medicine) => nameOf(medicine) === medicineCadn);
        const record = item && records.goods(clinicId, item, pharmacyNo);
        return { keyId, medicineCadn, resultType: item ? 1 : 0, goods: record };
      });
      return ok(c, { list: answers });
    })
    .post("/goods/biz-extensions", async (c) => {
      const { goodsIds = [] } = await body(c);
      const list = goodsIds.map((id: string) => ({ goodsId: id, bizExtensions: goodsOf(c, id).bizExtensions ?? {} }));
      return ok(c, { list });
    })
    .post("/goods/calculate/traceable-code-count", async (c) => {
      const { list = [] } = await body(c);
      return ok(c, {
        list: list.map((line: Json) => {
          const item = goodsOf(c, line.goodsId);
          // An opened package counts as a whole one, since its code is needed too: 30 pieces at 24
          // to a package make 1.25, so 2 codes.
          const packages = Math.ceil(piecesIn(item, line) / item.pieceNum);
          return {
            keyId: line.keyId,
            goodsId: item.id,
            traceableCodeNum: tracedTypes.includes(item.typeId) ? packages : 0,
            pieceNum: item.pieceNum,
            list: line.noList,
          };
        }),
      });
    })

    .post("/goods/calculate-goods-member-price", async (c) => {
      const { clinicId, chainId } = c.var.session.clinic;
      const { list = [] } = await body(c);
      const prices = list.map((query: Json) => {
        // Looked up only among the chain's own member types, so one of another chain fails like
        // one that doesn't exist.
        const level = memberTypes.of(chainId).find(({ id }) => id === query.memberTypeId);
        return records.memberPrice(clinicId, goodsOf(c, query.goodsId), found(level, "会员类型不存在"));
      });
      return ok(c, { list: prices });
    })
    .post("/goods/calculate-goods-type-member-price", async (c) => {
      const { memberTypeId, goodsType } = await body(c);
      return ok(c, { discountValue: memberTypes.discountOn(memberTypeId, goodsType) });
    })
    .get("/goods/prices/tips-items/:itemId", (c) => {
      const adjustment = found(adjustments.find(c.req.param("itemId")), "调价单不存在");
      // The record of the goods takes the place of its id in the answer.
      const { itemId: _, goodsId, ...members } = adjustment;
      return ok(c, { ...members, goods: records.goods(c.var.session.clinic.clinicId, goodsOf(c, goodsId)) });
    })

    .get("/goods/:goodsId/stocks/maxcost", (c) => {
      const { clinic } = c.var.session;
      const item = goodsOf(c, c.req.param("goodsId"));
      // the head office sets the price for all its clinics, so it gets the highest cost among them
      const room = clinic.clinicId === clinic.chainId ? {} : { clinicId: clinic.clinicId };
      // Sorted from the highest cost down, so the first batch is the dearest. Its own clinic is
      // named, which for the head office may be any of the chain.
      const [dearest] = stock.batchesOf(item.id, room).sort((a, b) => b.packageCostPrice - a.packageCostPrice);
      // Without a batch there's no cost to show, and the client gets an empty object instead of an
      // error.
      if (!dearest) return ok(c, {});
      const { packageCostPrice, clinicId } = dearest;
      return ok(c, { packageCostPrice, clinicName: people.clinic(clinicId)?.name });
    })
    .get("/goods/:goodsId/purchase-warn-info", (c) => {
      const item = goodsOf(c, c.req.param("goodsId"));
      const { clinicId, pharmacyNo } = c.req.query();
      // An empty clinic id stands for the whole chain, while a missing one is left to `clinicOf`.
      const room = {
        clinicId: clinicId === "" ? undefined : clinicOf(c, clinicId),
        pharmacyNo: pharmacyNo ? Number(pharmacyNo) : undefined,
      };
      return ok(c, purchaseInfo(world, item, room));
    })

    .post("/goods", async (c) => {
      // The scene belongs to the request and not to the goods, so it is taken out before saving.
      const { createGoodsScene, ...record } = await archive(c);
      // There's no earlier price to compare a new goods with, so only the range of the markup is
      // checked here and not the right to change it.
      priceChanges.requireMarkupInRange(record);
      const { clinic } = c.var.session;
      return ok(c, records.goods(clinic.clinicId, catalogue.save(clinic, record)));
    })
    .put("/goods/:goodsId", async (c) => {
      const known = goodsOf(c, c.req.param("goodsId"));
      const record = await archive(c, known);
      const { clinic, member } = c.var.session;
      // This and the question about the package have to come before the first write. A refused
      // save then leaves the batches and the catalogue as they were.
      priceChanges.requireAllowed(clinic, mayAdjustPrices(member), known, record);
      // A missing size or 0 counts as 1, so the repacking below gets a usable number of pieces.
      const pieceNum = Number(record.pieceNum) || 1;
      // Batches of all clinics, not only the caller's, because the package is the same throughout
      // the chain.
      const batches = stock.batchesOf(known.id);
      const isRepacked =
        pieceNum !== known.pieceNum || record.packageUnit !== known.packageUnit || record.pieceUnit !== known.pieceUnit;
      // The first attempt is turned down with the clinics concerned and both versions of the
      // goods, so that the client can ask the user. It then sends the same record again with
      // `force`. Without stock there is nothing to ask.
      if (isRepacked && batches.length > 0 && !record.force) {
        const clinics = [...new Set(batches.map(({ clinicId }) => clinicId))].map((id) => people.clinic(id));
        const detail = { clinics, oldInfo: known, newInfo: record };
        throw new ServiceError(400, "商品规格变更将影响现有库存", InventoryApiErrorCode.goodsSpecChanged, detail);
      }
      // Needs the old size from `known`, so it runs before the catalogue takes over the new one.
      if (isRepacked) stock.repack(known.id, known.pieceNum, pieceNum);
      const saved = catalogue.save(clinic, record, known.id);
      // Includes used-up batches, so a markup price still follows the last cost after the stock is
      // gone. With a cost of 10 and a markup of 50% the price becomes 15, whatever price was sent.
      // A goods that never had a batch keeps the saved prices.
      const cost = latest(stock.everyBatchOf(known.id))?.packageCostPrice;
      if (cost !== undefined) catalogue.followCost(saved, cost);
      return ok(c, records.goods(clinic.clinicId, saved));
    })
    .get("/goods/:goodsId", (c) => {
      const item = goodsOf(c, c.req.param("goodsId"));
      // Query values are text, so a `pharmacyNo` of "0" passes the check below as a real number,
      // and only an empty or missing one leaves the choice to the records.
      const { clinicId, pharmacyNo, withMemberTypeInfo } = c.req.query();
      const clinic = clinicOf(c, clinicId);
      // The prices for members are worked out only on request. If there are no member types,
      // `multiPriceList` is left out altogether and isn't sent as an empty list.
      const levels = withMemberTypeInfo === "1" ? memberTypes.of(item.chainId) : [];
      return ok(c, {
        ...records.goods(clinic, item, pharmacyNo ? Number(pharmacyNo) : undefined),
        priceAdjustItemId: adjustments.pendingFor(item.id)?.itemId,
        ...(levels.length > 0 && { multiPriceList: levels.map((level) => records.memberPrice(clinic, item, level)) }),
      });
    });
}
