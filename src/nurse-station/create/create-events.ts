/*
 * Defines the messages by which the BLoC's request methods reach its handlers. A request method
 * creates an event and dispatches it, and the method registered for that class through actionEvent
 * receives it and reads its members. The class is what selects the handler, so even events without
 * data need classes of their own.
 */
import { BlocEvent } from "@/bloc/bloc";
import type { ChargeForm, ChargeFormItem } from "@/charge/data/charge-records";
import type { ChargeUsageInfo } from "@/charge/data/usage-info";
import type { ChosenEmployee } from "@/charge/employee-search/employee-search-page";
import type { Patient } from "@/data/patient/patient";

export class _EventInit extends BlocEvent {}
export class _EventBack extends BlocEvent {}
export class _EventDelete extends BlocEvent {}
export class _EventSubmit extends BlocEvent {}
export class _EventSaveEditDetail extends BlocEvent {}

export class _EventUpdatePatient extends BlocEvent {
  constructor(readonly patient: Patient) {
    super();
  }
}
export class _EventUpdateDoctor extends BlocEvent {
  constructor(readonly doctor: ChosenEmployee) {
    super();
  }
}
export class _EventUpdateDiagnosis extends BlocEvent {
  constructor(readonly diagnosis: string) {
    super();
  }
}

export class _EventAddTreatmentItems extends BlocEvent {}
export class _EventContinueOperate extends BlocEvent {}
export class _EventModifyProductEmployee extends BlocEvent {}
export class _EventPreviewPrice extends BlocEvent {}

/**
 * Holds the line itself, not a copy or an id. Handlers change this object in place or find it by
 * identity, so it must come from the current sheet.
 */
abstract class ItemEvent extends BlocEvent {
  constructor(readonly formItem: ChargeFormItem) {
    super();
  }
}
export class _EventFocusChargeFormItem extends ItemEvent {}
export class _EventDeleteChargeFormItem extends ItemEvent {}
export class _EventChangeMedicinePharmacy extends ItemEvent {}
export class _EventChangeChargeFormItem extends ItemEvent {
  constructor(
    formItem: ChargeFormItem,
    readonly count: number,
    readonly unit: string | undefined,
  ) {
    super(formItem);
  }
}
/**
 * With isDelete the remark is cleared without a question; otherwise the nurse is asked for it.
 */
export class _EventModifyChargeItemRemark extends ItemEvent {
  constructor(
    formItem: ChargeFormItem,
    readonly isDelete: boolean,
  ) {
    super(formItem);
  }
}

export class _EventChangeDosageCount extends BlocEvent {
  constructor(
    readonly chargeForm: ChargeForm,
    readonly dosageCount: number,
  ) {
    super();
  }
}
export class _EventChangeUsage extends BlocEvent {
  constructor(
    readonly chargeForm: ChargeForm,
    /** contains only the changed members */
    readonly usageInfo: ChargeUsageInfo,
  ) {
    super();
  }
}
