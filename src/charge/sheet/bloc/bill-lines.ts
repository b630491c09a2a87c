/*
 * Changes the lines that a bill already has: selection, amounts, doses, remarks, pharmacy and
 * price. The handlers alter the line or form in place and then tell the bill what kind of change
 * it was, through `linesChanged`, `pricesChanged`, `changed` or `update`. Where a question comes
 * first, a refusal returns before anything is altered. Both price handlers end in `expectPrice`,
 * so that a line carries one wish at a time.
 */
import { session } from "@/base-business/session";
import { openLate } from "@/base-ui/toast/load-to-open";
import { actionEvent } from "@/bloc/bloc";
import type { ChargeFormItem } from "../../data/charge-records";
import { changeAmount } from "../../data/charge-rules";
import { ChargeItemModifyUtils } from "../../utils/charge-item-modify-utils";
import { refreshUsageDays } from "../../utils/herbal-forms";
import { askLinePharmacy, askLineRemark, remarkFieldOf } from "../../utils/line-questions";
import { setDoseCount } from "../../utils/processing";
import type { OpenBill } from "./open-bill";
import * as events from "./sheet-events";
import { handleBatchInfo, removeItems, removeZeroCountItems } from "./sheet-rules";
import { isSelected } from "./sheet-state";

/** The lines that are there: which of them are charged, how much of each, and at what price. */
export class BillLines {
  constructor(private readonly bill: OpenBill) {}

  @actionEvent(events._EventToggleChargeItem)
  async toggle({ chargeForm, chargeFormItem }: events._EventToggleChargeItem): Promise<void> {
    const items = chargeFormItem ? [chargeFormItem] : (chargeForm.chargeFormItems ?? []);
    const changeable = items.filter((item) => this.bill.state.canToggleItem(item));
    // One selected line is enough to make the tap deselect. Of three lines with one selected, the
    // first tap clears all three and the next selects all three. Without changeable lines this is
    // true, so no question is asked and nothing is announced.
    const checked = !changeable.some(isSelected);
    if (!checked && !(await ChargeItemModifyUtils.checkDeleteChargeItems(changeable, [], undefined, "是否确认退单")))
      return;
    for (const item of changeable) item.checked = checked;
    if (changeable.length > 0) this.bill.linesChanged();
  }

  @actionEvent(events._EventMedicineCountChange)
  async changeAmount({ formItem, unitCount = 0, unit }: events._EventMedicineCountChange): Promise<void> {
    // The unit is left out if the event has none, so `changeAmount` does not get an explicit
    // undefined for it. A missing count is taken as 0.
    changeAmount(formItem, { ...this.bill.countsOf(formItem, unitCount), ...(unit && { unit }) });
    this.bill.linesChanged();
  }

  @actionEvent(events._EventChangeDosageCount)
  async changeDoses({ chargeForm, dosageCount }: events._EventChangeDosageCount): Promise<void> {
    // Works on the form that the bill answers for the one in the event, and does nothing if there
    // is none.
    const form = this.bill.formNow(chargeForm);
    if (!form) return;
    setDoseCount(this.bill.sheet, form, dosageCount);
    // Follows the new dose count, so that the refresh reads the form as it now is.
    refreshUsageDays(form);
    this.bill.linesChanged();
  }

  /** Removes the line that was edited before if it has no amount. */
  @actionEvent(events._EventChangeFocusMedicineItem)
  async changeFocus({ formItem, focus }: events._EventChangeFocusMedicineItem): Promise<void> {
    const { sheet, state } = this.bill;
    const isFocused = state.focusMedicineItem === formItem;
    // Ignores events that change nothing. If line B has the focus and A reports late that it lost
    // it, both sides are false and B keeps the focus.
    if (focus === isFocused) return;
    state.focusMedicineItem = focus ? formItem : undefined;
    // Looks through the whole sheet, not just at the line that was left. A plain redraw is enough
    // when nothing was removed.
    if (removeZeroCountItems(sheet)) this.bill.linesChanged();
    else this.bill.update();
  }

  @actionEvent(events._EventDeleteMedicine)
  async delete({ formItem }: events._EventDeleteMedicine): Promise<void> {
    if (!(await ChargeItemModifyUtils.checkDeleteChargeItems([formItem]))) return;
    // Read after the question, because the sheet may have been replaced while it was open. Lines
    // are compared as objects, so a sheet loaded anew loses none.
    const { sheet, state } = this.bill;
    if (state.focusMedicineItem === formItem) state.focusMedicineItem = undefined;
    removeItems(sheet, (item) => item === formItem);
    this.bill.linesChanged();
  }

  @actionEvent(events._EventUpdateRemark)
  async changeRemark({ formItem }: events._EventUpdateRemark): Promise<void> {
    if (await askLineRemark(this.bill.sheet, formItem)) this.bill.changed();
  }

  @actionEvent(events._EventDeleteRemark)
  async deleteRemark({ formItem }: events._EventDeleteRemark): Promise<void> {
    formItem[remarkFieldOf(this.bill.sheet, formItem)] = "";
    this.bill.changed();
  }

  @actionEvent(events._EventChangePharmacyType)
  async changePharmacy({ formItem }: events._EventChangePharmacyType): Promise<void> {
    // the price may depend on that pharmacy's batches
    if (await askLinePharmacy(this.bill.sheet, formItem)) this.bill.pricesChanged();
  }

  @actionEvent(events._EventCheckGoodsBatchInfo)
  async viewBatches({ chargeForm }: events._EventCheckGoodsBatchInfo): Promise<void> {
    // The event holds one form or a list of them, and `flat` turns both into a list.
    const batchList = [chargeForm].flat().flatMap(handleBatchInfo);
    if (batchList.length === 0) return;
    await openLate(
      () => import("@/outpatient/prescription-editor/dialogs/medicine-batch-info-dialog"),
      ({ MedicineBatchInfoDialog }) => MedicineBatchInfoDialog.show(batchList),
    );
  }

  @actionEvent(events._EventChangeDiscount)
  changeDiscount({ formItem, discount }: events._EventChangeDiscount): void {
    // The discount is a percentage of the price that remains: 85 becomes the ratio 0.85.
    this.expectPrice(formItem, { expectedTotalPriceRatio: discount / 100 });
  }

  @actionEvent(events._EventChangeTotalPrice)
  changePrice({ formItem, totalPrice }: events._EventChangeTotalPrice): void {
    this.expectPrice(formItem, { expectedTotalPrice: totalPrice });
  }

  /** Requests a price, which replaces an earlier request. */
  private expectPrice(
    item: ChargeFormItem,
    wish: Pick<ChargeFormItem, "expectedTotalPriceRatio" | "expectedTotalPrice">,
  ): void {
    // The spread must come after the cleared fields, or it would be wiped out. A line with the
    // ratio 0.8 that now gets a total of 50 ends up with `expectedTotalPrice` 50 and no ratio.
    Object.assign(item, {
      expectedUnitPrice: undefined,
      expectedTotalPrice: undefined,
      expectedTotalPriceRatio: undefined,
      totalPriceRatio: undefined,
      ...wish,
      unitAdjustmentFeeLastModifiedBy: session.employeeId,
    });
    this.bill.pricesChanged();
  }
}
