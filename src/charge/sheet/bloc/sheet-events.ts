import { BlocEvent } from "@/bloc/bloc";
import type { ChargeForm, ChargeFormItem } from "../../data/charge-records";
import type { PatientCardPromotion, ServiceDeductCollection } from "../../data/promotion-records";
import type { PromotionChoice } from "../../utils/promotion-choices";

// What can happen on the page of a charge sheet. Views call the BLoC's requests, which raise these once they are allowed.

abstract class _Event extends BlocEvent {}

/** Something that happens to one line. */
abstract class _ItemEvent extends _Event {
  constructor(readonly formItem: ChargeFormItem) {
    super();
  }
}

/** Something that happens to one form. */
abstract class _FormEvent extends _Event {
  constructor(readonly chargeForm: ChargeForm) {
    super();
  }
}

// ------------------------------------------------------------ the sheet

export class _EventInit extends _Event {}
export class _EventUpdate extends _Event {}
export class _EventBack extends _Event {}
export class _EventSave extends _Event {}

// ------------------------------------------------------------ lines

/** Without a line: the whole form. */
export class _EventToggleChargeItem extends _FormEvent {
  constructor(
    chargeForm: ChargeForm,
    readonly chargeFormItem?: ChargeFormItem,
  ) {
    super(chargeForm);
  }
}
export class _EventMedicineCountChange extends _ItemEvent {
  constructor(
    formItem: ChargeFormItem,
    readonly unitCount: number | undefined,
    readonly unit?: string,
  ) {
    super(formItem);
  }
}
export class _EventDeleteMedicine extends _ItemEvent {}
export class _EventChangeFocusMedicineItem extends _ItemEvent {
  constructor(
    formItem: ChargeFormItem,
    readonly focus: boolean,
  ) {
    super(formItem);
  }
}
export class _EventUpdateRemark extends _ItemEvent {}
export class _EventDeleteRemark extends _ItemEvent {}
export class _EventAddNewChargeItem extends _Event {}

// ------------------------------------------------------------ what may lower the price

export class _EventSingleBargainTap extends _Event {}
export class _EventCancelAdjustmentFee extends _Event {}
export class _EventUpdatePromotions extends _Event {
  constructor(readonly choice: PromotionChoice) {
    super();
  }
}
/** Whose member card is used. */
export class _EventUpdateMemberCard extends _Event {
  constructor(readonly member: { id?: string }) {
    super();
  }
}
export class _EventPatientCardPromotion extends _Event {
  constructor(readonly patientCardPromotions: PatientCardPromotion[]) {
    super();
  }
}
export class _EventUpdateServiceDeductCollect extends _Event {
  constructor(readonly serviceDeductPromotion: ServiceDeductCollection | undefined) {
    super();
  }
}

// ------------------------------------------------------------ people, processing and delivery

export class _EventChangeChargeDoctor extends _Event {}
export class _EventModifyConsultant extends _Event {}
export class _EventToggleDecoctionDelivery extends _Event {
  constructor(readonly change: { decoction?: boolean; delivery?: boolean }) {
    super();
  }
}
export class _EventUpdateDecoctionInfo extends _Event {}
export class _EventUpdateDeliveryInfo extends _Event {
  constructor(readonly chargeForm?: ChargeForm) {
    super();
  }
}

// ------------------------------------------------------------ orders from outside pharmacies

export class _EventChangeChiefComplaint extends _FormEvent {
  constructor(
    chargeForm: ChargeForm,
    readonly chiefComplaint: string,
  ) {
    super(chargeForm);
  }
}
export class _EventChangeDiagnosis extends _FormEvent {
  constructor(
    chargeForm: ChargeForm,
    readonly diagnosis: string,
  ) {
    super(chargeForm);
  }
}
export class _EventUpdateComment extends _FormEvent {
  constructor(
    chargeForm: ChargeForm,
    readonly comment: string,
  ) {
    super(chargeForm);
  }
}
export class _EventCheckExpressInfo extends _Event {
  constructor(
    readonly formId: string,
    readonly vendorId: string,
  ) {
    super();
  }
}

// ------------------------------------------------------------ money, and the sheet's life

export class _EventChargeTap extends _Event {}
export class _EventRefundTap extends _Event {}
export class _EventRePayment extends _Event {}
export class _EventCancelPayment extends _Event {}
export class _EventReChargeTap extends _Event {}
export class _EventReOpenToCharge extends _Event {}
export class _EventCloseChargeSheet extends _Event {}
export class _EventSendChargeInvoice extends _Event {}
export class _EventSavePendingOrder extends _Event {}
export class _EventHandleChargeAbnormal extends _Event {
  constructor(readonly isShebaoAbnormal: boolean) {
    super();
  }
}
export class _EventShowDiscountSummaryDetail extends _Event {}
export class _EventCheckGoodsBatchInfo extends _Event {
  constructor(readonly chargeForm: ChargeForm | readonly ChargeForm[]) {
    super();
  }
}
