/*
 * Builds the hint that a pharmacy step must be undone before a refund.
 */
import { RefundRestrictionStatus } from "../charge-codes";

/** The names of these steps in the pharmacy. */
export const restrictingSteps: Record<RefundRestrictionStatus, string> = {
  [RefundRestrictionStatus.drugs]: "发药",
  [RefundRestrictionStatus.audit]: "审核",
  [RefundRestrictionStatus.deployment]: "调配",
};

export function restrictionHint(status: RefundRestrictionStatus): string {
  const step = restrictingSteps[status];
  // The step's name appears twice: drugs gives 处方已发药 and then 撤销发药.
  return `处方已${step}，若需退费请先至药房撤销${step}`;
}
