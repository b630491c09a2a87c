/*
 * Turns a wish for a line's price into a bargained price, and shows the batches that would supply
 * the prescribed medicines. Both price events end in one private method, which updates the sheet
 * held by the open prescription before it sets the price. The batch view reads the current state,
 * loads the batches for the lines that qualify, and opens a page with them.
 */
import { errorSummary } from "@/base-business/error-text";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { actionEvent } from "@/bloc/bloc";
import { multiply } from "@/data/goods/quantities";
import { dispensedOf } from "@/data/medicine/herb-amount";
import { expectPrice, type PriceWish } from "@/outpatient/data/prescription/line-bargaining";
import type { PrescriptionFormItem } from "@/outpatient/data/prescription/prescription-forms";
import * as events from "./editor-events";
import { editorPages as pages } from "./editor-pages";
import type { State } from "./editor-state";
import { batchesOf, type Wanted } from "./medicine-batches";
import type { OpenPrescription } from "./open-prescription";
import { formListOf } from "./prescription-form";

/** Bargained prices, and the batches from which the medicines come. */
export class BargainsAndBatches {
  constructor(private readonly prescription: OpenPrescription) {}

  @actionEvent(events._EventAdjustDiscount)
  changeDiscount({ formItem, value }: events._EventAdjustDiscount): void {
    // The discount arrives as a percentage: 85 becomes the ratio 0.85.
    this.bargain(formItem, { ratio: multiply(value, 0.01) });
  }

  @actionEvent(events._EventAdjustTotalPrice)
  changePrice({ formItem, value }: events._EventAdjustTotalPrice): void {
    // Without a value the wish is empty, which takes an earlier one back instead of asking for a
    // price of 0.
    this.bargain(formItem, value === undefined ? {} : { totalPrice: value });
  }

  private bargain(item: PrescriptionFormItem, wish: PriceWish): void {
    const { state, sheet } = this.prescription;
    if (!state.canBargain) return;
    // a medicine's bargained price is calculated without the other prescriptions of the same kind
    if (!state.isChinesePrescription) Object.assign(sheet, { [formListOf(state)]: [state.formDetail] });
    // The wish is written last, after ordersChanged has dealt with the line.
    this.prescription.ordersChanged([item]);
    expectPrice(item, wish);
  }

  @actionEvent(events._EventCheckGoodsBatchInfo)
  async viewBatches(): Promise<void> {
    const { state, slowStep } = this.prescription;
    try {
      const batches = await slowStep.load("正在加载", () => batchesOf(wantedOf(state)));
      // An empty or missing result opens no page.
      if (batches && batches.length > 0) await pages.batches(batches);
    } catch (error) {
      await showConfirmDialog("加载失败", errorSummary(error));
    }
  }
}

function wantedOf(state: State): Wanted[] {
  if (!state.hasBatches) return [];
  return state.items.flatMap((item) => {
    const { goodsInfo: goods, unit, pharmacyNo, pharmacyType, isSelfProvided } = item;
    const unitCount = dispensedOf(item);
    // An empty array makes flatMap drop the line, here also for each pharmacyType other than 0.
    if (!goods?.id || !unitCount || isSelfProvided || pharmacyType) return [];
    // 15 for one dose and 5 doses make 75.
    const count = multiply(unitCount, state.doseCount);
    const totalPrice = state.showGoodPrice ? state.priceOf(item) : undefined;
    return { goods, unit, count, pharmacyNo, totalPrice };
  });
}
