import { errorSummary } from "@/base-business/error-text";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { OneRequest } from "@/base-ui/toast/one-request";
import { actionEvent } from "@/bloc/bloc";
import { DeferredUpdateBloc } from "@/bloc/working-state-bloc";
import { Completer } from "@/common-base-module/async";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { multiply } from "@/data/goods/quantities";
import type { MedicineUsage } from "@/outpatient/data/medicine/medicine-usage";
import { MedicineUsageInput } from "@/outpatient/data/medicine/medicine-usage-params";
import type { PrescriptionProductForm } from "@/outpatient/data/prescription/prescription-forms";
import { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import type { ProductEditorOptions } from "../../invoice/bloc/sheet-pages";
import { EditorPrices } from "../../orders/editor-prices";
import { editorPages as pages } from "../../prescription-editor/bloc/editor-pages";
import { batchesOf, type Wanted } from "../../prescription-editor/bloc/medicine-batches";
import { OutpatientUtils } from "../../utils/outpatient-utils";
import { linesOfForm } from "../../utils/sheet-forms";
import * as events from "./product-add-events";
import { ScrollToFocusItemState, State } from "./product-add-state";
import { forgetPrices, isCarriedOut, orderOf } from "./product-usage";

/** The part of the editor that holds the list of products and has the service calculate its price. */
export abstract class ProductPriceBloc extends DeferredUpdateBloc<State> {
  /** Whether the doctor has changed the list. */
  hasChanged = false;
  protected readonly innerState = new State();
  protected readonly slowStep = new OneRequest(this);
  protected readonly prices = new EditorPrices(
    this,
    this.innerState,
    () => this.sheetToPrice(),
    (priced) => this.takePrices(priced),
  );

  constructor(readonly options: ProductEditorOptions) {
    super();
  }

  /** Leaving the page hands the changes to the opener, but they would be lost if the host closes. */
  override get hasUnsavedWork(): boolean {
    return this.hasChanged;
  }

  override get written(): MedicineUsageInput | undefined {
    return this.hasChanged ? this.result() : undefined;
  }

  /** Shows the batches from which materials and goods come. */
  requestCheckGoodsBatchInfo(): void {
    void this.dispatch(new events._EventCheckGoodsBatchInfo());
  }

  /** Requests a discount for a product: 85 means 85 % of its price. */
  requestAdjustDiscount(medicine: GoodsInfo, discount: number): void {
    void this.dispatch(new events._EventAdjustDiscount(medicine, discount));
  }
  /** Requests a price for a product. Without a price, the catalogue's applies. */
  requestAdjustTotalPrice(medicine: GoodsInfo, totalPrice: number | undefined): void {
    void this.dispatch(new events._EventAdjustTotalPrice(medicine, totalPrice));
  }

  protected changed(): void {
    this.hasChanged = true;
    this.update();
  }

  /** Brings a product into view, and has it take the input focus. */
  protected focus(medicine: GoodsInfo): void {
    Object.assign(this.innerState, { currentFocusItem: medicine, pendingActiveFocusItem: new Completer() });
    this.emitState(ScrollToFocusItemState.fromState(this.innerState));
  }

  /** Changes a product, and calculates the price again if the change affects it. */
  protected edit(medicine: GoodsInfo, change: (usage: MedicineUsage) => void): void {
    const usage = this.innerState.usageOf(medicine);
    if (!usage) return;
    const before = orderOf(usage);
    change(usage);
    if (orderOf(usage) === before) {
      this.changed();
    } else {
      forgetPrices(usage);
      this.ordersChanged();
    }
  }

  protected ordersChanged(): void {
    this.hasChanged = true;
    this.prices.ask();
  }

  /** What the editor returns to its opener. */
  protected result(): MedicineUsageInput {
    return new MedicineUsageInput({ medicines: [this.innerState.group] });
  }

  /** The list as forms of a sheet; undefined while it is empty. */
  protected createForm(): PrescriptionProductForm[] | undefined {
    return OutpatientUtils.createPrescriptionProductForm(this.result());
  }

  private async sheetToPrice(): Promise<OutpatientInvoiceDetail | undefined> {
    const productForms = this.createForm();
    return productForms && Object.assign(new OutpatientInvoiceDetail(), this.options.detailData, { productForms });
  }

  private takePrices({ productForms = [] }: OutpatientInvoiceDetail): void {
    const prices = new Map(productForms.flatMap(linesOfForm).map(({ keyId, totalPrice }) => [keyId, totalPrice]));
    for (const goods of this.innerState.products) {
      const usage = this.innerState.usageOf(goods);
      if (usage) usage.totalPrice = prices.get(goods.keyId);
    }
  }

  @actionEvent(events._EventAdjustDiscount)
  protected _mapEventAdjustDiscount({ medicine, value }: events._EventAdjustDiscount): void {
    this.bargain(medicine, { expectedTotalPriceRatio: multiply(value, 0.01) });
  }

  @actionEvent(events._EventAdjustTotalPrice)
  protected _mapEventAdjustTotalPrice({ medicine, value }: events._EventAdjustTotalPrice): void {
    this.bargain(medicine, value === undefined ? {} : { expectedTotalPrice: value });
  }

  private bargain(medicine: GoodsInfo, wish: Partial<MedicineUsage>): void {
    const usage = this.innerState.usageOf(medicine);
    if (!usage || !this.innerState.canBargain) return;
    forgetPrices(usage);
    Object.assign(usage, wish);
    this.ordersChanged();
  }

  @actionEvent(events._EventCheckGoodsBatchInfo)
  protected async _mapEventCheckGoodsBatchInfo(): Promise<void> {
    try {
      const batches = await this.slowStep.load("正在加载", () => batchesOf(this.wanted()));
      if (batches?.length) await pages.batches(batches);
    } catch (error) {
      await showConfirmDialog("加载失败", errorSummary(error));
    }
  }

  private wanted(): Wanted[] {
    const { innerState } = this;
    return innerState.products.flatMap((goods) => {
      const { unit, unitCount, pharmacyInfo } = innerState.usageOf(goods) ?? {};
      if (isCarriedOut(goods) || !goods.id || !unitCount) return [];
      const totalPrice = innerState.showGoodPrice ? innerState.priceOf(goods) : undefined;
      return { goods, unit, count: unitCount, pharmacyNo: pharmacyInfo?.no, totalPrice };
    });
  }
}
