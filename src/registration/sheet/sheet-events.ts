/*
 * Defines the events of a registration sheet, as small classes over one shared base. Some carry
 * the value that was chosen, while others only say what was asked for, so their handler has to
 * find the data elsewhere. They hold no logic of their own.
 */
import type { Range } from "@/base-ui/utils/collections";
import { BlocEvent } from "@/bloc/bloc";
import type { PatientCardPromotion } from "@/charge/data/promotion-records";
import type { SelectMemberInfo } from "@/charge/data/select-member-info";
import type { PromotionChoice } from "@/charge/utils/promotion-choices";
import type { MedicalRecord } from "@/data/medical-record/medical-record";
import type { Patient } from "@/data/patient/patient";
import type { RegistrationStatusV2 } from "../data/registration-codes";

// What can happen on a registration sheet.

abstract class _Event extends BlocEvent {}

/**
 * Classes without members are interchangeable to TypeScript, which compares them by structure.
 * Passing _EventBack where _EventInit is meant compiles, so only the class at run time tells them
 * apart.
 */
export class _EventInit extends _Event {}
export class _EventBack extends _Event {}
export class _EventSaveRegistration extends _Event {}

// ------------------------------------------------------------ the registration

export class _EventModifyRegistrationPatient extends _Event {
  constructor(readonly patient: Patient) {
    super();
  }
}
/** Chooses between an appointment and a patient who is already here. */
export class _EventModifyRegistrationType extends _Event {
  /**
   * True stands for an appointment. With false, a request built from the line fills in today when
   * it has no day yet.
   */
  constructor(readonly isReserved: boolean) {
    super();
  }
}
export class _EventModifyRegistrationDepartment extends _Event {}
export class _EventModifyRegistrationDoctor extends _Event {}
export class _EventModifyRegistrationCategory extends _Event {}
export class _EventModifyRevisitStatus extends _Event {}
export class _EventSearchProduct extends _Event {}
export class _EventModifyRegistrationVisitSource extends _Event {}
export class _EventModifyRegistrationVisitSourceRemark extends _Event {}
export class _EventModifyMedicalRecordCard extends _Event {
  constructor(readonly medicalRecord: MedicalRecord) {
    super();
  }
}

// ------------------------------------------------------------ its time

/** Chooses doctor, day and place together. */
export class _EventChooseShift extends _Event {}
/**
 * Carries no day, unlike _EventSelectTimeRange, which brings its range along.
 */
export class _EventModifyReserveDate extends _Event {}
export class _EventModifyTimeOfDay extends _Event {}
export class _EventModifyReserveTime extends _Event {}
export class _EventSelectTimeRange extends _Event {
  /**
   * Holds dates, whereas the registration line keeps its time as "HH:mm" strings, so a range has
   * to be converted before it is stored there. It may be undefined, as is the result of a time
   * dialog that ends without a choice.
   */
  constructor(readonly range: Range<Date> | undefined) {
    super();
  }
}

// ------------------------------------------------------------ its fee

export class _EventModifyRegistrationFee extends _Event {
  constructor(readonly fee: number) {
    super();
  }
}
export class _EventUpdateMemberCard extends _Event {
  constructor(readonly member: SelectMemberInfo) {
    super();
  }
}
export class _EventUpdatePromotions extends _Event {
  constructor(readonly choice: PromotionChoice) {
    super();
  }
}
export class _EventPatientCardPromotion extends _Event {
  /**
   * Here readonly only keeps the field from being reassigned. The array is the sender's own, not a
   * copy, so changing its contents would be seen on both sides.
   */
  constructor(readonly patientCardPromotions: PatientCardPromotion[]) {
    super();
  }
}
export class _EventChargeRegistrationFee extends _Event {}
export class _EventRefundedRegistrationFee extends _Event {}
export class _EventCancelPayment extends _Event {}
export class _EventShowFeeDetail extends _Event {}
export class _EventHandleChargeAbnormal extends _Event {
  constructor(readonly isShebaoAbnormal: boolean) {
    super();
  }
}

// ------------------------------------------------------------ what becomes of it

export class _EventSignIn extends _Event {}
export class _EventChangeStatus extends _Event {
  /**
   * The status to change to, not the one the registration has now.
   */
  constructor(readonly status: RegistrationStatusV2) {
    super();
  }
}
/** Opens the whole registration from its summary. */
export class _EventUpdateRegistrationInfo extends _Event {}
