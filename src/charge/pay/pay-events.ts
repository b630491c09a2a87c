/*
 * Defines the messages that the pay page's bloc can receive. Events without fields only signal
 * that something happened; the others carry the new value in a readonly field.
 */
import { BlocEvent } from "@/bloc/bloc";
import type { KIVPayMethod } from "./pay-methods";

// What can happen on the pay page.

export class _EventInit extends BlocEvent {}
export class _EventBack extends BlocEvent {}
/** Changes the total price of the sheet. */
export class _EventAdjustmentFee extends BlocEvent {}
export class _EventCharge extends BlocEvent {}

export class _EventUpdatePayMethod extends BlocEvent {
  /**
   * Carries the whole method, because prepaid cards share one method code and differ only by id.
   */
  constructor(readonly payMethod: KIVPayMethod) {
    super();
  }
}

export class _EventTipsNotPaymentReason extends BlocEvent {
  constructor(readonly payMethod: KIVPayMethod) {
    super();
  }
}

export class _EventUpdateCashPrice extends BlocEvent {
  /**
   * Undefined stands for an empty field, which differs from a typed 0.
   */
  constructor(readonly cashPrice: number | undefined) {
    super();
  }
}

export class _EventToggleSendDrugSwitch extends BlocEvent {
  constructor(readonly on: boolean) {
    super();
  }
}

export class _EventUpdateChargeComment extends BlocEvent {
  constructor(readonly chargeComment: string) {
    super();
  }
}
