import { found, type ServiceContext, ServiceError } from "../../http";
import { Catalogue, type Goods } from "../../world/goods/goods";
import { People } from "../../world/people/people";
import type { World } from "../../world/world";

// Checks that a request only names things of its own chain.

/** The id of the clinic that a request names, or of the employee's own clinic if it names none. */
export function chainClinicId(world: World, c: ServiceContext, clinicId: unknown): string {
  const { clinic } = c.var.session;
  if (!clinicId) return clinic.clinicId;
  const named = world.store(People).clinic(String(clinicId));
  if (named?.chainId !== clinic.chainId) throw new ServiceError(403, "不能查看其他连锁的数据");
  return named.clinicId;
}

export function chainGoods(world: World, c: ServiceContext, id: string): Goods {
  const goods = world.store(Catalogue).find(id);
  return found(goods?.chainId === c.var.session.clinic.chainId ? goods : undefined, "商品不存在或已被删除");
}
