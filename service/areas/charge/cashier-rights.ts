import { ChargeSourceFormType } from "../../../src/charge/data/charge-codes";
import { ModuleIds } from "../../../src/user-center/clinic-codes";
import { type Json, type ServiceContext, ServiceError } from "../../http";
import { holdsModule } from "../../world/people/people";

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

const billers = [
  ...cashiers,
  ModuleIds.MODULE_ID_OUTPATIENT,
  ModuleIds.hospitalOutpatientStation,
  ModuleIds.MODULE_ID_NURSE_STATION,
];

/** For asking a patient to pay: doctors and nurses send the bills of what they have ordered. */
export function requireBiller(c: ServiceContext): void {
  if (!billers.some((module) => holdsModule(c.var.session.member, module)))
    throw new ServiceError(403, "您没有推送账单的权限");
}
