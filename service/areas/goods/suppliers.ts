/*
 * Serves the supplier calls of a chain: a filtered and paged search, checks by name and by
 * licence, and the creation of a supplier. Each call takes the chain from the session, so the
 * clinics of a chain share one list. Reading needs no further right here, while creation passes
 * `requireStockKeeper` before the body is read.
 */
import { ModuleIdUtils } from "../../../src/user-center/clinic-codes";
import { area, body, ok, page, type ServiceContext, ServiceError } from "../../http";
import { matches } from "../../pinyin";
import { Suppliers } from "../../world/goods/suppliers";
import { holdsModule } from "../../world/people/people";
import type { World } from "../../world/world";

/** Refuses employees who may not change orders or stock. */
export function requireStockKeeper(c: ServiceContext): void {
  const { member } = c.var.session;
  if (!ModuleIdUtils.All_INVENTORY_MODULE_LIST.some((module) => holdsModule(member, module)))
    throw new ServiceError(403, "您没有库存管理的权限");
}

/** The chain's suppliers. */
export function suppliers(world: World) {
  const suppliers = world.store(Suppliers);
  const chainOf = (c: ServiceContext) => c.var.session.clinic.chainId;

  return area()
    .get("/goods/supplier/search", (c) => {
      const { keyword, status, pharmacyType } = c.req.query();
      // A missing or empty filter lets every supplier through. The query holds text, so `status=0`
      // still filters: "0" is truthy and becomes the number 0.
      const all = suppliers
        .of(chainOf(c))
        .filter(
          (supplier) =>
            matches(keyword, supplier) &&
            (!status || supplier.status === Number(status)) &&
            (!pharmacyType || supplier.pharmacyType === Number(pharmacyType)),
        );
      const { items, ...position } = page(c, all, all.length);
      return ok(c, { rows: items, ...position });
    })
    .get("/goods/supplier/check-name", (c) => ok(c, suppliers.named(chainOf(c), c.req.query("name") ?? "")))
    .get("/goods/supplier/check-license", (c) => ok(c, suppliers.licensed(chainOf(c), c.req.query("license") ?? "")))
    .post("/goods/supplier", async (c) => {
      requireStockKeeper(c);
      return ok(c, suppliers.add(chainOf(c), await body(c)));
    });
}
