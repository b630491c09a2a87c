/*
 * Turns what the cashier does with charge lines, discounts and cards into events, whose handlers
 * change the sheet. Requests for focus and batch details are dispatched directly; the others pass
 * through edit, which needs an editable sheet and counts the edits in progress. When that count is
 * back at zero, edited tells the subclass. Handlers finish by reporting what they did through
 * inherited methods such as _medicineChanged, _setHasChanged or changed. Many first wait for a
 * page or a question, and a cancelled one leaves the sheet as it was.
 */
import { session } from "@/base-business/session";
import { actionEvent, type BlocEvent } from "@/bloc/bloc";
import type { ChargeForm, ChargeFormItem } from "../../data/charge-records";
import { changeAmount } from "../../data/charge-rules";
import { DirectChargeMedicineAddInfo } from "../../data/picked-goods";
import type { ServiceDeductCollection } from "../../data/promotion-records";
import { SelectMemberInfo } from "../../data/select-member-info";
import { ChargeItemModifyUtils } from "../../utils/charge-item-modify-utils";
import { refreshUsageDays } from "../../utils/herbal-forms";
import { askLinePharmacy, askLineRemark, remarkFieldOf } from "../../utils/line-questions";
import { type PromotionChoice, updatePromotions } from "../../utils/promotion-choices";
import { addMedicinesToChargeInvoice } from "../../utils/sheet-goods";
import { ChargeSheetBloc } from "./charge-sheet-bloc";
import * as events from "./sheet-events";
import { sheetPages as pages } from "./sheet-pages";
import { handleBatchInfo, removeItems, removeZeroCountItems, setDoseCount } from "./sheet-rules";
import { isSelected } from "./sheet-state";

/** The part of the sheet for what is charged, and for discounts. */
export abstract class ChargeLinesBloc extends ChargeSheetBloc {
  /** Excludes the line from this payment, or includes it again. */
  requestToggleChargeItem(chargeForm: ChargeForm, chargeFormItem?: ChargeFormItem): void {
    // Without a line, the request is for the form's lines as a group.
    this.edit(new events._EventToggleChargeItem(chargeForm, chargeFormItem));
  }
  requestMedicineCountChange(formItem: ChargeFormItem, unitCount: number | undefined, unit?: string): void {
    // An undefined count means an emptied input, which the handler takes as 0. The line stays on
    // the sheet while it is being typed in and goes when the focus moves.
    this.edit(new events._EventMedicineCountChange(formItem, unitCount, unit));
  }
  requestChangeDiscount(formItem: ChargeFormItem, discount: number): void {
    // The discount is the percentage that remains to be paid, so 85 asks for 0.85 of the price.
    this.edit(new events._EventChangeDiscount(formItem, discount));
  }
  requestChangeTotalPrice(formItem: ChargeFormItem, totalPrice: number): void {
    this.edit(new events._EventChangeTotalPrice(formItem, totalPrice));
  }
  requestDeleteMedicine(formItem: ChargeFormItem): void {
    this.edit(new events._EventDeleteMedicine(formItem));
  }
  requestChangeFocusMedicineItem(formItem: ChargeFormItem, focus: boolean): void {
    // Moving the focus is not an edit, so it neither needs an editable sheet nor leads to a call
    // of edited.
    void this.dispatch(new events._EventChangeFocusMedicineItem(formItem, focus));
  }
  requestUpdateRemark(formItem: ChargeFormItem): void {
    this.edit(new events._EventUpdateRemark(formItem));
  }
  requestDeleteRemark(formItem: ChargeFormItem): void {
    this.edit(new events._EventDeleteRemark(formItem));
  }
  /** Asks which of the clinic's pharmacies the line comes from. */
  requestChangePharmacyType(formItem: ChargeFormItem): void {
    this.edit(new events._EventChangePharmacyType(formItem));
  }
  requestChangeDosageCount(chargeForm: ChargeForm, dosageCount: number): void {
    this.edit(new events._EventChangeDosageCount(chargeForm, dosageCount));
  }
  requestAddNewChargeItem(): void {
    this.edit(new events._EventAddNewChargeItem());
  }
  requestCheckGoodsBatchInfo(chargeForm: ChargeForm | readonly ChargeForm[]): void {
    // Batch details are only shown, so this also works on a sheet that can't be edited.
    void this.dispatch(new events._EventCheckGoodsBatchInfo(chargeForm));
  }

  requestSingleBargain(): void {
    this.edit(new events._EventSingleBargainTap());
  }
  requestCancelAdjustmentFee(): void {
    this.edit(new events._EventCancelAdjustmentFee());
  }
  requestUpdatePromotions(choice: PromotionChoice): void {
    this.edit(new events._EventUpdatePromotions(choice));
  }
  requestUpdateMemberCard(member: SelectMemberInfo): void {
    this.edit(new events._EventUpdateMemberCard(member));
  }
  requestUpdateServiceDeductCollect(serviceDeductPromotion: ServiceDeductCollection): void {
    this.edit(new events._EventUpdateServiceDeductCollect(serviceDeductPromotion));
  }

  /** how many edits are still open on pages of their own */
  private openEdits = 0;

  /**
   * True from the start of the first edit until the last overlapping one has settled.
   */
  protected get isEditing(): boolean {
    return this.openEdits > 0;
  }

  /** Use it for every change of what is still to be charged. */
  protected edit(event: BlocEvent): void {
    // The caller doesn't wait for the edit. On a sheet that can't be edited a toast answers the
    // tap, but before any sheet is loaded the tap is dropped silently.
    if (this.innerState.canEdit) void this.finish(event);
    else if (this.innerState.detailData) this.showOperateToastTip();
  }

  /**
   * Keeps the count of open edits around one dispatch. With two overlapping edits the count goes
   * 1, 2, 1, 0, and edited is called once, at 0.
   */
  private async finish(event: BlocEvent): Promise<void> {
    this.openEdits++;
    try {
      await this.dispatch(event);
    } finally {
      // Stands in the finally block so that a failed edit is counted down too. Otherwise isEditing
      // would stay true and edited would never be called again.
      this.openEdits--;
      // An edit may wait on a page for long, and the bloc can be disposed before it ends. Then
      // nobody is told.
      if (!this.isEditing && !this.isDisposed) this.edited();
    }
  }

  /** Called when no page for editing the sheet is open any more. */
  protected abstract edited(): void;

  // ------------------------------------------------------------ choosing lines

  @actionEvent(events._EventToggleChargeItem)
  protected async _mapEventToggleChargeItem(event: events._EventToggleChargeItem): Promise<void> {
    const { chargeForm, chargeFormItem } = event;
    // One line or a whole form is handled the same way from here on; a form without lines gives an
    // empty list.
    const items = chargeFormItem ? [chargeFormItem] : (chargeForm.chargeFormItems ?? []);
    // Lines that may not be toggled keep their state and have no say in the direction of the
    // toggle.
    const changeable = items.filter((item) => this.innerState.canToggleItem(item));
    // One selected line is enough to turn the group off. With three lines of which one is
    // selected, checked becomes false and all three are excluded; the next tap finds none selected
    // and includes all three.
    const checked = !changeable.some(isSelected);
    // Only excluding lines needs a confirmation. A refusal returns before any line has been
    // touched.
    if (!checked && !(await ChargeItemModifyUtils.checkDeleteChargeItems(changeable, [], undefined, "是否确认退单")))
      return;
    for (const item of changeable) item.checked = checked;
    // With nothing to change, checked is true and no question was asked, so the event ends here
    // without reporting a change.
    if (changeable.length > 0) this._medicineChanged();
  }

  // ------------------------------------------------------------ lines that are added here

  @actionEvent(events._EventAddNewChargeItem)
  protected async _mapEventAddNewChargeItem(): Promise<void> {
    const goods = await pages.addItem({ showCategorySearchNavi: true });
    if (!goods) return;
    // Read after the page has closed, so the goods go to the sheet that is current then.
    const { sheet } = this;
    const added = sheet.chargeForms?.flatMap(({ chargeFormItems = [] }) => chargeFormItems) ?? [];
    // Looks for a line that was added here with the same goods and can still be edited. Lines that
    // came with the sheet, or are no longer editable, don't count.
    const known = added.find(
      (item) => item.localAdd && this.innerState.canEditItem(item) && item.productId === goods.id,
    );
    // Choosing the same goods again leads to the amount of the existing line instead of adding a
    // duplicate.
    if (known) return this.focusOn(known);
    const medicines = new DirectChargeMedicineAddInfo();
    medicines.goods.push(goods);
    addMedicinesToChargeInvoice({ detailData: sheet, departmentId: sheet.departmentId, medicines });
    this._medicineChanged();
    // The new line has to be looked up on the sheet. The search runs from the end because an older
    // line with the same goods may exist that can't be edited and was therefore passed over above.
    const item = sheet.chargeForms
      ?.flatMap(({ chargeFormItems = [] }) => chargeFormItems)
      .findLast(({ localAdd, productId }) => localAdd && productId === goods.id);
    if (item) this.focusOn(item);
  }

  /** Moves the focus to the line's amount. */
  private focusOn(item: ChargeFormItem): void {
    // Set directly and not through the focus event, so no lines without an amount are removed
    // here. That matters for a line that was just added.
    this.innerState.focusMedicineItem = item;
    this.scrollTo(item.compareKey());
  }

  @actionEvent(events._EventMedicineCountChange)
  protected async _mapEventMedicineCountChange(event: events._EventMedicineCountChange): Promise<void> {
    const { formItem, unitCount = 0, unit } = event;
    // The unit is passed on only if one was given. Leaving the key out, instead of passing
    // undefined, keeps the change to the amount alone.
    changeAmount(formItem, { ...this.countsOf(formItem, unitCount), ...(unit && { unit }) });
    this._medicineChanged();
  }

  /** Converts a typed amount to the members of the line. */
  protected countsOf(_item: ChargeFormItem, unitCount: number): Pick<ChargeFormItem, "unitCount" | "eqUnitCount"> {
    // Takes the number as it was typed and gives no eqUnitCount. A subclass that keeps both
    // members has to override this.
    return { unitCount };
  }

  /** Removes the line that was edited before if it has no amount. */
  @actionEvent(events._EventChangeFocusMedicineItem)
  protected async _mapEventChangeFocusMedicineItem(event: events._EventChangeFocusMedicineItem): Promise<void> {
    const { formItem, focus } = event;
    const { innerState } = this;
    const isFocused = innerState.focusMedicineItem === formItem;
    // Ignores events that change nothing. This also covers a late blur: if line B already has the
    // focus when line A reports losing it, focus and isFocused are both false, and B keeps the
    // focus.
    if (focus === isFocused) return;
    innerState.focusMedicineItem = focus ? formItem : undefined;
    // Removing a line changes what is charged and is reported as such. Otherwise only the focus
    // has moved and a redraw is enough.
    if (removeZeroCountItems(this.sheet)) this._medicineChanged();
    else this.update();
  }

  @actionEvent(events._EventDeleteMedicine)
  protected async _mapEventDeleteMedicine({ formItem }: events._EventDeleteMedicine): Promise<void> {
    if (!(await ChargeItemModifyUtils.checkDeleteChargeItems([formItem]))) return;
    // The focus must not stay on a line that is no longer on the sheet.
    if (this.innerState.focusMedicineItem === formItem) this.innerState.focusMedicineItem = undefined;
    // Compares the objects themselves, so another line with the same goods stays.
    removeItems(this.sheet, (item) => item === formItem);
    this._medicineChanged();
  }

  @actionEvent(events._EventUpdateRemark)
  protected async _mapEventUpdateRemark({ formItem }: events._EventUpdateRemark): Promise<void> {
    if (await askLineRemark(this.sheet, formItem)) this.changed();
  }

  @actionEvent(events._EventDeleteRemark)
  protected async _mapEventDeleteRemark({ formItem }: events._EventDeleteRemark): Promise<void> {
    // Which field holds the remark depends on the sheet and the line, so it is looked up for each
    // deletion. The field is emptied, not removed.
    formItem[remarkFieldOf(this.sheet, formItem)] = "";
    this.changed();
  }

  @actionEvent(events._EventChangePharmacyType)
  protected async _mapEventChangePharmacyType({ formItem }: events._EventChangePharmacyType): Promise<void> {
    // the price may depend on that pharmacy's batches
    if (await askLinePharmacy(this.sheet, formItem)) this._setHasChanged();
  }

  // ------------------------------------------------------------ prices

  @actionEvent(events._EventChangeDiscount)
  protected _mapEventChangeDiscount({ formItem, discount }: events._EventChangeDiscount): void {
    // Converts the percentage to a ratio: 80 becomes 0.8.
    this.expectPrice(formItem, { expectedTotalPriceRatio: discount / 100 });
  }

  @actionEvent(events._EventChangeTotalPrice)
  protected _mapEventChangeTotalPrice({ formItem, totalPrice }: events._EventChangeTotalPrice): void {
    this.expectPrice(formItem, { expectedTotalPrice: totalPrice });
  }

  /** Requests a price, which replaces an earlier request. */
  private expectPrice(
    item: ChargeFormItem,
    wish: Pick<ChargeFormItem, "expectedTotalPriceRatio" | "expectedTotalPrice">,
  ): void {
    // The wish is spread after the cleared fields, and that order lets it survive. If a line has a
    // ratio of 0.8 and a total of 50 is typed, the ratio is cleared and only the total of 50
    // remains, so two wishes never compete. The employee who asked is noted with it.
    Object.assign(item, {
      expectedUnitPrice: undefined,
      expectedTotalPrice: undefined,
      expectedTotalPriceRatio: undefined,
      totalPriceRatio: undefined,
      ...wish,
      unitAdjustmentFeeLastModifiedBy: session.employeeId,
    });
    this._setHasChanged();
  }

  // ------------------------------------------------------------ herbs, and where goods come from

  @actionEvent(events._EventChangeDosageCount)
  protected async _mapEventChangeDosageCount(event: events._EventChangeDosageCount): Promise<void> {
    // The dose count is set first, so that the usage days are refreshed on a form that already has
    // it.
    setDoseCount(this.sheet, event.chargeForm, event.dosageCount);
    refreshUsageDays(event.chargeForm);
    this._medicineChanged();
  }

  @actionEvent(events._EventCheckGoodsBatchInfo)
  protected async _mapEventCheckGoodsBatchInfo({ chargeForm }: events._EventCheckGoodsBatchInfo): Promise<void> {
    // The event carries either one form or a list; wrapping and flattening gives a plain list in
    // both cases.
    const batchList = [chargeForm].flat().flatMap(handleBatchInfo);
    if (batchList.length === 0) return;
    // The dialog is imported on demand, and only once there are batches to show.
    const dialog = await import("@/outpatient/medicine-add-page/dialogs/medicine-batch-info-dialog");
    await dialog.MedicineBatchInfoDialog.show(batchList);
  }

  // ------------------------------------------------------------ what may lower the price

  @actionEvent(events._EventSingleBargainTap)
  protected async _mapEventSingleBargainTap(): Promise<void> {
    // Remembers which sheet the page was opened for, to compare it after the wait.
    const { sheet } = this;
    const bargained = await pages.bargain(sheet);
    // the sheet may have been loaded again meanwhile
    if (!bargained || sheet !== this.sheet) return;
    // The page gives back a whole sheet, which takes the place of the current one. Other handlers
    // here change the sheet in place.
    this.innerState.detailData = bargained;
    this._setHasChanged(false);
  }

  @actionEvent(events._EventCancelAdjustmentFee)
  protected async _mapEventCancelAdjustmentFee(): Promise<void> {
    const { chargeSheetSummary } = this.sheet;
    // Without a summary there is no fee to reset, but the change is reported all the same.
    if (chargeSheetSummary) chargeSheetSummary.draftAdjustmentFee = 0;
    this._setHasChanged();
  }

  @actionEvent(events._EventUpdatePromotions)
  protected async _mapEventUpdatePromotions({ choice }: events._EventUpdatePromotions): Promise<void> {
    updatePromotions(this.sheet, choice);
    this._setHasChanged();
  }

  @actionEvent(events._EventUpdateMemberCard)
  protected async _mapEventUpdateMemberCard({ member }: events._EventUpdateMemberCard): Promise<void> {
    SelectMemberInfo.updateChargeDetail(this.sheet, member);
    this._setHasChanged();
  }

  @actionEvent(events._EventUpdateServiceDeductCollect)
  protected async _mapEventUpdateServiceDeductCollect(event: events._EventUpdateServiceDeductCollect): Promise<void> {
    const { patientCardPromotions, patientPointDeductProductPromotions } = event.serviceDeductPromotion;
    // Both fields are overwritten even when the event has no value for one of them, so a deduction
    // that was deselected doesn't linger on the sheet.
    Object.assign(this.sheet, { patientCardPromotions, patientPointDeductProductPromotions });
    this._setHasChanged();
  }
}
