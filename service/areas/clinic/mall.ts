/*
 * Answers the supplies mall's requests from the example data. The route for warned goods finds the
 * clinic by the request's token, filters the chain's catalogue by one warning flag, takes a page
 * of the result and makes up an offer for each goods. The other two routes answer without data.
 */
import { multiply } from "../../../src/data/goods/quantities";
import { area, ok, page, tokenOf } from "../../http";
import { Catalogue, isStocked } from "../../world/goods/goods";
import { purchaseInfo } from "../../world/goods/purchase-info";
import { Sessions } from "../../world/people/sessions";
import type { World } from "../../world/world";

/** The member of a goods that tells whether it has the warning, by the warning's number. */
const warnings = {
  1: "shortageWarnFlag",
  3: "expiredWarnFlag",
  4: "negativeProfitWarnFlag",
} as const;

/** The supplies mall, which in reality runs on a host of its own. The examples have no orders there. */
export const mall = (world: World) =>
  area()
    .get("/api/mall/orders/getLastOrderDetail", (c) => ok(c, null))
    .get("/api/mall/goods/sku/recommend/goods-warn/:warnType", (c) => {
      const { clinic } = world.store(Sessions).require(tokenOf(c));
      // A session without a clinic gets an empty list, not an error.
      if (!clinic) return ok(c, { rows: [], total: 0 });
      const { clinicId, chainId } = clinic;
      // A number without a warning, such as 2, gives undefined, and the filter below then drops
      // every goods.
      const flag = warnings[Number(c.req.param("warnType")) as keyof typeof warnings];
      // Empty parts must go before Number, which would turn them into type 0: "12,,15" gives 12
      // and 15.
      const typeIds = (c.req.query("typeId") ?? "").split(",").filter(Boolean).map(Number);
      // When the clinic is the chain itself, the warnings aren't narrowed to one clinic.
      const room = clinicId === chainId ? {} : { clinicId };
      const warned = world
        .store(Catalogue)
        .search(chainId, { typeIds })
        .filter((goods) => isStocked(goods) && flag && purchaseInfo(world, goods, room)[flag]);
      const { items, total } = page(c, warned);
      const rows = items.map((goods) => {
        const name = goods.medicineCadn || goods.name;
        const price = goods.packagePrice ?? goods.piecePrice;
        const offer = {
          id: `sku-${goods.id}`,
          name,
          price: multiply(price, 0.5),
          unit: goods.packageUnit || goods.pieceUnit,
          discountText: goods.packageUnit ? `满10${goods.packageUnit}享9.5折` : undefined,
        };
        // Goods without a price, or with a price of 0, stay in the list but have nothing to buy.
        return { goodsId: goods.id, name, manufacturer: goods.manufacturer, skuList: price ? [offer] : [] };
      });
      return ok(c, { rows, total });
    })
    .post("/api/report", (c) => ok(c));
