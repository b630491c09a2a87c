/*
 * Handles the changes to the lines of a treatment sheet: picking goods, typing quantities,
 * remarks, pharmacies, herbal doses and usage, the people for the lines, and the price preview.
 * The request methods dispatch events, and the handlers change the shared sheet in place, often
 * after a dialog that can be cancelled. A handler then ends with linesChanged if prices may
 * differ, or with changed if they don't. After a single new line has its quantity, the picker
 * opens again, which needContinueAddMedicine and currentFocusItem control together.
 */
import { takeUntil, timer } from "rxjs";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { openLate } from "@/base-ui/toast/load-to-open";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent } from "@/bloc/bloc";
import type { ChargeForm, ChargeFormItem, ChargeInvoiceDetailData } from "@/charge/data/charge-records";
import { changeAmount } from "@/charge/data/charge-rules";
import type { DirectChargeMedicineAddInfo } from "@/charge/data/picked-goods";
import { ChargeUsageInfo } from "@/charge/data/usage-info";
import { removeItems } from "@/charge/sheet/bloc/sheet-rules";
import { ChargeItemModifyUtils, type PickedGoods } from "@/charge/utils/charge-item-modify-utils";
import { refreshUsageDays } from "@/charge/utils/herbal-forms";
import { askLineExecutors, askLinePharmacy, askLineRemark, remarkFieldOf } from "@/charge/utils/line-questions";
import { setDoseCount } from "@/charge/utils/processing";
import { addMedicinesToChargeInvoice, toDirectChargeMedicineAddInfo } from "@/charge/utils/sheet-goods";
import { JsonMapper } from "@/common-base-module/json-mapper";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { isOn } from "@/data/settings/switches";
import { refusesAntibiotic } from "@/outpatient/prescription-editor/bloc/antibiotic-rights";
import { RegistrationChargeInvoiceDetailData } from "@/registration/data/registration-records";
import * as events from "./create-events";
import { ExecuteCreateSheetBloc } from "./execute-create-sheet-bloc";

/** milliseconds until the keyboard has closed */
const pauseBeforeNextItem = 500;

/** The part of the BLoC for everything that the nurse orders. */
export abstract class ExecuteCreateLinesBloc extends ExecuteCreateSheetBloc {
  requestAddTreatmentItems(): Promise<void> {
    return this.dispatch(new events._EventAddTreatmentItems());
  }
  /** Call it after a quantity was typed. */
  requestContinueOperate(): Promise<void> {
    return this.dispatch(new events._EventContinueOperate());
  }
  requestFocusChargeFormItem(formItem: ChargeFormItem): Promise<void> {
    return this.dispatch(new events._EventFocusChargeFormItem(formItem));
  }
  requestChangeChargeFormItem(formItem: ChargeFormItem, count: number, unit?: string): Promise<void> {
    return this.dispatch(new events._EventChangeChargeFormItem(formItem, count, unit));
  }
  requestDeleteChargeFormItem(formItem: ChargeFormItem): Promise<void> {
    return this.dispatch(new events._EventDeleteChargeFormItem(formItem));
  }
  requestModifyChargeItemRemark(formItem: ChargeFormItem, isDelete: boolean): Promise<void> {
    return this.dispatch(new events._EventModifyChargeItemRemark(formItem, isDelete));
  }
  /** Changes the pharmacy. For a herb, this changes the whole formula. */
  requestChangeMedicinePharmacy(formItem: ChargeFormItem): Promise<void> {
    return this.dispatch(new events._EventChangeMedicinePharmacy(formItem));
  }
  requestChangeDosageCount(chargeForm: ChargeForm, dosageCount: number): Promise<void> {
    return this.dispatch(new events._EventChangeDosageCount(chargeForm, dosageCount));
  }
  requestChangeUsage(chargeForm: ChargeForm, usageInfo: ChargeUsageInfo): Promise<void> {
    return this.dispatch(new events._EventChangeUsage(chargeForm, usageInfo));
  }
  requestModifyProductEmployee(): Promise<void> {
    return this.dispatch(new events._EventModifyProductEmployee());
  }
  requestPreviewPrice(): Promise<void> {
    return this.dispatch(new events._EventPreviewPrice());
  }

  // ------------------------------------------------------------ adding

  /** Opens a page above the sheet, whose draft has what is written there. */
  protected abstract whileWriting<Answer>(
    open: () => Promise<Answer | undefined>,
    put: (sheet: ChargeInvoiceDetailData, answer: Answer) => void,
  ): Promise<Answer | undefined>;

  /** Opens the picker. Lines that are still chosen keep their pharmacies, remarks and people. */
  @actionEvent(events._EventAddTreatmentItems)
  protected async _mapEventAddTreatmentItems(): Promise<void> {
    const { sheet, innerState: state } = this;
    // Read before the picker opens, because the lines that put adds are later recognised by not
    // being in this list.
    const before = state.items;
    const medicineInfo = toDirectChargeMedicineAddInfo(sheet, false);
    // The keys of the goods that the picker starts with. They decide which old lines are handed to
    // put, and which goods skip the check of what nurses may order.
    const known = new Set(medicineInfo.goods.map(({ keyId }) => keyId));
    const options = {
      medicineInfo,
      goodsTypes: state.canOpenItemGoodsTypes,
      onDeleteItems: (goods: PickedGoods[]) => ChargeItemModifyUtils.checkDeleteChargeItems([], goods, sheet),
      onPreSave: (goods: PickedGoods[]) => ChargeItemModifyUtils.checkModifyChargeItemsUnitCount([], goods, sheet),
    };
    // Used twice: whileWriting gets it for the draft, and below it changes the real sheet once the
    // goods are filtered. It must therefore work on the sheet that it is given.
    const put = (detailData: ChargeInvoiceDetailData, medicines: DirectChargeMedicineAddInfo) =>
      addMedicinesToChargeInvoice({
        detailData,
        medicines,
        departmentId: sheet.therapySheet?.departmentId,
        oldChargeFormItems: before.filter((item) => known.has(item.compareKey())),
      });
    const medicines = await this.whileWriting(
      () =>
        openLate(
          () => import("@/charge/retail/direct-charge-medicine-add-page"),
          ({ DirectChargeMedicineAddPage }) => DirectChargeMedicineAddPage.show(options),
        ),
      put,
    );
    // The picker gave no answer, so the sheet, the focus and the price stay as they are.
    if (!medicines) return;
    // Goods that were already on the sheet stay even if the nurse couldn't order them now;
    // otherwise, opening the picker and confirming would remove them.
    medicines.goods = medicines.goods.filter((goods) => known.has(goods.keyId) || this.mayOrder(goods));
    put(sheet, medicines);
    // One new line gets the focus and lets the picker open again after its quantity. With three
    // new lines the first gets the focus, but the picker stays closed, since the others need
    // quantities too. With none, both are reset.
    const added = state.items.filter((item) => !before.includes(item));
    state.currentFocusItem = added[0];
    state.needContinueAddMedicine = added.length === 1;
    this.linesChanged();
  }

  /**
   * Whether nurses may order these goods; if not, tells why. This is needed because the picker's scanner finds all
   * goods.
   */
  private mayOrder(goods: GoodsInfo): boolean {
    const { canOpenItemGoodsTypes, allowAntibioticList } = this.innerState;
    // The type is checked first, so the antibiotic rule is only asked about goods of a permitted
    // type.
    if (canOpenItemGoodsTypes.includes(goods.type!)) return !refusesAntibiotic(goods, allowAntibioticList);
    void Toast.show(`护士站不能开${goods.displayName}`, { warning: true });
    return false;
  }

  @actionEvent(events._EventContinueOperate)
  protected _mapEventContinueOperate(): void {
    const { needContinueAddMedicine, currentFocusItem } = this.innerState;
    // A quantity that is missing or 0 leaves the flag set, so the picker can still open once a
    // real quantity is typed.
    if (!needContinueAddMedicine || !currentFocusItem?.unitCount) return;
    // Cleared before the pause, so a second request within it stops at the check above and doesn't
    // start another timer.
    this.update({ needContinueAddMedicine: false, currentFocusItem: undefined });
    timer(pauseBeforeNextItem)
      // the nurse may have gone on to something else
      .pipe(takeUntil(KIVNavigator.routesObserver))
      .subscribe(() => void (this.innerState.submitting || this.requestAddTreatmentItems()))
      .addToDisposableBag(this);
  }

  // ------------------------------------------------------------ one line

  @actionEvent(events._EventFocusChargeFormItem)
  protected _mapEventFocusChargeFormItem({ formItem }: events._EventFocusChargeFormItem): void {
    // A new line already has the focus when its row reports it. Without this return, that report
    // would clear needContinueAddMedicine and the picker wouldn't open again. Moving to another
    // line does end the series.
    if (formItem === this.innerState.currentFocusItem) return;
    this.update({ currentFocusItem: formItem, needContinueAddMedicine: false });
  }

  @actionEvent(events._EventChangeChargeFormItem)
  protected _mapEventChangeChargeFormItem({ formItem, count, unit }: events._EventChangeChargeFormItem): void {
    // Changes the line in place, so the state holds the new quantity before the price is
    // requested.
    changeAmount(formItem, { unitCount: count, unit });
    this.linesChanged();
  }

  @actionEvent(events._EventDeleteChargeFormItem)
  protected async _mapEventDeleteChargeFormItem({ formItem }: events._EventDeleteChargeFormItem): Promise<void> {
    // A refusal leaves the line and the price untouched.
    if (!(await ChargeItemModifyUtils.checkDeleteChargeItems([formItem]))) return;
    // Compares objects rather than goods, so another line with the same goods stays.
    removeItems(this.sheet, (item) => item === formItem);
    this.linesChanged();
  }

  @actionEvent(events._EventModifyChargeItemRemark)
  protected async _mapEventModifyChargeItemRemark(event: events._EventModifyChargeItemRemark): Promise<void> {
    const { formItem, isDelete } = event;
    // The member that holds the remark depends on the sheet and the line, so it is looked up
    // rather than named here.
    if (isDelete) formItem[remarkFieldOf(this.sheet, formItem)] = "";
    if (isDelete || (await askLineRemark(this.sheet, formItem))) this.changed();
  }

  @actionEvent(events._EventChangeMedicinePharmacy)
  protected async _mapEventChangeMedicinePharmacy({ formItem }: events._EventChangeMedicinePharmacy): Promise<void> {
    // Counts as a change of lines, so the price is calculated again, but only if the question was
    // answered.
    if (await askLinePharmacy(this.sheet, formItem)) this.linesChanged();
  }

  // ------------------------------------------------------------ herbs

  @actionEvent(events._EventChangeDosageCount)
  protected _mapEventChangeDosageCount({ chargeForm, dosageCount }: events._EventChangeDosageCount): void {
    setDoseCount(this.sheet, chargeForm, dosageCount);
    this.linesChanged();
  }

  /** Changes the usage. The number of days is calculated, unless it is given. */
  @actionEvent(events._EventChangeUsage)
  protected _mapEventChangeUsage({ chargeForm, usageInfo }: events._EventChangeUsage): void {
    // Merges into the existing usage, so members that the change lacks keep their values. A member
    // that is present but undefined would overwrite the old value.
    chargeForm.usageInfo = Object.assign(chargeForm.usageInfo ?? new ChargeUsageInfo(), usageInfo);
    // A change to {usageDays: 5} keeps the 5, while a change without usageDays has the days
    // calculated from the merged usage, which is why the merge comes first.
    if (usageInfo.usageDays === undefined) refreshUsageDays(chargeForm);
    this.changed();
  }

  // ------------------------------------------------------------ all lines

  @actionEvent(events._EventModifyProductEmployee)
  protected async _mapEventModifyProductEmployee(): Promise<void> {
    // Covers the treatment and package lines together. The choice of people doesn't start a new
    // calculation.
    if (await askLineExecutors(this.innerState.treatmentChargeForm)) this.changed();
  }

  @actionEvent(events._EventPreviewPrice)
  protected async _mapEventPreviewPrice(): Promise<void> {
    const { innerState: state } = this;
    // After a failed calculation the prices don't belong to the current lines, so this starts
    // another one instead of opening the dialog.
    if (state.calculateError) {
      this.requestCalculatePrice();
      return void Toast.show("正在算费...");
    }
    const bargained = await openLate(
      () => import("@/charge/bargain/single-bargain-dialog"),
      ({ SingleBargainDialog }) =>
        SingleBargainDialog.show({
          detailData: this.sheet,
          title: "费用预览",
          editable: true,
          useNonDiscountTotalPrice: true,
          allowViewMedicinePrice: isOn(
            state.employeesMeConfig?.employeeDataPermission?.cashier?.isCanSeeGoodsCostPrice,
          ),
        }),
    );
    if (!bargained) return;
    // The dialog's result replaces the whole sheet. It is turned back into the registration class
    // because the state relies on that class's members and methods.
    state.detailData = JsonMapper.deserialize(RegistrationChargeInvoiceDetailData, bargained.chargeSheet);
    state.hasChanged = true;
    // Not linesChanged, which would clear the requested total and the chosen points that the
    // returned sheet may carry.
    this.requestCalculatePrice();
  }
}
