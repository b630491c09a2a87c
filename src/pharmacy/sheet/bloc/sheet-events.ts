import { BlocEvent } from "@/bloc/bloc";
import type { Employee } from "@/data/employee";
import type { DeliveryInfo } from "@/data/patient/delivery-info";
import type { DispensingForm } from "../../data/dispensing-form";
import type { DispensingFormItem } from "../../data/dispensing-form-item";

// What can happen on the page of a dispensing sheet.

export class _EventInit extends BlocEvent {}
export class _EventUpdate extends BlocEvent {}
export class _EventReloadData extends BlocEvent {}

// what is handed over next

export class _EventToggleItemSelect extends BlocEvent {
  constructor(readonly item: DispensingFormItem) {
    super();
  }
}

/** Chooses all lines of these forms, or drops them. */
export class _EventModifySelectAllStatus extends BlocEvent {
  constructor(
    readonly forms: readonly DispensingForm[],
    readonly status: boolean,
  ) {
    super();
  }
}

export class _EventChangeMedicineCount extends BlocEvent {
  constructor(
    readonly formItem: DispensingFormItem,
    readonly count: number,
  ) {
    super();
  }
}

export class _EventChangeDoseCount extends BlocEvent {
  constructor(
    readonly form: DispensingForm,
    readonly count: number,
  ) {
    super();
  }
}

/** Those who hand it over. */
export class _EventConfirmSelectDispenser extends BlocEvent {
  constructor(readonly data: readonly Employee[]) {
    super();
  }
}

// over the counter, and back

export class _EventDispensingMedicine extends BlocEvent {}
export class _EventRefundMedicine extends BlocEvent {}
export class _EventReDispensing extends BlocEvent {}

// the steps beside it

export class _EventUpdatePrescriptionStatus extends BlocEvent {}
export class _EventCancelAuditDispense extends BlocEvent {}
export class _EventUpdatePrescriptionCompoundStatus extends BlocEvent {}
export class _EventCancelCompoundDispense extends BlocEvent {}
export class _EventUpdateProcessStatus extends BlocEvent {}
export class _EventUpdateDeliveryStatus extends BlocEvent {}

export class _EventUpdateDeliveryInfo extends BlocEvent {
  constructor(readonly info: DeliveryInfo) {
    super();
  }
}

/** Unfolds what was done to the sheet, or folds it. */
export class _EventChangeOperationRecordsStatus extends BlocEvent {
  constructor(readonly status: boolean) {
    super();
  }
}
