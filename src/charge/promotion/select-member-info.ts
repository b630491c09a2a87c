import type { ChargeInvoiceDetailData } from "../data/charge-records";

/** The member whose card a sheet uses. */
export class SelectMemberInfo {
  id?: string | undefined;
  mobile?: string | undefined;
  /** the name of the level */
  memberType?: string | undefined;

  /** For the next calculation. The sheet may have been priced without any card before. */
  static updateChargeDetail(chargeSheet: ChargeInvoiceDetailData, { id, memberType }: SelectMemberInfo): void {
    Object.assign(chargeSheet, { memberId: id, useMemberFlag: id ? 1 : undefined, memberType__: memberType });
  }
}
