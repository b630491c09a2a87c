/*
 * Carries the cashier's input and the state of the fee calculation to the refund's bloc as typed
 * events. The classes hold data without logic; lines and forms are passed by reference, so they
 * can be matched by identity.
 */
import { BlocEvent } from "@/bloc/bloc";
import type { ChargeCalculateRspData } from "../data/charge-calculation";
import type { ChargeForm, ChargeFormItem } from "../data/charge-records";

export class _EventInit extends BlocEvent {}

/** Selects a line, or removes the selection. */
export class _EventToggleItemSelect extends BlocEvent {
  constructor(readonly item: ChargeFormItem) {
    super();
  }
}
export class _EventToggleChargeFormSelect extends BlocEvent {
  constructor(readonly chargeForms: readonly ChargeForm[]) {
    super();
  }
}
/**
 * An undefined count stands for a field that is empty or 0.
 */
export class _EventUpdateItemInputCount extends BlocEvent {
  constructor(
    readonly item: ChargeFormItem,
    readonly count: number | undefined,
  ) {
    super();
  }
}
export class _EventModifyAllDoseCount extends BlocEvent {
  constructor(
    readonly chargeForm: ChargeForm,
    readonly value: number,
  ) {
    super();
  }
}
/**
 * One event for the start, the failure and the result of a calculation, so its members are
 * optional.
 */
export class _EventUpdateCalculatePrice extends BlocEvent {
  constructor(readonly outcome: { calculating?: boolean; error?: unknown; rsp?: ChargeCalculateRspData }) {
    super();
  }
}
export class _EventUpdateRealRefundFee extends BlocEvent {
  constructor(readonly fee: number | undefined) {
    super();
  }
}
export class _EventSubmit extends BlocEvent {}
