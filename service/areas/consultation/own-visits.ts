import { type ServiceContext, ServiceError } from "../../http";
import type { Clinic } from "../../world/people/people";

export const isOfClinic = (c: ServiceContext, { clinic }: { clinic: Clinic }): boolean =>
  clinic.clinicId === c.var.session.clinic.clinicId;

/** Refuses changes to another clinic's visit. The chain's other clinics may only read it. */
export function requireOwnVisit(c: ServiceContext, visit: { clinic: Clinic }): void {
  if (isOfClinic(c, visit)) return;
  const { shortName, name } = visit.clinic;
  throw new ServiceError(403, `这是${shortName || name}的就诊单，请切换门店后修改`);
}
