import { ChargeSourceFormType } from "../../src/charge/data/charge-codes";
import { ModuleIds } from "../../src/user-center/clinic-codes";
import { type Json, type ServiceContext, ServiceError } from "../http";
import { holdsModule } from "../world/people";

const cashiers = [ModuleIds.MODULE_ID_CHARGE, ModuleIds.hospitalChargeStation];

/** Whether forms charge for a registration, and for nothing else. */
export const isRegistrationFee = (forms: readonly Json[]): boolean =>
  forms.length > 0 && forms.every(({ sourceFormType }) => sourceFormType === ChargeSourceFormType.registration);

/** For what moves money. `forms`: what the money is for; the front desk takes and returns registration fees, too. */
export function requireCashier(c: ServiceContext, forms: readonly Json[] = []): void {
  const modules = isRegistrationFee(forms) ? [...cashiers, ModuleIds.MODULE_ID_REGISTER] : cashiers;
  if (!modules.some((module) => holdsModule(c.var.session.member, module)))
    throw new ServiceError(403, "您没有收费的权限");
}
