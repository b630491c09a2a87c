import { BlocEvent } from "@/bloc/bloc";
import type { ChargeForm, ChargeFormItem } from "../data/charge-records";

// What can happen to the lines of a sale beside what happens on every charge sheet.

/** Something that happens to one line. */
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
/** Without a form: a new formula. */
export class _EventEditHerbs extends BlocEvent {
  constructor(
    readonly chargeForm?: ChargeForm,
    /** The new one is for a pharmacy outside the clinic. */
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
