/*
 * Defines the messages that carry a request on the consultation page to the code that handles it:
 * the class tells what is to happen, and readonly constructor fields hold the data it needs. Many
 * classes are empty, and TypeScript compares types by shape, so the compiler accepts one empty
 * event in place of another; only the class at run time tells them apart. Events of the medical
 * record have base classes of their own, and a check for such a base also matches what derives
 * from it. Objects are passed by reference: `readonly` protects the field, not the form, patient
 * or item behind it.
 */
import { BlocEvent } from "@/bloc/bloc";
import type { HospitalRegisterDetail } from "@/data/hospital/hospital-records";
import type { OutpatientConfig } from "@/data/medical-record/field-config";
import type { DentistryMedicalRecordItem, DiagnosisInfo } from "@/data/medical-record/record-parts";
import type { Patient, PatientGuardianDetail } from "@/data/patient/patient";
import type {
  PrescriptionChineseForm,
  PrescriptionExternalForm,
  PrescriptionFormItem,
  PrescriptionWesternForm,
} from "@/outpatient/data/prescription/prescription-forms";
import type { VerifyItemDetail } from "@/outpatient/data/prescription/prescription-review";
import type { PrescriptionTemplate } from "@/outpatient/data/prescription/prescription-templates";
import type { RegistrationRevisitStatus } from "@/registration/data/registration-codes";

// What can happen on the consultation page. Views call the BLoC's requests, which raise these once they are allowed.

export abstract class _Event extends BlocEvent {}

// ------------------------------------------------------------ the sheet

export class _EventInit extends _Event {}
export class _EventModifyTap extends _Event {}
export class _EventFreshInit extends _Event {
  /**
   * An omitted or `undefined` argument becomes `false`, so a handler reads a plain boolean in
   * either case.
   */
  constructor(readonly needConform = false) {
    super();
  }
}
export class _EventBack extends _Event {}
export class _EventFinishTap extends _Event {}
export class _EventSaveMedical extends _Event {}
export class _EventPreOutpatient extends _Event {}
export class _EventPreOutpatientCancel extends _Event {}
export class _EventDeleteOutpatient extends _Event {}
export class _EventDeleteDraft extends _Event {}
export class _EventChangeSetting extends _Event {
  constructor(readonly config: OutpatientConfig) {
    super();
  }
}

// ------------------------------------------------------------ patient, doctor and registration

export class _EventClearPatient extends _Event {}
/**
 * `patient` is required but `oldPatient` isn't, so a handler that compares the two has to cope
 * with a missing earlier patient.
 */
export class _EventEditPatientInfo extends _Event {
  constructor(
    readonly patient: Patient,
    readonly oldPatient?: Patient,
  ) {
    super();
  }
}
export class _EventModifyPatientGuardianDetail extends _Event {
  constructor(readonly value: PatientGuardianDetail) {
    super();
  }
}
export class _EventSelectDoctor extends _Event {}
/**
 * The argument can't be left out, only passed as `undefined`, so a caller has to state that there
 * is no fee. A fee of `0` is a different value: a check for truthiness would treat both alike.
 */
export class _EventUpdateRegistrationFee extends _Event {
  constructor(readonly fee: number | undefined) {
    super();
  }
}
export class _EventModifyRevisitStatus extends _Event {}
/** The same together with the registration category, by which a visit without registration is charged. */
export class _EventModifyRevisitStatusAndCategories extends _Event {}
/**
 * Takes its data as named options because all four are optional, and two of them are plain strings
 * that would be easy to swap by position.
 */
export class _EventRepeatAppointment extends _Event {
  readonly patient?: Patient | undefined;
  readonly doctorId?: string | undefined;
  readonly departmentId?: string | undefined;
  readonly revisitStatus?: RegistrationRevisitStatus | undefined;

  /**
   * `Partial` of the class itself keeps the options in step with the fields: a field added above
   * is accepted here without another change.
   */
  constructor(options: Partial<_EventRepeatAppointment>) {
    super();
    // Has to run here, after `super()`: declared fields may be set to `undefined` once the base
    // constructor returns, which would wipe values assigned there. The copy is shallow, so
    // `patient` stays the caller's object.
    Object.assign(this, options);
  }
}
export class _EventUpdateClinicType extends _Event {
  constructor(readonly info: HospitalRegisterDetail | undefined) {
    super();
  }
}

// ------------------------------------------------------------ the medical record

/** Opens the input page of one section of the record. */
export abstract class _EventSaveSection extends _Event {}
/** Opens the input page of one row of a section; of a new row without `item` and `index`. */
export abstract class _EventSaveRow<Value = string> extends _EventSaveSection {
  /**
   * The first row has index `0`, so a new row must be recognised by `undefined`, not by a falsy
   * index. Subclasses inherit this constructor, which is why they can have empty bodies.
   */
  constructor(
    readonly item?: DentistryMedicalRecordItem<Value>,
    readonly index?: number,
  ) {
    super();
  }
}

/**
 * Like the other section events it carries no data, so the section to open follows from the class
 * alone.
 */
export class _EventSaveChiefComplaintInfo extends _EventSaveSection {}
export class _EventChangeOnsetTimeInfo extends _EventSaveSection {}
export class _EventSavePresentHistoryInfo extends _EventSaveSection {}
export class _EventSavePastHistoryInfo extends _EventSaveSection {}
export class _EventSaveAllergicHistoryInfo extends _EventSaveSection {}
export class _EventPersonalHistoryInfo extends _EventSaveSection {}
export class _EventSaveFamilyHistoryInfo extends _EventSaveSection {}
export class _EventSaveObstetricalHistoryInfo extends _EventSaveSection {}
export class _EventSaveEpidemiologicalHistoryInfo extends _EventSaveSection {}
export class _EventSavePhysicalExaminationInfo extends _EventSaveSection {}
export class _EventSaveChineseExaminationInfo extends _EventSaveSection {}
export class _EventSaveTongueInfo extends _EventSaveSection {}
export class _EventSavePulseInfo extends _EventSaveSection {}
/**
 * Without a type argument the row's value is a `string`. As row events also derive from
 * `_EventSaveSection`, a check for that base matches them too; code that needs `item` or `index`
 * has to check for `_EventSaveRow`.
 */
export class _EventSaveAuxiliaryExaminationInfo extends _EventSaveRow {}
export class _EventSaveDiagnosisInfo extends _EventSaveSection {}
/**
 * The one row event whose value isn't text: a row holds a list of diagnoses, so code shared by all
 * rows can't assume a string.
 */
export class _EventSaveDentistryDiagnosisInfo extends _EventSaveRow<DiagnosisInfo[]> {}
export class _EventSaveSyndromeInfo extends _EventSaveSection {}
export class _EventSaveTherapyInfo extends _EventSaveSection {}
export class _EventSaveSyndromeTreatmentInfo extends _EventSaveSection {}
export class _EventSaveChinesePrescriptionInfo extends _EventSaveSection {}
export class _EventSavePrognosisInfo extends _EventSaveSection {}
export class _EventSaveDefaultOralExaminationInfo extends _EventSaveSection {}
export class _EventSaveOralExaminationInfo extends _EventSaveRow {}
export class _EventSaveTreatmentPlansInfo extends _EventSaveRow {}
export class _EventSaveDisposalsInfo extends _EventSaveRow {}
export class _EventUpdateDoctorAdvices extends _EventSaveSection {}

export class _EventNavToHistoryDialog extends _Event {}
export class _EventAddMedicalRecordTemplate extends _Event {}
export class _EventShowInfectiousDiseasesDetail extends _Event {}

// ------------------------------------------------------------ prescriptions and products

export class _EventAddPrescriptionWestern extends _Event {}
export class _EventAddPrescriptionChinese extends _Event {}
export class _EventAddPrescriptionInfusion extends _Event {}
export class _EventAddPrescriptionExternal extends _Event {}
/**
 * `showAstCheck` can be `true`, `false` or missing; the last two differ only for code that
 * compares with `undefined`.
 */
export class _EventModifyWesternMedicine extends _Event {
  constructor(
    readonly prescriptionWesternForm: PrescriptionWesternForm,
    readonly formItem?: PrescriptionFormItem,
    readonly showAstCheck?: boolean,
  ) {
    super();
  }
}
export class _EventModifyChineseMedicine extends _Event {
  constructor(
    readonly prescriptionChineseForm: PrescriptionChineseForm,
    readonly formItem?: PrescriptionFormItem,
  ) {
    super();
  }
}
/**
 * An infusion has the same form type as a western prescription, so the types don't stop a caller
 * from mixing up the two; the event's class and the field name make the difference.
 */
export class _EventModifyInfusionMedicine extends _Event {
  constructor(
    readonly prescriptionInfusionForm: PrescriptionWesternForm,
    readonly formItem?: PrescriptionFormItem,
  ) {
    super();
  }
}
export class _EventModifyExternalMedicine extends _Event {
  constructor(
    readonly prescriptionExternalForm: PrescriptionExternalForm,
    readonly formItem?: PrescriptionFormItem,
  ) {
    super();
  }
}
export class _EventDeletePrescription extends _Event {
  constructor(readonly prescriptionForm: PrescriptionWesternForm) {
    super();
  }
}
export class _EventInvoiceTemplate extends _Event {
  /** Without a template, the doctor chooses one. */
  constructor(readonly prescriptionTemplate?: PrescriptionTemplate) {
    super();
  }
}
/**
 * Refers to a detail of the prescription review instead of a form, so the handler has to find what
 * it changes from `detail`.
 */
export class _EventChangePrescriptionType extends _Event {
  constructor(readonly detail: VerifyItemDetail) {
    super();
  }
}
export class _EventAddProductInfo extends _Event {
  constructor(readonly formItem?: PrescriptionFormItem) {
    super();
  }
}
export class _EventViewAiVerifyResult extends _Event {}
export class _EventViewVerifyDoubleSignResult extends _Event {
  constructor(readonly confirmSign: boolean) {
    super();
  }
}
/**
 * `formId` must be passed even when it is `undefined`, while `companyInfo` can be left out. Of the
 * company only a `name` is declared, and that may be missing too, so there are three gaps to
 * handle.
 */
export class _EventCheckExpressInfo extends _Event {
  constructor(
    readonly formId: string | undefined,
    readonly companyInfo?: { name?: string | undefined },
  ) {
    super();
  }
}

// ------------------------------------------------------------ what stands beside them

export class _EventViewReportDetail extends _Event {
  /**
   * The sheet's id may be `undefined` but has to be stated; `type` can simply be omitted.
   */
  constructor(
    readonly examinationSheetId: string | undefined,
    readonly type?: number,
  ) {
    super();
  }
}
export class _EventAddImage extends _Event {}
/**
 * Names the image by its position, so the number fits only the list as it was when the event was
 * raised. If an earlier image goes first, the same index means the next one.
 */
export class _EventRemoveImage extends _Event {
  constructor(readonly index: number) {
    super();
  }
}
export class _EventAddAttachment extends _Event {}
export class _EventAddQuestionSheet extends _Event {}
export class _EventModifyQuestionSheet extends _Event {
  constructor(readonly id: string) {
    super();
  }
}
export class _EventChargePreview extends _Event {}
/**
 * Accepts `undefined` as the id, so the type alone doesn't guarantee that there is a bill to send.
 */
export class _EventPushOrderToPatient extends _Event {
  constructor(readonly chargeSheetId: string | undefined) {
    super();
  }
}
