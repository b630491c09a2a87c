import { BlocEvent } from "@/bloc/bloc";
import type { ChargeForm, ChargeFormItem } from "../data/charge-records";

// What can happen to the lines of a sale beside what happens on every charge sheet.

/** An event for one line. */
abstract class _ItemEvent extends BlocEvent {
  constructor(readonly formItem: ChargeFormItem) {
    super();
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
/** Without `chargeForm`, begins a new formula. */
export class _EventEditHerbs extends BlocEvent {
  constructor(
    readonly chargeForm?: ChargeForm,
    /** Whether the new formula is for an outside pharmacy. */
    readonly isAirPharmacy = false,
  ) {
    super();
  }
}
export class _EventDeleteChargeForm extends BlocEvent {
  constructor(readonly chargeForm: ChargeForm) {
    super();
  }
}
