import type { ChargeInvoiceDetailData } from "./charge-records";

/** The member whose card a sheet uses. */
export class SelectMemberInfo {
  id?: string | undefined;
  mobile?: string | undefined;
  /** the name of the level */
  memberType?: string | undefined;

  /** Sets the member for the next calculation. Without an id, no card is used. */
  static updateChargeDetail(chargeSheet: ChargeInvoiceDetailData, { id, memberType }: SelectMemberInfo): void {
    Object.assign(chargeSheet, { memberId: id, useMemberFlag: id ? 1 : undefined, memberType__: memberType });
  }
}
