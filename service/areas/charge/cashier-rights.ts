import { ChargeSourceFormType } from "../../../src/charge/data/charge-codes";
import type { Json, ServiceContext } from "../../http";
import { cashiers, doctors, frontDesk, nurses, requireOneOf } from "../../rights";

/** Whether forms charge for a registration, and for nothing else. */
export const isRegistrationFee = (forms: readonly Json[]): boolean =>
  forms.length > 0 && forms.every(({ sourceFormType }) => sourceFormType === ChargeSourceFormType.registration);

/** For what moves money. `forms`: what the money is for; the front desk takes and returns registration fees, too. */
export function requireCashier(c: ServiceContext, forms: readonly Json[] = []): void {
  requireOneOf(c, isRegistrationFee(forms) ? [...cashiers, ...frontDesk] : cashiers, "您没有收费的权限");
}

/** For asking a patient to pay: doctors and nurses send the bills of what they have ordered. */
export function requireBiller(c: ServiceContext): void {
  requireOneOf(c, [...cashiers, ...doctors, ...nurses], "您没有推送账单的权限");
}
