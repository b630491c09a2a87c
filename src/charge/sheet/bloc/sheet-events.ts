/*
 * Gives each operation on a charge sheet a class of its own, with its arguments as read-only
 * fields. Events for a line share a base that holds the line; others carry a form, a choice or
 * nothing beyond their class. SheetBloc.operate hands such an event to dispatch and waits for it,
 * and drops it when another operation is still running. Lines and forms are passed by reference,
 * so whoever handles an event gets the very objects that the caller holds.
 */
import { BlocEvent } from "@/bloc/bloc";
import type { Patient } from "@/data/patient/patient";
import type { ChargeForm, ChargeFormItem, ChargeFormMedicalRecord } from "../../data/charge-records";
import type { ServiceDeductCollection } from "../../data/promotion-records";
import type { SelectMemberInfo } from "../../data/select-member-info";
import type { PromotionChoice } from "../../utils/promotion-choices";

// What can happen on the page of a charge sheet. Views call the BLoC's requests, which raise these once they are allowed.

abstract class _Event extends BlocEvent {}

/** An event for one line. */
abstract class _ItemEvent extends _Event {
  /**
   * readonly protects the reference, not the line: its amounts and prices can still be changed
   * through the event.
   */
  constructor(readonly formItem: ChargeFormItem) {
    super();
  }
}

// ------------------------------------------------------------ the sheet

export class _EventInit extends _Event {}
/**
 * Classes without fields look the same to TypeScript, so raising _EventSave in place of _EventBack
 * compiles. Only the class tells them apart at run time.
 */
export class _EventBack extends _Event {}
export class _EventSave extends _Event {}
export class _EventCloseChargeSheet extends _Event {}
export class _EventDeleteDraft extends _Event {}

// ------------------------------------------------------------ lines

/** Without a line: the whole form. */
export class _EventToggleChargeItem extends _Event {
  constructor(
    readonly chargeForm: ChargeForm,
    readonly chargeFormItem?: ChargeFormItem,
  ) {
    super();
  }
}
export class _EventMedicineCountChange extends _ItemEvent {
  /**
   * formItem is a plain parameter here, since super stores it; readonly would declare the field a
   * second time. unitCount has to be passed even when it is undefined, whereas unit can be left
   * out.
   */
  constructor(
    formItem: ChargeFormItem,
    readonly unitCount: number | undefined,
    readonly unit?: string,
  ) {
    super(formItem);
  }
}
/**
 * A percentage, not a factor: for a line of 50, 90 asks for 45, while 0.9 would ask for 0.45.
 */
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
export class _EventDeleteMedicine extends _ItemEvent {}
/**
 * One class for both directions: focus tells whether the line gains the focus or loses it.
 */
export class _EventChangeFocusMedicineItem extends _ItemEvent {
  constructor(
    formItem: ChargeFormItem,
    readonly focus: boolean,
  ) {
    super(formItem);
  }
}
/**
 * This event and the next two name the line only. Neither a remark nor a pharmacy type travels
 * with them.
 */
export class _EventUpdateRemark extends _ItemEvent {}
export class _EventDeleteRemark extends _ItemEvent {}
export class _EventChangePharmacyType extends _ItemEvent {}
export class _EventAddNewChargeItem extends _Event {}
/**
 * Addressed to a form, because the herbs of a prescription share one number of doses.
 */
export class _EventChangeDosageCount extends _Event {
  constructor(
    readonly chargeForm: ChargeForm,
    readonly dosageCount: number,
  ) {
    super();
  }
}
export class _EventCheckGoodsBatchInfo extends _Event {
  /**
   * Takes one form or several, so a reader has to tell the two apart first; handleBatchInfo
   * accepts a single form.
   */
  constructor(readonly chargeForm: ChargeForm | readonly ChargeForm[]) {
    super();
  }
}

// ------------------------------------------------------------ what may lower the price

export class _EventSingleBargainTap extends _Event {}
export class _EventCancelAdjustmentFee extends _Event {}
export class _EventUpdatePromotions extends _Event {
  constructor(readonly choice: PromotionChoice) {
    super();
  }
}
/** Chooses the member whose card is used. */
export class _EventUpdateMemberCard extends _Event {
  constructor(readonly member: SelectMemberInfo) {
    super();
  }
}
export class _EventUpdateServiceDeductCollect extends _Event {
  constructor(readonly serviceDeductPromotion: ServiceDeductCollection) {
    super();
  }
}

// ------------------------------------------------------------ people, processing and delivery

export class _EventEditPatientInfo extends _Event {
  constructor(readonly patient: Patient) {
    super();
  }
}
export class _EventClearPatient extends _Event {}
export class _EventShowHistory extends _Event {}
export class _EventChangeChargeDoctor extends _Event {}
/** Changes the doctor of the registration fee. */
export class _EventUpdateDoctor extends _Event {}
export class _EventModifyProductEmployee extends _Event {}
export class _EventModifyConsultant extends _Event {}
export class _EventSelectItemSeller extends _Event {}
export class _EventToggleDecoctionDelivery extends _Event {
  /**
   * A flag that is left out differs from false: { delivery: false } says nothing about the
   * decoction. Test for undefined before reading a flag.
   */
  constructor(readonly change: { decoction?: boolean; delivery?: boolean }) {
    super();
  }
}
/** Edits the delivery of the sheet, or of one outside pharmacy's order. */
export class _EventUpdateDeliveryInfo extends _Event {
  constructor(readonly chargeForm?: ChargeForm) {
    super();
  }
}

// ------------------------------------------------------------ orders from outside pharmacies

export class _EventChangeMedicineState extends _Event {
  constructor(
    readonly chargeForm: ChargeForm,
    readonly medicineStateId: string,
  ) {
    super();
  }
}
/** Changes what the pharmacy is told: the complaint, the diagnosis, a note. */
export class _EventUpdateMedicalRecord extends _Event {
  /**
   * Holds just the fields that change, so it has to be merged into the form's record and can't
   * replace it.
   */
  constructor(
    readonly chargeForm: ChargeForm,
    readonly change: Partial<ChargeFormMedicalRecord>,
  ) {
    super();
  }
}
export class _EventCheckExpressInfo extends _Event {
  constructor(readonly chargeForm: ChargeForm) {
    super();
  }
}

// ------------------------------------------------------------ money

export class _EventChargeTap extends _Event {}
export class _EventRefundTap extends _Event {}
export class _EventRePayment extends _Event {}
export class _EventCancelPayment extends _Event {}
export class _EventReChargeTap extends _Event {}
export class _EventReOpenToCharge extends _Event {}
export class _EventSendChargeInvoice extends _Event {}
export class _EventSavePendingOrder extends _Event {}
export class _EventHandleChargeAbnormal extends _Event {
  /**
   * The same flag that sheetPages.abnormalPayments takes next to the sheet's id.
   */
  constructor(readonly isShebaoAbnormal: boolean) {
    super();
  }
}
export class _EventShowDiscountSummaryDetail extends _Event {}
