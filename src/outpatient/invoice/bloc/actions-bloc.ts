/*
 * Turns what is done around the consultation sheet into events for the bloc. Requests that edit
 * the sheet mostly go through `editSheet`, which lets them pass only while `notLockingIsEditing`
 * holds; those for pictures and attachments need `allowEditMedicalRecord` as well. Others, such as
 * viewing a report or the earlier visits, are dispatched without a check here.
 */
import type { HospitalRegisterDetail } from "@/data/hospital/hospital-records";
import type { Patient, PatientGuardianDetail } from "@/data/patient/patient";
import * as events from "./invoice-events";
import { PrescriptionBloc } from "./prescription-bloc";

/** What stands beside the record and the prescriptions: the patient, the doctor, the fee, pictures, reports. */
export abstract class ActionsBloc extends PrescriptionBloc {
  requestEditPatientInfo(patient: Patient, oldPatient?: Patient): void {
    this.editSheet(new events._EventEditPatientInfo(patient, oldPatient));
  }
  requestClearPatient(): void {
    this.editSheet(new events._EventClearPatient());
  }
  requestModifyPatientGuardianDetail(value: PatientGuardianDetail): void {
    this.editSheet(new events._EventModifyPatientGuardianDetail(value));
  }
  requestSelectDoctor(): void {
    this.editSheet(new events._EventSelectDoctor());
  }
  requestModifyRevisitStatus(): void {
    this.editSheet(new events._EventModifyRevisitStatus());
  }
  /**
   * Has its own condition, `canEditOrders`, in place of `editSheet`. An unchanged fee sends
   * nothing: with 10 on the sheet, 10 is dropped and 12 goes on. Undefined and 0 count as
   * different fees.
   */
  requestUpdateRegistrationFee(fee: number | undefined): void {
    if (fee !== this.sheet.registrationFee && this.canEditOrders)
      void this.dispatch(new events._EventUpdateRegistrationFee(fee));
  }
  requestUpdateClinicType(info: HospitalRegisterDetail | undefined): void {
    void this.dispatch(new events._EventUpdateClinicType(info));
  }
  /**
   * Takes any part of the event's fields.
   */
  requestRepeatAppointment(options: Partial<events._EventRepeatAppointment>): void {
    void this.dispatch(new events._EventRepeatAppointment(options));
  }

  /** Shows the patient's earlier visits, to take over what was written or prescribed. */
  requestNavToHistoryDialog(): void {
    void this.dispatch(new events._EventNavToHistoryDialog());
  }
  requestAddMedicalRecordTemplate(): void {
    this.editSheet(new events._EventAddMedicalRecordTemplate());
  }
  requestAddImage(): void {
    // Both conditions must hold, this one and the one in `editSheet`.
    if (this.innerState.allowEditMedicalRecord) this.editSheet(new events._EventAddImage());
  }
  requestRemoveImage(index: number): void {
    if (this.innerState.allowEditMedicalRecord) this.editSheet(new events._EventRemoveImage(index));
  }
  requestAddAttachment(): void {
    if (this.innerState.allowEditMedicalRecord) this.editSheet(new events._EventAddAttachment());
  }
  requestAddQuestionSheet(): void {
    this.editSheet(new events._EventAddQuestionSheet());
  }
  /**
   * Not bound to editing, unlike adding a sheet, so it is dispatched even when `editSheet` would
   * drop it.
   */
  requestModifyQuestionSheet(id: string): void {
    void this.dispatch(new events._EventModifyQuestionSheet(id));
  }
  requestViewReportDetail(examinationSheetId: string | undefined, type?: number): void {
    void this.dispatch(new events._EventViewReportDetail(examinationSheetId, type));
  }
  requestShowInfectiousDiseasesDetail(): void {
    void this.dispatch(new events._EventShowInfectiousDiseasesDetail());
  }

  requestChargePreview(): void {
    void this.dispatch(new events._EventChargePreview());
  }
  requestPushOrderToPatient(chargeSheetId: string | undefined): void {
    void this.dispatch(new events._EventPushOrderToPatient(chargeSheetId));
  }

  /**
   * A refused event is dropped without a message and isn't kept for later, so a caller can't tell
   * that nothing happened.
   */
  private editSheet(event: events._Event): void {
    if (this.innerState.notLockingIsEditing) void this.dispatch(event);
  }
}
