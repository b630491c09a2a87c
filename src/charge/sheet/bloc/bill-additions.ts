/*
 * Lets the cashier put goods on an open bill and look at the patient's history. If the picked
 * goods already have an editable line that was added here, that line gets the focus. Otherwise
 * they are inserted into the sheet, the bill is told that its lines changed, and the line that
 * results gets the focus.
 */
import { actionEvent } from "@/bloc/bloc";
import { DirectChargeMedicineAddInfo } from "../../data/picked-goods";
import { addMedicinesToChargeInvoice } from "../../utils/sheet-goods";
import type { OpenBill } from "./open-bill";
import * as events from "./sheet-events";
import { sheetPages as pages } from "./sheet-pages";

/** What the cashier adds to a doctor's bill. On a sale he enters all lines himself: `SaleLines`. */
export class BillAdditions {
  constructor(private readonly bill: OpenBill) {}

  @actionEvent(events._EventAddNewChargeItem)
  async add(): Promise<void> {
    const { bill } = this;
    const goods = await pages.addItem({ showCategorySearchNavi: true });
    if (!goods) return;
    const { sheet } = bill;
    const added = sheet.chargeForms?.flatMap(({ chargeFormItems = [] }) => chargeFormItems) ?? [];
    // A line without `localAdd` does not match even for the same product, so the goods go on to
    // the insertion below.
    const known = added.find((item) => item.localAdd && bill.state.canEditItem(item) && item.productId === goods.id);
    if (known) return bill.focusOn(known);
    const medicines = new DirectChargeMedicineAddInfo();
    medicines.goods.push(goods);
    addMedicinesToChargeInvoice({ detailData: sheet, departmentId: sheet.departmentId, medicines });
    bill.linesChanged();
    // Read again, because `added` was collected before the insertion.
    const item = sheet.chargeForms
      ?.flatMap(({ chargeFormItems = [] }) => chargeFormItems)
      .findLast(({ localAdd, productId }) => localAdd && productId === goods.id);
    if (item) bill.focusOn(item);
  }

  @actionEvent(events._EventShowHistory)
  async viewHistory(): Promise<void> {
    await pages.history({ patient: this.bill.sheet.patient!, viewOnly: true });
  }
}
