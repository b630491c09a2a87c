import type { ChargeInvoiceDetailData } from "../data/charge-records";

/** The member whose card a sheet uses. */
export class SelectMemberInfo {
  id?: string | undefined;
  mobile?: string | undefined;
  /** the name of the level */
  memberType?: string | undefined;

  /** For the next calculation. */
  static updateChargeDetail(chargeSheet: ChargeInvoiceDetailData, { id }: SelectMemberInfo): void {
    Object.assign(chargeSheet, { memberId: id });
  }
}
