import type { ChargeInvoiceDetailData } from "./charge-records";

/** The member whose card a sheet uses. */
export class SelectMemberInfo {
  id?: string | undefined;
  mobile?: string | undefined;
  /** the name of the level */
  memberType?: string | undefined;

  /** Sets the member for the next calculation. Without an id, no card is used. Another member has other points. */
  static updateChargeDetail(chargeSheet: ChargeInvoiceDetailData, { id, memberType }: SelectMemberInfo): void {
    if (!id || id !== chargeSheet.memberId) {
      chargeSheet.patientPointsInfo = undefined;
      chargeSheet.patientPointDeductProductPromotions = undefined;
    }
    Object.assign(chargeSheet, { memberId: id, useMemberFlag: id ? 1 : undefined, memberType__: memberType });
  }
}
