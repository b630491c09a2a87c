import { BlocEvent } from "@/bloc/bloc";
import type { Employee } from "@/data/employee";
import type { DeliveryInfo } from "@/data/patient/delivery-info";
import type { DispensingForm } from "../../data/dispensing-form";
import type { DispensingFormItem } from "../../data/dispensing-form-item";

// What can happen on the page of a dispensing sheet.

export class _EventInit extends BlocEvent {}
export class _EventUpdate extends BlocEvent {}
export class _EventReloadData extends BlocEvent {}

// the choice of what is handed out next

export class _EventToggleItemSelect extends BlocEvent {
  constructor(readonly item: DispensingFormItem) {
    super();
  }
}

/** Selects all lines of these forms, or none. */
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

/** Sets the employees who hand out the medicines. */
export class _EventConfirmSelectDispenser extends BlocEvent {
  constructor(readonly data: readonly Employee[]) {
    super();
  }
}

// handing out and taking back

export class _EventDispensingMedicine extends BlocEvent {}
export class _EventRefundMedicine extends BlocEvent {}
export class _EventReDispensing extends BlocEvent {}

// auditing, preparing and sending

export class _EventUpdatePrescriptionStatus extends BlocEvent {}
export class _EventCancelAuditDispense extends BlocEvent {}
export class _EventUpdatePrescriptionCompoundStatus extends BlocEvent {}
export class _EventCancelCompoundDispense extends BlocEvent {}
export class _EventUpdateProcessStatus extends BlocEvent {}
export class _EventUpdateDeliveryStatus extends BlocEvent {}

export class _EventUpdateDeliveryInfo extends BlocEvent {
  constructor(
    readonly edited: DeliveryInfo,
    readonly opened: DeliveryInfo,
  ) {
    super();
  }
}

/** Shows or hides the list of operations. */
export class _EventChangeOperationRecordsStatus extends BlocEvent {
  constructor(readonly status: boolean) {
    super();
  }
}
