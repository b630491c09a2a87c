/*
 * Answers one call with six counts: three of orders and requisitions that the stores work out for
 * the session's clinic, and three of goods with a warning. The goods are assessed once, and the
 * three warning counts filter that same list, so goods that are both short and close to expiry
 * count in each.
 */
import { area, ok, type ServiceContext } from "../http";
import { Catalogue, isStocked } from "../world/goods";
import { Requisitions } from "../world/requisitions";
import { StockInOrders } from "../world/stock-in-orders";
import { StockOutOrders } from "../world/stock-out-orders";
import type { World } from "../world/world";
import { purchaseInfo } from "./purchase-info";

/** How much waits for the employee in each area. */
export function home(world: World) {
  const stockWarnings = (c: ServiceContext) => {
    const { clinicId, chainId } = c.var.session.clinic;
    // The empty query sets no condition, so this covers the chain's catalogue, of which only goods
    // that `isStocked` accepts are assessed.
    const stocked = world.store(Catalogue).search(chainId, {}).filter(isStocked);
    // a head office watches over its whole chain
    return stocked.map((goods) => purchaseInfo(world, goods, clinicId === chainId ? {} : { clinicId }));
  };

  return area().get("/portal/todos", (c) => {
    const warnings = stockWarnings(c);
    const { clinic } = c.var.session;
    return ok(c, {
      stockOut: world.store(StockOutOrders).todoCount(clinic),
      stockIn: world.store(StockInOrders).todoCount(clinic),
      stockReception: world.store(Requisitions).todoCount(clinic),
      stockWarn: warnings.filter(({ shortageWarnFlag }) => shortageWarnFlag).length,
      expiredWarn: warnings.filter(({ expiredWarnFlag }) => expiredWarnFlag).length,
      profitRatWarn: warnings.filter(({ negativeProfitWarnFlag }) => negativeProfitWarnFlag).length,
    });
  });
}
