import { area, ok, type ServiceContext } from "../http";
import { Catalogue, isStocked } from "../world/goods";
import { StockInOrders } from "../world/stock-in-orders";
import type { World } from "../world/world";
import { purchaseInfo } from "./purchase-info";

/** How much waits for the employee in each area. */
export function home(world: World) {
  const stockWarnings = (c: ServiceContext) => {
    const { clinicId, chainId } = c.var.session.clinic;
    const stocked = world.store(Catalogue).search(chainId, {}).filter(isStocked);
    // a head office watches over its whole chain
    return stocked.map((goods) => purchaseInfo(world, goods, clinicId === chainId ? {} : { clinicId }));
  };

  return area().get("/portal/todos", (c) => {
    const warnings = stockWarnings(c);
    const { clinic } = c.var.session;
    const stockIn = world.store(StockInOrders);
    return ok(c, {
      stockIn: stockIn.of(clinic).filter((order) => stockIn.isWaitingFor(clinic, order)).length,
      stockWarn: warnings.filter(({ shortageWarnFlag }) => shortageWarnFlag).length,
      expiredWarn: warnings.filter(({ expiredWarnFlag }) => expiredWarnFlag).length,
      profitRatWarn: warnings.filter(({ negativeProfitWarnFlag }) => negativeProfitWarnFlag).length,
    });
  });
}
