import { ChargeSourceFormType } from "../../../src/charge/data/charge-codes";
import type { Json, ServiceContext } from "../../http";
import { cashiers, doctors, frontDesk, nurses, requireOneOf } from "../../rights";

/** Whether forms charge for a registration, and for nothing else. */
export const isRegistrationFee = (forms: readonly Json[]): boolean =>
  forms.length > 0 && forms.every(({ sourceFormType }) => sourceFormType === ChargeSourceFormType.registration);

/**
 * Refuses employees who may not take or return money. The front desk may do so for registration fees, if `forms` holds
 * nothing else.
 */
export function requireCashier(c: ServiceContext, forms: readonly Json[] = []): void {
  requireOneOf(c, isRegistrationFee(forms) ? [...cashiers, ...frontDesk] : cashiers, "您没有收费的权限");
}

/**
 * Refuses employees who may not ask a patient to pay. Doctors and nurses may: they send bills for what they ordered.
 */
export function requireBiller(c: ServiceContext): void {
  requireOneOf(c, [...cashiers, ...doctors, ...nurses], "您没有推送账单的权限");
}
