import { Subject } from "rxjs";
import { errorSummary } from "@/base-business/error-text";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { OneRequest } from "@/base-ui/toast/one-request";
import { actionEvent } from "@/bloc/bloc";
import { latestOnly } from "@/bloc/latest-only";
import { multiply } from "@/data/goods/quantities";
import { dispensedOf } from "@/data/medicine/herb-amount";
import { expectPrice, type PriceWish } from "@/outpatient/data/prescription/line-bargaining";
import type {
  PrescriptionChineseForm,
  PrescriptionFormItem,
  PrescriptionWesternForm,
} from "@/outpatient/data/prescription/prescription-forms";
import { refreshUsageDays } from "../../air-pharmacy/usage-days";
import type { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { OutpatientAgent } from "../../data/outpatient-agent";
import { editorPages as pages } from "../../medicine-add-page/editor/editor-pages";
import { batchesOf, type Wanted } from "../../medicine-add-page/editor/medicine-batches";
import { formListOf } from "../../medicine-add-page/editor/prescription-form";
import { _loadVendor } from "../../medicine-add-page/pharmacy/herbal-pharmacy";
import { takeOffered } from "../../medicine-add-page/pharmacy/supplied-lines";
import { takePrices } from "../../orders/calculated-prices";
import { putPrescription } from "../../orders/sheet-orders";
import {
  checkPrescriptionFormItemHasExpected,
  clearLineExpected,
  clearPrescriptionFormExpected,
} from "../../utils/expected-prices";
import { linesOfForm, numberLines } from "../../utils/sheet-forms";
import * as events from "./editor-events";
import { orderOf } from "./editor-lines";
import { PrescriptionEditorBloc } from "./prescription-editor-bloc";

/** The part of the editor that has the service calculate the prices. */
export abstract class PrescriptionPriceBloc extends PrescriptionEditorBloc {
  protected readonly slowStep = new OneRequest();
  private readonly _calculatePriceTrigger = new Subject<void>();

  constructor(options: PrescriptionEditorBloc["options"]) {
    super(options);
    this._calculatePriceTrigger
      .pipe(latestOnly(() => this.calculate(), 300))
      .subscribe((apply) => {
        apply();
        this.innerState.calculating = false;
        this.update();
      })
      .addToDisposableBag(this);
  }

  /** Shows the batches from which the medicines come. */
  requestCheckGoodsBatchInfo(): void {
    void this.dispatch(new events._EventCheckGoodsBatchInfo());
  }

  /** Requests a discount for a line: 85 means 85 % of its price. */
  requestAdjustDiscount(formItem: PrescriptionFormItem, discount: number): void {
    void this.dispatch(new events._EventAdjustDiscount(formItem, discount));
  }
  /** Requests a price for a line. Without a price, the regular one applies. */
  requestAdjustTotalPrice(formItem: PrescriptionFormItem, totalPrice: number | undefined): void {
    void this.dispatch(new events._EventAdjustTotalPrice(formItem, totalPrice));
  }

  /** Changes lines, and calculates their prices again if the change affects them. */
  protected edit(items: readonly PrescriptionFormItem[], change: (item: PrescriptionFormItem) => void): void {
    const before = items.map(orderOf);
    items.forEach(change);
    const ordered = items.filter((item, index) => orderOf(item) !== before[index]);
    if (ordered.length > 0) this.ordersChanged(ordered);
    else this.changed();
  }

  /** `items` are the lines whose prices have to be calculated again. */
  protected ordersChanged(items: readonly PrescriptionFormItem[] = []): void {
    const { formDetail } = this.innerState;
    // a bargained total was agreed for the former prescription, and is spread over its lines
    if (formDetail && (formDetail.expectedTotalPrice != null || formDetail.isTotalPriceChanged))
      clearPrescriptionFormExpected(formDetail);
    items.forEach(forgetPrice);
    this.hasChanged = true;
    this.askForPrices();
  }

  private askForPrices(): void {
    this.innerState.calculating = true;
    this.update();
    this._calculatePriceTrigger.next();
  }

  /** Clears all bargained prices when a prescription is opened for editing. */
  protected forgetBargains(): void {
    const bargained = this.innerState.items.filter(checkPrescriptionFormItemHasExpected);
    for (const item of bargained) {
      forgetPrice(item);
      expectPrice(item, {});
    }
    if (bargained.length > 0) this.askForPrices();
  }

  protected get sheet(): OutpatientInvoiceDetail {
    return this.options.outpatientSheetDetail;
  }

  /** A copy of the sheet with the current prescription, for the service to calculate. */
  private sheetWith(form: PrescriptionWesternForm): OutpatientInvoiceDetail {
    const { sheet } = this;
    if (this.innerState.isChinesePrescription) numberLines(form);
    putPrescription(sheet, formListOf(this.innerState), form);
    if (sheet.expectedTotalPrice != null) sheet.adjustmentFee = undefined;
    return sheet;
  }

  /** Asks an outside pharmacy for its fees, which depend on the herbs and the doses. */
  protected async askOutsidePharmacy(): Promise<void> {
    const { chineseForm: form } = this.innerState;
    if (!form) return;
    const asked = offeredFor(form);
    const vendor = await _loadVendor(form);
    // the prescription has changed meanwhile, so another request follows
    if (!vendor || asked !== offeredFor(form)) return;
    const { processPrice, ingredientPrice } = vendor;
    Object.assign(form, { vendor, processPrice, ingredientPrice });
    takeOffered(form, vendor);
    refreshUsageDays(form);
    this.update();
  }

  private async calculate(): Promise<() => void> {
    const { innerState } = this;
    const { formDetail, totalCount } = innerState;
    innerState.calculateFailed = undefined;
    if (!formDetail || totalCount === 0) return () => {};
    await this.askOutsidePharmacy();
    const sheet = this.sheetWith(formDetail);
    try {
      const priced = await OutpatientAgent.chargeCalculate(sheet);
      return () => takePrices(sheet, priced);
    } catch (error) {
      return () => {
        innerState.calculateFailed = error;
      };
    }
  }

  // ------------------------------------------------------------ bargains

  @actionEvent(events._EventAdjustDiscount)
  protected _mapEventAdjustDiscount({ formItem, value }: events._EventAdjustDiscount): void {
    this.bargain(formItem, { ratio: multiply(value, 0.01) });
  }

  @actionEvent(events._EventAdjustTotalPrice)
  protected _mapEventAdjustTotalPrice({ formItem, value }: events._EventAdjustTotalPrice): void {
    this.bargain(formItem, value === undefined ? {} : { totalPrice: value });
  }

  private bargain(item: PrescriptionFormItem, wish: PriceWish): void {
    if (!this.innerState.canBargain) return;
    const { innerState, sheet } = this;
    // a medicine's bargained price is calculated without the other prescriptions of the same kind
    if (!innerState.isChinesePrescription) Object.assign(sheet, { [formListOf(innerState)]: [innerState.formDetail] });
    this.ordersChanged([item]);
    expectPrice(item, wish);
  }

  // ------------------------------------------------------------ batches

  @actionEvent(events._EventCheckGoodsBatchInfo)
  protected async _mapEventCheckGoodsBatchInfo(): Promise<void> {
    try {
      const batches = await this.slowStep.run("正在加载", () => batchesOf(this.wanted()));
      if (batches && batches.length > 0) await pages.batches(batches);
    } catch (error) {
      await showConfirmDialog("加载失败", errorSummary(error));
    }
  }

  private wanted(): Wanted[] {
    const { innerState } = this;
    if (!innerState.hasBatches) return [];
    return innerState.items.flatMap((item) => {
      const { goodsInfo: goods, unit, pharmacyNo, pharmacyType, isSelfProvided } = item;
      const unitCount = dispensedOf(item);
      if (!goods?.id || !unitCount || isSelfProvided || pharmacyType) return [];
      const count = multiply(unitCount, innerState.doseCount);
      const totalPrice = innerState.showGoodPrice ? innerState.priceOf(item) : undefined;
      return { goods, unit, count, pharmacyNo, totalPrice };
    });
  }
}

/** All on which an outside pharmacy's offer depends. */
const offeredFor = (form: PrescriptionChineseForm): string =>
  [form.vendorId, form.doseCount, form.medicineStateScopeId, ...linesOfForm(form).map(orderOf)].join();

function forgetPrice(item: PrescriptionFormItem): void {
  clearLineExpected(item);
  item.totalPrice = undefined;
}
