/*
 * Makes a refund depend on an approval if the clinic's settings ask for one and there are
 * employees who can give it.
 */
import { EmployeeBusType } from "../../../src/user-center/business-auth";
import { Properties } from "../clinic/properties";
import { Approvals } from "../people/approvals";
import type { Clinic, Member } from "../people/people";
import type { World } from "../world";
import type { ChargeSheet } from "./charge-sheets";

/** The employees who can approve refunds; none if the clinic needs no approval. */
export function refundApprovers(world: World, { clinicId }: Clinic): Member[] {
  const isNeeded = !!world.store(Properties).read("clinic", clinicId, "chargeConfig.refundCheckSwitch");
  return isNeeded ? world.store(Approvals).approversOf(clinicId) : [];
}

export function requireRefundConsent(world: World, { id, clinic }: ChargeSheet, accessToken: string | undefined): void {
  if (refundApprovers(world, clinic).length === 0) return;
  // Ties the approval to refunding this very sheet, by the kind of business and the sheet's id.
  const scene = { businessType: EmployeeBusType.chargeRefund, businessId: id };
  // The result isn't used, so a refusal has to come as an exception.
  world.store(Approvals).redeem(accessToken, scene, clinic.clinicId);
}
