import { area, ok, type ServiceContext } from "../http";
import { Catalogue, isStocked } from "../world/goods";
import type { World } from "../world/world";
import { purchaseInfo } from "./purchase-info";

/** How much waits for the employee in each area. */
export function home(world: World) {
  const stockWarnings = (c: ServiceContext) => {
    const { clinicId, chainId } = c.var.session.clinic;
    const stocked = world.store(Catalogue).search(chainId, {}).filter(isStocked);
    return stocked.map((goods) => purchaseInfo(world, goods, { clinicId }));
  };

  return area().get("/portal/todos", (c) => {
    const warnings = stockWarnings(c);
    return ok(c, {
      stockWarn: warnings.filter(({ shortageWarnFlag }) => shortageWarnFlag).length,
      expiredWarn: warnings.filter(({ expiredWarnFlag }) => expiredWarnFlag).length,
      profitRatWarn: warnings.filter(({ negativeProfitWarnFlag }) => negativeProfitWarnFlag).length,
    });
  });
}
