/*
 * Applies what lowers the price of a whole bill, from a bargained total to promotions, member
 * cards and deducted services. The handlers first write the choice into the sheet and then report
 * it with `pricesChanged`. Bargaining differs: its page answers with a sheet that takes the place
 * of the current one.
 */
import { actionEvent } from "@/bloc/bloc";
import { SelectMemberInfo } from "../../data/select-member-info";
import { updatePromotions } from "../../utils/promotion-choices";
import type { OpenBill } from "./open-bill";
import * as events from "./sheet-events";
import { sheetPages as pages } from "./sheet-pages";

/** What may lower the price of the whole bill. */
export class BillOffers {
  constructor(private readonly bill: OpenBill) {}

  @actionEvent(events._EventSingleBargainTap)
  async bargain(): Promise<void> {
    const { bill } = this;
    const { sheet } = bill;
    const bargained = await pages.bargain(sheet);
    // the sheet may have been loaded again meanwhile
    if (!bargained || sheet !== bill.sheet) return;
    // From here on the local `sheet` may be a former one and must not be written to.
    bill.state.detailData = bargained;
    bill.pricesChanged(false);
  }

  @actionEvent(events._EventCancelAdjustmentFee)
  async cancelBargain(): Promise<void> {
    const { chargeSheetSummary } = this.bill.sheet;
    // Without a summary there is no adjustment to reset, but the prices are still reported as
    // changed.
    if (chargeSheetSummary) chargeSheetSummary.draftAdjustmentFee = 0;
    this.bill.pricesChanged();
  }

  @actionEvent(events._EventUpdatePromotions)
  async choosePromotions({ choice }: events._EventUpdatePromotions): Promise<void> {
    updatePromotions(this.bill.sheet, choice);
    this.bill.pricesChanged();
  }

  @actionEvent(events._EventUpdateMemberCard)
  async chooseMember({ member }: events._EventUpdateMemberCard): Promise<void> {
    SelectMemberInfo.updateChargeDetail(this.bill.sheet, member);
    this.bill.pricesChanged();
  }

  @actionEvent(events._EventUpdateServiceDeductCollect)
  async chooseServices({ serviceDeductPromotion }: events._EventUpdateServiceDeductCollect): Promise<void> {
    const { patientCardPromotions, patientPointDeductProductPromotions } = serviceDeductPromotion;
    // Both fields are overwritten together. One that the choice leaves undefined also clears what
    // the sheet had.
    Object.assign(this.bill.sheet, { patientCardPromotions, patientPointDeductProductPromotions });
    this.bill.pricesChanged();
  }
}
