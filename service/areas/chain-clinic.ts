import { type ServiceContext, ServiceError } from "../http";
import { People } from "../world/people";
import type { World } from "../world/world";

/** The clinic that a request names, if it belongs to the same chain; without one the clinic that asks. */
export function chainClinicId(world: World, c: ServiceContext, clinicId: unknown): string {
  const { clinic } = c.var.session;
  if (!clinicId) return clinic.clinicId;
  const named = world.store(People).clinic(String(clinicId));
  if (named?.chainId !== clinic.chainId) throw new ServiceError(403, "不能查看其他连锁的数据");
  return named.clinicId;
}
