/*
 * Holds a therapy appointment with the departments and configuration needed to edit it, and
 * derives from them what the page shows. The getters compute their answers from `detail`,
 * `departments` and `registrationConfig` at each call, so changing the line in place is enough to
 * bring them up to date.
 */
import type { DentistryConfig } from "@/data/settings/dentistry-config";
import type { DepartmentDoctors, Doctor } from "../data/doctor-list";
import { DEFAULT_DOCTOR_ID, RegistrationModeType, RegistrationStatusV2 } from "../data/registration-codes";
import { RegistrationDetail, RegistrationFormItem } from "../data/registration-records";
import { NO_THERAPIST_NAME } from "../data/therapy-codes";
import { TherapySheetState } from "./therapy-sheet-bloc";

export type Therapist = Doctor & Pick<DepartmentDoctors, "departmentId" | "departmentName">;

const { waitingSignIn, waitingSignInContacted, refunded, canceled } = RegistrationStatusV2;

/** The state of a therapy appointment, which is stored like a registration. */
export class State extends TherapySheetState {
  detail = new RegistrationDetail();
  departments: DepartmentDoctors[] = [];
  registrationConfig?: DentistryConfig | undefined;

  clone(): this {
    // A shallow copy: the clone shares `detail` and `departments` with this state, so an edit to
    // the line shows in both.
    return Object.assign(new State(), this);
  }

  get line(): RegistrationFormItem {
    // Reading creates a missing item and stores it in the detail, so that writes to the returned
    // object aren't lost.
    this.detail.registrationFormItem ??= new RegistrationFormItem();
    return this.detail.registrationFormItem;
  }

  /** The therapists to choose from. The entry for any therapist comes first. */
  get currentDepartmentDoctors(): Therapist[] {
    const listed = this.departments.flatMap(({ doctors = [], ...department }) =>
      doctors.map((doctor) => ({ ...doctor, ...department })),
    );
    // Drops listed entries that stand for any therapist, because that entry is put in front below
    // and would otherwise appear twice.
    const named = listed.filter((one) => one.doctorName !== NO_THERAPIST_NAME && one.doctorId !== DEFAULT_DOCTOR_ID);
    return [{ doctorName: NO_THERAPIST_NAME }, ...named];
  }

  /** undefined for any therapist */
  get therapistId(): string | undefined {
    const { doctorId } = this.line;
    return doctorId && doctorId !== DEFAULT_DOCTOR_ID ? doctorId : undefined;
  }

  get listedTherapist(): Therapist | undefined {
    const { therapistId } = this;
    // Ids are compared as text, so 12 and "12" match.
    return therapistId === undefined
      ? undefined
      : this.currentDepartmentDoctors.find(({ doctorId }) => String(doctorId) === String(therapistId));
  }

  get therapistName(): string {
    return (this.therapistId && this.line.doctorName) || NO_THERAPIST_NAME;
  }

  /** Whether only free places can be booked, instead of any time. */
  get isFixedMode(): boolean {
    // A missing configuration also counts as fixed mode.
    return this.registrationConfig?.modeType !== RegistrationModeType.flexibleMode;
  }

  get isEditing(): boolean {
    return this.isCreate || this.canModifyRegistration;
  }

  /** The chosen time as text; empty without one. */
  get timeText(): string {
    const { reserveTime, reserveStart, reserveEnd } = this.line;
    // `reserveTime` takes precedence, and each end it lacks comes from the separate fields. A
    // start of 10:00 without an end gives "10:00-".
    const { start = reserveStart, end = reserveEnd } = reserveTime ?? {};
    return start ? `${start}-${end ?? ""}` : "";
  }

  get booking(): RegistrationFormItem {
    return this.line;
  }

  get hasTime(): boolean {
    return !!this.line.reserveDate && !!this.timeText;
  }

  get isWithdrawn(): boolean {
    return this.line.statusV2 === refunded || this.line.statusV2 === canceled;
  }

  get isCanSignIn(): boolean {
    const { statusV2 } = this.line;
    return statusV2 === waitingSignIn || statusV2 === waitingSignInContacted;
  }
}
