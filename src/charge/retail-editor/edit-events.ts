import { BlocEvent } from "@/bloc/bloc";
import type { ChargeForm, ChargeFormItem } from "../data/charge-records";

// What can happen to the lines of a sale beside what happens on every charge sheet.

/** Something that happens to one line. */
abstract class _ItemEvent extends BlocEvent {
  constructor(readonly formItem: ChargeFormItem) {
    super();
  }
}

export class _EventChangeDiscount extends _ItemEvent {
  constructor(
    formItem: ChargeFormItem,
    /** 90 asks for 90 % of the price */
    readonly discount: number,
  ) {
    super(formItem);
  }
}
export class _EventChangeTotalPrice extends _ItemEvent {
  constructor(
    formItem: ChargeFormItem,
    readonly totalPrice: number,
  ) {
    super(formItem);
  }
}
export class _EventModifyGoodsToothNos extends _ItemEvent {
  constructor(
    formItem: ChargeFormItem,
    readonly teeth: number[],
  ) {
    super(formItem);
  }
}
/** Without a form: a new formula. */
export class _EventEditHerbs extends BlocEvent {
  constructor(readonly chargeForm?: ChargeForm) {
    super();
  }
}
export class _EventDeleteChargeForm extends BlocEvent {
  constructor(readonly chargeForm: ChargeForm) {
    super();
  }
}
